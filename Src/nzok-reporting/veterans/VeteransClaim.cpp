#include "Src/nzok-reporting/veterans/VeteransClaim.h"

#include "Platform/data/MemTable.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/settings/AppGeneralOptions.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

// Selects sales, and notes that took something back. Each is found by its own time.
const char VeteransLots[] = R"(
    SELECT S.ID, V.ARTICLE_ID, I.IS_STORNED, V.QUANTITY, V.TOTAL, V.VETERAN, V.WITH_VAT, V.PACK_PRICE,
           COALESCE(M.FACTOR, 1) PACK_UNITS,
           (SELECT FIRST 1 H.QUANTITY_PER_PACK
            FROM NHIF_ART_NZOK_HIST H
            WHERE H.NHIF_PERIOD_ID = (SELECT PERIOD_ID FROM SP_GET_NHIF_PERIOD(S.SALE_DATE))
              AND H.NZOK_CODE = COALESCE(I.SOLD_AS, N.NZOK_CODE) AND M.FACTOR = N.QUANTITY_PER_PACK) UNITS_THEN,
           P.PRESCRIBED_QUANTITY, P.MKB, P.IS_NEVER_BILLED, COALESCE(I.SOLD_AS, N.NZOK_CODE) NZOK_CODE, A.CYR_NAME,
           R.PRESCRIPTION_NO, S.CUSTOMER_ID, G.NHIF_CATEGORY, E.S_INDEX, S.SALE_DATE, R.PRESCRIPTION_DATE,
           C.VET_CERTIFICATE_DATE, C.TELK_RESOLUTION_DATE, D.UIN, D.PRACTICE_NO, PT.EGN, K.NAME CUSTOMER_NAME,
           C.VET_CERTIFICATE_NO, C.TELK_RESOLUTION_NO, C.DISAB_PERCENT, S.DISCOUNT
    FROM (SELECT S.ID, S.SALE_DATE MOMENT, FALSE IS_CREDITED, V.VETERAN_GROUP_ID
          FROM SALE S
          JOIN VETERAN_SALE V ON V.ID = S.ID AND V.IS_VETERAN_SALE = 'T'
          WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 1
          UNION ALL
          SELECT C.SALE_ID, C.DOCUMENT_DATE, TRUE, V.VETERAN_GROUP_ID
          FROM SALE_COR C
          JOIN VETERAN_SALE V ON V.ID = C.SALE_ID AND V.IS_VETERAN_SALE = 'T'
          WHERE C.DOCUMENT_DATE >= :SINCE AND C.DOCUMENT_DATE < :UNTIL) X
    JOIN SALE S ON S.ID = X.ID
    JOIN CUSTOMER K ON K.ID = S.CUSTOMER_ID
    LEFT JOIN CUSTOMER_ADD C ON C.ID = S.CUSTOMER_ID
    JOIN VETERAN_GROUP G ON G.ID = COALESCE(X.VETERAN_GROUP_ID, C.VETERAN_GROUP_ID)
    LEFT JOIN SP_SPR_STAT_NA_PRODAVBITE(X.MOMENT, DATEADD(1 MILLISECOND TO X.MOMENT), X.IS_CREDITED, X.ID, FALSE) V ON TRUE
    LEFT JOIN SALE_ITEM I ON I.ID = V.SALE_ITEM_ID
    LEFT JOIN VET_PRESCR_ITEM P ON P.ID = I.ID
    LEFT JOIN ARTICLE A ON A.ID = V.ARTICLE_ID
    LEFT JOIN ARTICLE_NZOK N ON N.ID = V.ARTICLE_ID
    LEFT JOIN MEASURE M ON M.ARTICLE_ID = V.ARTICLE_ID AND M.IS_ATOMIC = 'T'
    LEFT JOIN PRESCRIPTION_SALE R ON R.ID = S.ID
    LEFT JOIN SALE_EXT_INFO E ON E.ID = S.ID
    LEFT JOIN DOCTOR D ON D.ID = R.DOCTOR_ID
    LEFT JOIN PATIENT PT ON PT.ID = S.CUSTOMER_ID
    WHERE V.VETERAN <> 0
      AND ((:WHOSE = 1 AND G.NHIF_CATEGORY = 1) OR (:WHOSE = 2 AND G.NHIF_CATEGORY IN (2, 3)))
    ORDER BY R.PRESCRIPTION_NO, S.ID, V.SALE_ITEM_ID)";

using TPrescription = TVeteransClaim::TPrescription;
using TLine = TVeteransClaim::TLine;

