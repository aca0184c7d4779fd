#include "Src/nzok-reporting/claim/FundClaim.h"

#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QSet>

#include <algorithm>
#include <unordered_map>

namespace {

// An expression of a SELECT, and the variable that takes its value.
struct TTakenColumn {
    template <typename T>
    TTakenColumn(const char* Sql, T& Target)
        : Sql(Sql), Take([&Target](const QVariant& Value) {
              if constexpr (std::is_same_v<T, bool>)
                  Target = Value.toString() == "T";
              else
                  Target = Value.value<T>();
          })
    {}

    const char* Sql;
    std::function<void(const QVariant&)> Take;
};

// A list of such columns, from which both the SELECT and the reading are made.
class TTakenColumns {
public:
    TTakenColumns(std::initializer_list<TTakenColumn> Columns) : FColumns(Columns) {}

    int Count() const { return int(FColumns.size()); }
    QString Sql() const
    {
        QStringList Expressions;
        for (const TTakenColumn& Column : FColumns)
            Expressions += Column.Sql;
        return Expressions.join(", ");
    }
    void Take(const TStatement& Row, int First = 0) const
    {
        for (const TTakenColumn& Column : FColumns)
            Column.Take(Row.Value(First++));
    }

private:
    std::vector<TTakenColumn> FColumns;
};

// Reads each row into the variables, and then calls Use.
void ForEachTaken(TTransaction& Transaction, const TTakenColumns& Columns, const QString& From,
                  const TParams& Params, const std::function<void()>& Use)
{
    ForEachRow(Transaction, "SELECT " + Columns.Sql() + ' ' + From, Params, [&](const TStatement& Row) {
        Columns.Take(Row);
        Use();
    });
}

// A row for each lot of each line.
const char ClaimedLots[] = R"(
    FROM SALE S
    JOIN PRESCRIPTION R ON R.ID = S.ID
    LEFT JOIN N18_SALE N ON N.ID = S.ID
    LEFT JOIN PRESCRIPTION_ADD C ON C.ID = S.ID
    LEFT JOIN SALE_EXT_INFO E ON E.ID = S.ID
    LEFT JOIN PATIENT PT ON PT.ID = S.CUSTOMER_ID
    LEFT JOIN PATIENT_BOOKLET PB ON PB.ID = R.PATIENT_BOOKLET_ID
    LEFT JOIN DOCTOR D ON D.ID = R.DOCTOR_ID
    LEFT JOIN SP_SPR_STAT_NA_PRODAVBITE(S.SALE_DATE, DATEADD(1 MILLISECOND TO S.SALE_DATE), FALSE, S.ID, FALSE) V ON TRUE
    LEFT JOIN SALE_ITEM I ON I.ID = V.SALE_ITEM_ID
    LEFT JOIN PRESCRIPTION_ITEM P ON P.ID = I.ID
    LEFT JOIN ARTICLE A ON A.ID = I.ARTICLE_ID
    LEFT JOIN ARTICLE_NZOK AN ON AN.ID = I.ARTICLE_ID
    LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
    LEFT JOIN LOT L ON L.ID = I.DELIVERY_ITEM_ID
    WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2 AND S.CUSTOMER_ID + 0 <> 0
      AND C.IS_CHECKED IS DISTINCT FROM 'F' AND V.SALE_COR_ID IS NULL AND I.ID IS NOT NULL)";

// Few lots come from a transfer; the others needn't be looked up again.
const char FirstSupplier[] = R"(
    IIF(FN_FIRST_LOT(L.ID) = L.ID, L.SUPPLIER_ID, (SELECT SUPPLIER_ID FROM LOT WHERE ID = FN_FIRST_LOT(L.ID))))";

const char PatientEGN[] = R"(
    IIF(R.WAS_FOREIGNERS = 'T', '0000000000', COALESCE(NULLIF(TRIM(PT.EGN), ''), '0000000000')))";

} // namespace