TPrescription ReadHead(TDataSet& Row)
{
    TPrescription P;
    P.SaleID = Row["ID"].AsInteger();
    P.No = Row["PRESCRIPTION_NO"].AsInteger();
    P.PatientID = Row["CUSTOMER_ID"].AsInteger();
    P.Category = Row["NHIF_CATEGORY"].AsInteger();
    P.IsOfficial = Row["S_INDEX"].AsInteger() > 0;
    P.SaleDate = Row["SALE_DATE"].AsDate();
    P.PrescriptionDate = Row["PRESCRIPTION_DATE"].AsDate();
    P.CertificateDate = Row["VET_CERTIFICATE_DATE"].AsDate();
    P.ResolutionDate = Row["TELK_RESOLUTION_DATE"].AsDate();
    P.DoctorUIN = Row["UIN"].AsString();
    P.PracticeNo = Row["PRACTICE_NO"].AsString();
    P.PatientEGN = Row["EGN"].AsString();
    P.PatientName = Row["CUSTOMER_NAME"].AsString().simplified();
    P.CertificateNo = Row["VET_CERTIFICATE_NO"].AsString();
    P.ResolutionNo = Row["TELK_RESOLUTION_NO"].AsString();
    P.DisabilityPercent = Row["DISAB_PERCENT"].AsFloat();
    P.StatePercent = Row["DISCOUNT"].AsFloat();
    return P;
}

// Adds a lot to its line. A row without quantity, which rounds the receipt, only adds money.
void TakeLot(std::vector<TLine>& Lines, TDataSet& Row)
{
    const int ArticleID = Row["ARTICLE_ID"].AsInteger();
    auto Line = std::ranges::find(Lines, ArticleID, &TLine::ArticleID);
    if (Line == Lines.end()) {
        Line = Lines.emplace(Lines.end());
        Line->ArticleID = ArticleID;
        Line->PackUnits = Row["PACK_UNITS"].AsInteger();
        Line->UnitsThen = Row["UNITS_THEN"].AsInteger();
        Line->NZOKCode = Row["NZOK_CODE"].AsString();
        Line->ArticleName = Row["CYR_NAME"].AsString();
        Line->MKB = Row["MKB"].AsString();
        Line->PackPrice = Row["PACK_PRICE"].AsCurrency();
        Line->WithVAT = Row["WITH_VAT"].AsFloat();
    }
    Line->Prescribed = std::max(Line->Prescribed, Row["PRESCRIBED_QUANTITY"].AsInteger());
    Line->Given += Row["QUANTITY"].AsInteger();
    Line->Total += Row["TOTAL"].AsCurrency();
    Line->State += Row["VETERAN"].AsCurrency();
}

// All documents follow a pack that the fund changes; the papers count as its list of that day did.
void CountAsThen(TLine& Line)
{
    if (Line.UnitsThen < 1)
        return;
    for (int* Units : {&Line.Prescribed, &Line.Given})
        *Units = int(qint64(*Units) * Line.UnitsThen / Line.PackUnits);
    Line.PackUnits = Line.UnitsThen;
}

bool IsWanted(bool IsStorned, TFundClaim::EStorno Storno)
{
    return Storno == TFundClaim::WithStorned || IsStorned == (Storno == TFundClaim::OnlyStorned);
}

} // namespace

TVeteransClaim::TVeteransClaim(TTransaction& Transaction, EVeterans Whose, QDate First, QDate Last,
                               TFundClaim::EStorno Storno)
{
    TQuery Row(Transaction, VeteransLots);
    Row.SetParam("SINCE", First);
    Row.SetParam("UNTIL", Last.addDays(1));
    Row.SetParam("WHOSE", int(Whose));
    for (Row.Open(); !Row.IsEof(); Row.Next()) {
        if (!IsWanted(Row["IS_STORNED"].AsBoolean(), Storno) ||
            (Storno == TFundClaim::OnlyStorned && Row["IS_NEVER_BILLED"].AsBoolean()))
            continue;
        if (FPrescriptions.empty() || FPrescriptions.back().SaleID != Row["ID"].AsInteger())
            FPrescriptions.push_back(ReadHead(Row));
        TakeLot(FPrescriptions.back().Lines, Row);
    }
    // Goods that came back within the same days leave nothing to claim.
    for (TPrescription& P : FPrescriptions)
        std::erase_if(P.Lines, [](const TLine& Line) { return Line.Given == 0 && Line.State == Currency(); });
    std::erase_if(FPrescriptions, [](const TPrescription& P) { return P.Lines.empty(); });
    for (TPrescription& P : FPrescriptions)
        std::ranges::for_each(P.Lines, CountAsThen);
}

Currency TVeteransClaim::TPrescription::Total() const
{
    Currency Sum;
    for (const TLine& Line : Lines)
        Sum += Line.Total;
    return Sum;
}

Currency TVeteransClaim::TPrescription::State() const
{
    Currency Sum;
    for (const TLine& Line : Lines)
        Sum += Line.State;
    return Sum;
}

TVeteransClaim::TSum TVeteransClaim::Sum(const TWhich& Which) const
{
    TSum Sum;
    std::set<int> Patients;
    for (const TPrescription& P : FPrescriptions) {
        if (Which && !Which(P))
            continue;
        ++Sum.Prescriptions;
        Patients.insert(P.PatientID);
        for (const TLine& Line : P.Lines) {
            const Currency Net = Line.State / Line.WithVAT;
            Sum.State += Line.State;
            Sum.StateNoVAT += Net;
            Sum.StateNoVATInMills += Currency(std::round(Net.ToDouble() * 1000) / 1000);
        }
    }
    Sum.Patients = static_cast<int>(Patients.size());
    return Sum;
}

namespace {

QVariant DayOrNull(QDate Day)
{
    return Day.isValid() ? QVariant(Day) : QVariant();
}

// A row of the specification: a medicine, or a whole prescription with its sum.
struct TVeteransRow {
    const TPrescription& P;
    const TLine* Line;
    const TVeteransClaim::TSum& All;

    // Only war invalids have a decision of the medical board.
    bool HasResolution() const
    {
        return P.Category == 2 || GeneralOptions->AlwaysShowTelkInfoInVetXlsExport();
    }
};

struct TVeteransColumn {
    const char* Name;
    TFieldType Type;
    QVariant (*Value)(const TVeteransRow& Row);
};

template <auto Member>
QVariant LineValue(const TVeteransRow& Row)
{
    return Row.Line ? QVariant::fromValue(Row.Line->*Member) : QVariant();
}

template <auto Member>
QVariant HeadValue(const TVeteransRow& Row)
{
    if constexpr (std::is_same_v<decltype(Member), QDate TPrescription::*>)
        return DayOrNull(Row.P.*Member);
    else
        return QVariant::fromValue(Row.P.*Member);
}

const TVeteransColumn VeteransColumns[] = {
    {"IS_DETAIL", TFieldType::Integer, [](const TVeteransRow& Row) { return QVariant(Row.Line ? 1 : 2); }},
    {"SALE_ID", TFieldType::Integer, HeadValue<&TPrescription::SaleID>},
    {"PRESCRIPTION_NO", TFieldType::Integer, HeadValue<&TPrescription::No>},
    {"MKB", TFieldType::String, LineValue<&TLine::MKB>},
    {"NZOK_CODE", TFieldType::String, LineValue<&TLine::NZOKCode>},
    {"ARTICLE_NAME", TFieldType::String, LineValue<&TLine::ArticleName>},
    {"MEASURE_FACTOR", TFieldType::Integer, LineValue<&TLine::PackUnits>},
    {"PRESCRIBED_QUANTITY", TFieldType::Integer, LineValue<&TLine::Prescribed>},
    {"GIVEN_QUANTITY", TFieldType::Integer, LineValue<&TLine::Given>},
    {"FACTOR_PRICE", TFieldType::Float,
     [](const TVeteransRow& Row) {
         return Row.Line ? QVariant(Row.Line->PackPrice.ToDouble() / Row.Line->PackUnits) : QVariant();
     }},
    {"UNIT_PRICE", TFieldType::Currency, LineValue<&TLine::PackPrice>},
    {"SALE_TOTAL_PRICE_WO_DISC", TFieldType::Currency, LineValue<&TLine::Total>},
    {"REIMBURSEMENT_TOTAL", TFieldType::Currency,
     [](const TVeteransRow& Row) { return QVariant(Row.Line ? Row.Line->State : Row.P.State()); }},
    {"DOCTOR_PRACTICE_NO", TFieldType::String, HeadValue<&TPrescription::PracticeNo>},
    {"DOCTOR_UIN", TFieldType::String, HeadValue<&TPrescription::DoctorUIN>},
    {"EGN", TFieldType::String, HeadValue<&TPrescription::PatientEGN>},
    {"CUSTOMER_FIRST_NAME", TFieldType::String,
     [](const TVeteransRow& Row) { return QVariant(Row.P.PatientName.section(' ', 0, 0)); }},
    {"CUSTOMER_SUR_NAME", TFieldType::String,
     [](const TVeteransRow& Row) {
         return QVariant(Row.P.PatientName.count(' ') > 1 ? Row.P.PatientName.section(' ', 1, 1) : QString());
     }},
    {"CUSTOMER_FAMILY_NAME", TFieldType::String,
     [](const TVeteransRow& Row) {
         return QVariant(Row.P.PatientName.section(' ', Row.P.PatientName.count(' ') > 1 ? 2 : 1));
     }},
    {"NHIF_CATEGORY", TFieldType::Integer, HeadValue<&TPrescription::Category>},
    {"CERTIFICATE_NO", TFieldType::String, HeadValue<&TPrescription::CertificateNo>},
    {"CERTIFICATE_DATE", TFieldType::Date, HeadValue<&TPrescription::CertificateDate>},
    {"TELK_RESOLUTION_NO", TFieldType::String,
     [](const TVeteransRow& Row) { return Row.HasResolution() ? QVariant(Row.P.ResolutionNo) : QVariant(); }},
    {"TELK_RESOLUTION_DATE", TFieldType::Date,
     [](const TVeteransRow& Row) {
         return Row.HasResolution() ? DayOrNull(Row.P.ResolutionDate) : QVariant();
     }},
    {"DISAB_PERCENT", TFieldType::Float,
     [](const TVeteransRow& Row) {
         return Row.HasResolution() ? QVariant(Row.P.DisabilityPercent) : QVariant();
     }},
    {"VETERAN_DISCOUNT", TFieldType::Float, HeadValue<&TPrescription::StatePercent>},
    {"PRESCR_DATE", TFieldType::Date, HeadValue<&TPrescription::PrescriptionDate>},
    {"SALE_DATE", TFieldType::Date, HeadValue<&TPrescription::SaleDate>},
    {"DISPENSING_TYPE", TFieldType::String,
     [](const TVeteransRow& Row) { return QVariant(Row.P.IsOfficial ? "S" : "N"); }},
    {"RECIPES_COUNT", TFieldType::Integer,
     [](const TVeteransRow& Row) { return QVariant(Row.All.Prescriptions); }},
    {"PATIENT_COUNT", TFieldType::Integer,
     [](const TVeteransRow& Row) { return QVariant(Row.All.Patients); }},
    {"ALL_RECIPES_REIMB", TFieldType::Currency,
     [](const TVeteransRow& Row) { return QVariant(Row.All.State); }},
};

} // namespace