// Reads a claim: lists that are read whole, and the prescriptions as they are found.
struct TFundClaim::TReading {
    struct TFound {
        TPrescription Prescription;
        std::vector<TLine> Lines; // all lines, storned or not
        bool IsBroughtBack = false;
    };
    struct TPeriod {
        int ID = 0;
        QDate First, Last;
    };
    struct TLotRow {
        Currency Client, Fund;
        TLine Line;
        TLot Lot;
        QDate ExpiryDate;
    };

    TReading(TTransaction& Transaction, QDate First, QDate Last);

    void ReadTerms(QHash<std::pair<int, QString>, QString>& TradeNames);
    void ReadPeople();
    void ReadLots();
    void LeaveOutUnreported();
    static void AddLot(TFound& To, const TLotRow& Row);
    void Complete(TLine& Line, const TPrescription& Of) const;
    std::optional<TPrescription> Claimed(TFound& Found, EStorno Storno) const;

    int PeriodOf(QDate Day) const;

    TTransaction& Transaction;
    const TParams Moments;
    const QDate First, Last;
    const TScannedPacks Packs;
    std::vector<TPeriod> Periods;
    QHash<std::pair<int, QString>, TTerms> Terms; // by period and code
    std::unordered_map<int, TEUPatient> EUPatients;
    QHash<int, std::pair<QString, QString>> NRNs; // by sale ID
    Currency Fee, ProtocolFee;
    std::unordered_map<int, TFound> Found; // by sale ID
};

TFundClaim::TReading::TReading(TTransaction& Transaction, QDate First, QDate Last)
    : Transaction(Transaction),
      Moments{{"SINCE", First}, {"UNTIL", Last.addDays(1)}},
      First(First),
      Last(Last),
      Packs(Transaction, First, Last)
{
    ForEachTaken(Transaction, {{"ARES", Fee}, {"ARES_PROTOCOL", ProtocolFee}},
                 "FROM SP_GET_NHIF_BONUS_AMOUNT(:DAY)", {{"DAY", First}}, [] {});
}

void TFundClaim::TReading::ReadTerms(QHash<std::pair<int, QString>, QString>& TradeNames)
{
    const TParams Days{{"FIRST_DAY", First}, {"LAST_DAY", Last}};
    const QString OfPeriods = R"(
        FROM NHIF_PERIOD P
        JOIN %1 H ON H.NHIF_PERIOD_ID = P.ID
        WHERE P.START_DATE <= :LAST_DAY AND (P.END_DATE IS NULL OR P.END_DATE >= :FIRST_DAY))";
    TPeriod Period;
    ForEachTaken(Transaction, {{"ID", Period.ID}, {"START_DATE", Period.First}, {"END_DATE", Period.Last}},
                 R"(
        FROM NHIF_PERIOD
        WHERE START_DATE <= :LAST_DAY AND (END_DATE IS NULL OR END_DATE >= :FIRST_DAY)
        ORDER BY START_DATE DESC)",
                 Days, [&] { Periods.push_back(Period); });

    std::pair<int, QString> Key;
    TTerms Of;
    ForEachTaken(Transaction,
                 {{"P.ID", Key.first},
                  {"H.NZOK_CODE", Key.second},
                  {"H.REINBURSEMENT", Of.Fund},
                  {"H.MAX_PRICE", Of.MaxPrice},
                  {"H.MAX_PATIENT_PRICE", Of.MaxPatientPrice},
                  {"H.PRODUCT_GROUP_ID", Of.ProductGroup},
                  {"H.IS_FREE", Of.IsFree},
                  {"H.IS_FULLY_PAID", Of.IsFullyPaid},
                  {"H.QUANTITY_PER_PACK", Of.FundPackUnits},
                  {"COALESCE(H.IS_ACTIVE, 'T')", Of.IsListed}},
                 OfPeriods.arg("NHIF_ART_NZOK_HIST"), Days, [&] { Terms.insert(Key, Of); });
    QString TradeName;
    ForEachTaken(Transaction, {{"P.ID", Key.first}, {"H.NZOK_CODE", Key.second}, {"H.TRADE_NAME", TradeName}},
                 OfPeriods.arg("NHIF_ART_NZOK_NAME_HIST"), Days, [&] { TradeNames.insert(Key, TradeName); });
}

void TFundClaim::TReading::ReadPeople()
{
    int PatientID = 0;
    TEUPatient Of;
    ForEachTaken(Transaction,
                 {{"ID", PatientID},
                  {"COUNTRY_CODE", Of.CountryCode},
                  {"COUNTRY_ID_NO", Of.CountryIDNo},
                  {"CERTIFICATE_TYPE", Of.CertificateType},
                  {"CERTIFICATE_NUMBER", Of.CertificateNumber},
                  {"PERSONAL_ID_NO", Of.PersonalIDNo},
                  {"FIRST_NAME", Of.FirstName},
                  {"MIDDLE_NAME", Of.MiddleName},
                  {"LAST_NAME", Of.LastName},
                  {"SEX", Of.Sex},
                  {"ISSUE_DATE", Of.IssueDate},
                  {"VALID_FROM_DATE", Of.ValidFrom},
                  {"VALID_TO_DATE", Of.ValidTo},
                  {"BIRTH_DATE", Of.BirthDate}},
                 "FROM PATIENT_EU_INFO", {}, [&] { EUPatients[PatientID] = Of; });

    int SaleID = 0;
    std::pair<QString, QString> NRN;
    // Only the latest dispensation of each sale counts.
    ForEachTaken(Transaction,
                 {{"S.ID", SaleID}, {"N.NRN_PRESCRIPTION", NRN.first}, {"N.NRN_DISPENSATION", NRN.second}},
                 R"(
        FROM SALE S
        JOIN NHIS_SALE N ON N.SALE_ID = S.ID
        WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND N.IS_DISPENSED = 'T'
        ORDER BY N.ID)",
                 Moments, [&] { NRNs.insert(SaleID, NRN); });
}