std::unique_ptr<TDataSet> TVeteransClaim::Rows() const
{
    TFieldDefs Fields;
    for (const TVeteransColumn& Column : VeteransColumns)
        Fields.push_back({Column.Name, Column.Type});
    auto Rows = std::make_unique<TMemTable>(Fields);
    Rows->Open();
    const TSum All = Sum();
    const auto Append = [&](const TVeteransRow& Row) {
        QVariantList Values;
        for (const TVeteransColumn& Column : VeteransColumns)
            Values << Column.Value(Row);
        Rows->AppendRow(Values);
    };
    for (const TPrescription& P : FPrescriptions) {
        for (const TLine& Line : P.Lines)
            Append({P, &Line, All});
        Append({P, nullptr, All});
    }
    Rows->First();
    return Rows;
}

std::unique_ptr<TDataSet> TVeteransClaim::RowsByPatients() const
{
    struct TPatient {
        TPrescription All; // has the medicines of all the patient's prescriptions
        int Prescriptions = 0;
    };
    // Patients are grouped by the half-month of the sale, the person, and the month of the prescription.
    const auto MonthOf = [](QDate Day) { return Day.year() * 12 + Day.month(); };
    std::map<std::tuple<int, bool, int, int>, TPatient> Patients;
    for (const TPrescription& P : FPrescriptions) {
        TPatient& Of =
            Patients[{MonthOf(P.SaleDate), P.SaleDate.day() > 15, P.PatientID, MonthOf(P.PrescriptionDate)}];
        if (Of.Prescriptions++ == 0)
            Of.All = P;
        else
            Of.All.Lines.insert(Of.All.Lines.end(), P.Lines.begin(), P.Lines.end());
    }

    using enum TFieldType;
    TFieldDefs Fields{
        {"SALE_YEAR", Integer},          {"SALE_MONTH", Integer},      {"PRESCR_YEAR", Integer},
        {"PRESCR_MONTH", Integer},       {"NHIF_PERIOD", Integer},     {"EGN_TYPE", Integer},
        {"PRESCRIPTION_COUNT", Integer}, {"MEDICINES_COUNT", Integer}, {"SALES_TOTAL", TFieldType::Currency}};
    for (const TVeteransColumn& Column : VeteransColumns)
        Fields.push_back({Column.Name, Column.Type});
    auto Rows = std::make_unique<TMemTable>(Fields);
    Rows->Open();
    const TSum Whole = Sum();
    for (const auto& [Key, Of] : Patients) {
        const TPrescription& P = Of.All;
        QVariantList Values{P.SaleDate.year(),
                            P.SaleDate.month(),
                            P.PrescriptionDate.year(),
                            P.PrescriptionDate.month(),
                            P.SaleDate.day() > 15 ? 2 : 1,
                            0,
                            Of.Prescriptions,
                            static_cast<int>(P.Lines.size()),
                            P.Total()};
        for (const TVeteransColumn& Column : VeteransColumns)
            Values << Column.Value({P, nullptr, Whole});
        Rows->AppendRow(Values);
    }
    Rows->First();
    return Rows;
}