void TFundClaim::TReading::ReadLots()
{
    // When an update has ended the period, the article's old
    // figures hold for it: the present ones belong to the next.
    const bool UseOld = Last <= GeneralOptions->NZOKLastUpdateDrugs().date();
    TLotRow R;
    TPrescription P;
    bool IsBroughtBack = false;
    const TTakenColumns OfLot{{"S.ID", P.SaleID},
                              {"V.CLIENT", R.Client},
                              {"V.FUND", R.Fund},
                              {"V.QUANTITY", R.Lot.Units},
                              {"I.ID", R.Line.FirstItemID},
                              {"I.IS_STORNED", R.Line.IsStorned},
                              {"I.ARTICLE_ID", R.Line.ArticleID},
                              {"COALESCE(M.FACTOR, 1)", R.Line.PackUnits},
                              {"AN.QUANTITY_PER_PACK", R.Line.FundPackUnits},
                              {"P.PRESCRIBED_QUANTITY", R.Line.Prescribed},
                              {"P.PERIOD", R.Line.Days},
                              {"COALESCE(I.SOLD_AS, AN.NZOK_CODE)", R.Line.NZOKCode},
                              {"P.MKB", R.Line.MKB},
                              {"A.CYR_NAME", R.Line.ArticleName},
                              {"I.UNIT_SALE_PRICE", R.Line.UnitPrice},
                              {"P.UNIT_REIMBURSATION_PRICE", R.Line.UnitFund},
                              {"V.WITH_VAT", R.Line.WithVAT},
                              {UseOld ? "AN.REINBURSEMENT_OLD" : "AN.REINBURSEMENT", R.Line.Terms.Fund},
                              {UseOld ? "AN.MAX_PRICE_OLD" : "AN.MAX_PRICE", R.Line.Terms.MaxPrice},
                              {"AN.MAX_PATIENT_PRICE", R.Line.Terms.MaxPatientPrice},
                              {"AN.PRODUCT_GROUP_ID", R.Line.Terms.ProductGroup},
                              {"AN.IS_FREE", R.Line.Terms.IsFree},
                              {"AN.IS_FULLY_PAID", R.Line.Terms.IsFullyPaid},
                              {"COALESCE(AN.IS_ACTIVE, 'T')", R.Line.Terms.IsListed},
                              {"L.ID", R.Lot.ID},
                              {FirstSupplier, R.Lot.SupplierID},
                              {"L.DOCUMENT_NO", R.Lot.DeliveryNo},
                              {"L.DEL_TYPE_ID", R.Lot.DeliveryTypeID},
                              {"L.STICKER", R.Lot.Sticker},
                              {"L.PARCEL_NO", R.Lot.BatchNo},
                              {"L.DEL_DATE", R.Lot.DeliveryDate},
                              {"L.EXPIRY_DATE", R.ExpiryDate}};
    const TTakenColumns OfPrescription{{"R.PRESCRIPTION_NO", P.No},
                                       {"R.PRESCRIPTION_TYPE_ID", P.TypeID},
                                       {"R.PART_ID", P.PartID},
                                       {"E.S_INDEX", P.SIndex},
                                       {"R.PROTOCOL_TYPE_ID", P.ProtocolType},
                                       {"S.PAYMENT_TYPE_ID", P.PaymentTypeID},
                                       {"S.SALE_DATE", P.SaleDate},
                                       {"R.PRESCRIPTION_DATE", P.PrescriptionDate},
                                       {"R.PROTOCOL_DATE", P.ProtocolDate},
                                       {"R.DISP_DATE_PREV_PART", P.PreviousPartDate},
                                       {"R.PROTOCOL_NO", P.ProtocolNo},
                                       {"R.AMB_SHEET_NO", P.AmbSheetNo},
                                       {"R.AMB_SHEET_PRESCR_NO", P.AmbSheetPrescrNo},
                                       {"COALESCE(PB.BOOKLET_NO, PT.BOOKLET_NO)", P.BookletNo},
                                       {"S.CUSTOMER_ID", P.PatientID},
                                       {"PT.MATERNITY_TYPE_ID", P.MaternityType},
                                       {PatientEGN, P.PatientEGN},
                                       {"R.DOCTOR_ID", P.DoctorID},
                                       {"D.UIN", P.DoctorUIN},
                                       {"D.SPECIALTY_ID", P.DoctorSpecialty},
                                       {"D.PRACTICE_NO", P.PracticeNo},
                                       {"COALESCE(N.IS_STORNED, 'F')", IsBroughtBack}};
    ForEachRow(Transaction, "SELECT " + OfLot.Sql() + ", " + OfPrescription.Sql() + ClaimedLots, Moments,
               [&](const TStatement& Row) {
                   OfLot.Take(Row);
                   TFound& Of = Found[P.SaleID];
                   AddLot(Of, R);
                   if (Of.Prescription.SaleID == P.SaleID)
                       return;
                   OfPrescription.Take(Row, OfLot.Count());
                   Of.Prescription = P;
                   Of.IsBroughtBack = IsBroughtBack;
               });
}

void TFundClaim::TReading::LeaveOutUnreported()
{
    const TParams Days{{"FIRST_DAY", First}, {"LAST_DAY", Last}};
    std::vector<std::pair<QDate, QDate>> HalfMonths;
    ForEachRow(Transaction, R"(SELECT FIRST_DAY, LAST_DAY
                               FROM FUND_REPORT
                               WHERE FIRST_DAY <= :LAST_DAY AND LAST_DAY >= :FIRST_DAY AND IS_AT_FUND = 'T')",
               Days, [&](const TStatement& Row) {
                   HalfMonths.emplace_back(Row.Value(0).toDate(), Row.Value(1).toDate());
               });
    QSet<std::pair<int, QString>> Reported;
    ForEachRow(Transaction, R"(SELECT SALE_ID, NZOK_CODE
                               FROM LINE_AT_FUND
                               WHERE FIRST_DAY <= :LAST_DAY AND LAST_DAY >= :FIRST_DAY)",
               Days, [&](const TStatement& Row) {
                   Reported.insert({Row.Value(0).toInt(), Row.Value(1).toString()});
               });
    for (auto& [SaleID, Of] : Found) {
        const QDate Day = Of.Prescription.SaleDate.date();
        if (std::ranges::any_of(HalfMonths,
                                [&](const auto& Each) { return Each.first <= Day && Day <= Each.second; }))
            std::erase_if(Of.Lines, [&](const TLine& Line) {
                return !Reported.contains({SaleID, Line.NZOKCode});
            });
    }
}

// Adds a lot to its line. A row without quantity, which rounds the receipt, only adds money to the last line.
void TFundClaim::TReading::AddLot(TFound& To, const TLotRow& Row)
{
    auto Line = std::ranges::find_if(To.Lines, [&](const TLine& Of) {
        return Of.ArticleID == Row.Line.ArticleID && Of.IsStorned == Row.Line.IsStorned;
    });
    if (Line == To.Lines.end())
        Line = To.Lines.insert(Line, Row.Line);
    else
        Line->FirstItemID = std::min(Line->FirstItemID, Row.Line.FirstItemID);
    Line->Paid += Row.Client + Row.Fund;
    Line->Fund += Row.Fund;
    if (Row.Lot.Units == 0)
        return;
    Line->Given += Row.Lot.Units;
    Line->Lots.push_back(Row.Lot);
    TSoldPack& Batch = Line->Packs.emplace_back();
    Batch.BatchID = Row.Lot.BatchNo;
    Batch.ExpiryDate = Row.ExpiryDate.toString("yyMMdd");
    Batch.GivenQuantity = Row.Lot.Units;
    Batch.DeliveryItemID = Row.Lot.ID;
}

int TFundClaim::TReading::PeriodOf(QDate Day) const
{
    const auto Found = std::ranges::find_if(Periods, [&](const TPeriod& Period) {
        return Period.First <= Day && (Period.Last.isNull() || Day <= Period.Last);
    });
    return Found == Periods.end() ? 0 : Found->ID;
}

void TFundClaim::TReading::Complete(TLine& Line, const TPrescription& Of) const
{
    const int PeriodID = PeriodOf(Of.SaleDate.date());
    if (const auto Then = Terms.find({PeriodID, Line.NZOKCode}); Then != Terms.end()) {
        Line.PeriodID = PeriodID;
        Line.Terms = *Then;
    }
    if (Line.Terms.IsFree)
        Line.FreeValue = ToCents(Line.Terms.MaxPrice * (double(Line.Given) / Line.PackUnits));
    Line.Packs = Packs.Divide(Of.SaleID, Line.ArticleID, Line.PackUnits, Line.Packs);
}

// What a claim of that kind has of a prescription; nothing when no line is left.
std::optional<TFundClaim::TPrescription> TFundClaim::TReading::Claimed(TFound& Found, EStorno Storno) const
{
    TPrescription& P = Found.Prescription;
    P.IsFullyStorned = std::ranges::all_of(Found.Lines, &TLine::IsStorned);
    const bool TakesStorned = Storno != TFundClaim::Claimed;
    const bool TakesOthers = Storno != OnlyStorned && !Found.IsBroughtBack;
    std::ranges::sort(Found.Lines, {}, &TLine::FirstItemID);
    for (TLine& Line : Found.Lines) {
        Complete(Line, P);
        const bool EarnsFee = P.IsFullyStorned ? TakesStorned : TakesOthers;
        if (Line.Terms.IsFullyPaid && EarnsFee && !P.FeeLine) {
            P.FeeLine = Line;
            P.Fee = P.ProtocolType > 1 ? ProtocolFee : Fee;
        }
        if (Line.IsStorned ? TakesStorned : TakesOthers)
            P.Lines.push_back(std::move(Line));
    }
    if (P.Lines.empty())
        return {};

    if (const auto EU = EUPatients.find(P.PatientID); P.IsForeign() && EU != EUPatients.end())
        P.EUPatient = EU->second;
    std::tie(P.PrescriptionNRN, P.DispensationNRN) = NRNs.value(P.SaleID);
    return std::move(P);
}

TFundClaim::TFundClaim(TTransaction& Transaction, QDate First, QDate Last, EStorno Storno, EScope Scope)
{
    TReading Reading(Transaction, First, Last);
    Reading.ReadTerms(FTradeNames);
    Reading.ReadPeople();
    Reading.ReadLots();
    if (Scope == AsReported)
        Reading.LeaveOutUnreported();
    FPrescriptions.reserve(Reading.Found.size());
    for (auto& [SaleID, Found] : Reading.Found)
        if (auto Prescription = Reading.Claimed(Found, Storno))
            FPrescriptions.push_back(std::move(*Prescription));
    std::ranges::sort(FPrescriptions, {}, [](const TPrescription& P) { return std::pair(P.No, P.SaleID); });
}

int TFundClaim::TLine::AsThen(int Units) const
{
    const bool FollowsFund = PackUnits == FundPackUnits && Terms.FundPackUnits > 0;
    return FollowsFund ? int(qint64(Units) * Terms.FundPackUnits / PackUnits) : Units;
}

bool TFundClaim::TPrescription::IsFree() const
{
    return std::ranges::any_of(Lines, [](const TLine& Line) { return Line.Terms.IsFree; });
}

TFundClaim::TWhich TFundClaim::Of(int SpecPart, EPatients Patients)
{
    return [=](const TPrescription& P, const TLine& Line) {
        return (SpecPart == 0 || SpecPart == (Line.Terms.ProductGroup == pgDevices ? 2 : 1)) &&
               (Patients == EPatients::All || (Patients == EPatients::Foreign) == P.IsForeign());
    };
}

TClaimSums TFundClaim::SumsOf(const TPrescription& P, const TWhich& Which)
{
    TClaimSums Sums;
    for (const TLine& Line : P.Lines) {
        if (Which && !Which(P, Line))
            continue;
        Sums.Prescriptions = 1;
        Sums.Paid += Line.Paid;
        Sums.Fund += Line.Fund;
        Sums.PaidNoVAT += Line.PaidNoVAT();
        Sums.FundNoVAT += Line.FundNoVAT();
        Sums.Free += Line.FreeValue;
        Sums.FreeNoVAT += Line.FreeValueNoVAT();
    }
    if (P.FeeLine && (!Which || Which(P, *P.FeeLine))) {
        Sums.FullyPaid = 1;
        Sums.Fees = P.Fee;
    }
    return Sums;
}

TClaimSums TFundClaim::Sums(const TWhich& Which) const
{
    TClaimSums Sums;
    for (const TPrescription& P : FPrescriptions)
        Sums += SumsOf(P, Which);
    return Sums;
}

TClaimSums& TClaimSums::operator+=(const TClaimSums& Other)
{
    Prescriptions += Other.Prescriptions;
    Paid += Other.Paid;
    Fund += Other.Fund;
    PaidNoVAT += Other.PaidNoVAT;
    FundNoVAT += Other.FundNoVAT;
    Free += Other.Free;
    FreeNoVAT += Other.FreeNoVAT;
    FullyPaid += Other.FullyPaid;
    Fees += Other.Fees;
    return *this;
}
