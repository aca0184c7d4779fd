#include "Src/nzok-reporting/claim/FundClaim.h"

#include "Platform/data/MemTable.h"

#include <map>

namespace {

using TClaimed = TFundClaim::TPrescription;
using TClaimedLine = TFundClaim::TLine;

// A row of a specification: a medicine, or a whole prescription with the sums of its chosen lines.
struct TSpecRow {
    const TClaimed& P;
    const TClaimedLine* Line = nullptr;
    const TClaimSums& Sums;
};

struct TSpecColumn {
    const char* Name;
    TFieldType Type;
    std::function<QVariant(const TSpecRow&)> Value;
};

QVariant Flag(bool Is)
{
    return Is ? "T" : "F";
}

// Null for a date that nobody has entered: otherwise the layout would show some first day.
QVariant Day(QDate Date)
{
    return Date.isValid() ? QVariant(Date) : QVariant();
}

// A value of the medicine. Null in the prescription's own row.
template <typename T>
std::function<QVariant(const TSpecRow&)> OfLine(T TClaimedLine::*Member)
{
    return [Member](const TSpecRow& Row) {
        return Row.Line ? QVariant::fromValue(Row.Line->*Member) : QVariant();
    };
}

// Units of the medicine, in the measure of the sale's day.
std::function<QVariant(const TSpecRow&)> UnitsThen(int TClaimedLine::*Units)
{
    return [Units](const TSpecRow& Row) {
        return Row.Line ? QVariant(Row.Line->AsThen(Row.Line->*Units)) : QVariant();
    };
}

std::function<QVariant(const TSpecRow&)> OfLine(Currency (TClaimedLine::*Worth)() const)
{
    return [Worth](const TSpecRow& Row) { return Row.Line ? QVariant((Row.Line->*Worth)()) : QVariant(); };
}

template <typename T>
std::function<QVariant(const TSpecRow&)> OfHead(T TClaimed::*Member)
{
    return [Member](const TSpecRow& Row) { return QVariant::fromValue(Row.P.*Member); };
}

std::function<QVariant(const TSpecRow&)> OfHead(QDate TClaimed::*Member)
{
    return [Member](const TSpecRow& Row) { return Day(Row.P.*Member); };
}

template <typename T>
std::function<QVariant(const TSpecRow&)> OfEUPatient(T TFundClaim::TEUPatient::*Member)
{
    return [Member](const TSpecRow& Row) {
        if (!Row.P.EUPatient)
            return QVariant();
        if constexpr (std::is_same_v<T, QDate>)
            return Day((*Row.P.EUPatient).*Member);
        else
            return QVariant((*Row.P.EUPatient).*Member);
    };
}

// A sum of the prescription. Null in the rows of its medicines.
std::function<QVariant(const TSpecRow&)> OfSums(Currency TClaimSums::*Member)
{
    return [Member](const TSpecRow& Row) { return Row.Line ? QVariant() : QVariant(Row.Sums.*Member); };
}

const std::vector<TSpecColumn>& SpecColumns()
{
    using enum TFieldType;
    using TEU = TFundClaim::TEUPatient;
    static const std::vector<TSpecColumn> Columns{
        {"IS_DETAIL", Integer, [](const TSpecRow& Row) { return QVariant(Row.Line ? 1 : 0); }},
        {"MIN_SALE_ITEM_ID", Integer, OfLine(&TClaimedLine::FirstItemID)},
        {"SALE_ID", Integer, OfHead(&TClaimed::SaleID)},
        {"PRESCRIPTION_NO", Integer, OfHead(&TClaimed::No)},
        {"PATIENT_ID", Integer, OfHead(&TClaimed::PatientID)},
        {"PATIENT_EGN", String, OfHead(&TClaimed::PatientEGN)},
        {"PATIENT_BOOKLET_NO", String, OfHead(&TClaimed::BookletNo)},
        {"DOCTOR_EGN", String, OfHead(&TClaimed::DoctorUIN)},
        {"DOCTOR_SPECIALTY_ID", String, OfHead(&TClaimed::DoctorSpecialty)},
        {"PRACTICE_NO", String, OfHead(&TClaimed::PracticeNo)},
        {"AMB_SHEET_NO", String, OfHead(&TClaimed::AmbSheetNo)},
        {"AMB_SHEET_PRESCR_NO", String, OfHead(&TClaimed::AmbSheetPrescrNo)},
        {"PRESCRIPTION_DATE", Date, OfHead(&TClaimed::PrescriptionDate)},
        {"SALE_DATE", DateTime, OfHead(&TClaimed::SaleDate)},
        {"PRESCRIPTION_TYPE_ID", Integer, OfHead(&TClaimed::TypeID)},
        {"PRESCRIPTION_PART_ID", Integer, OfHead(&TClaimed::PartID)},
        {"DISP_DATE_PREV_PART", Date, OfHead(&TClaimed::PreviousPartDate)},
        {"PROTOCOL_TYPE_ID", Integer, OfHead(&TClaimed::ProtocolType)},
        {"PROTOCOL_NO", String, OfHead(&TClaimed::ProtocolNo)},
        {"PROTOCOL_DATE", Date, OfHead(&TClaimed::ProtocolDate)},
        {"PAYMENT_TYPE_ID", Integer, OfHead(&TClaimed::PaymentTypeID)},
        {"FREE_DRUG", String, [](const TSpecRow& Row) { return Flag(Row.P.IsFree()); }},
        {"IS_FULLY_PAID", String, [](const TSpecRow& Row) { return Flag(Row.Sums.FullyPaid > 0); }},
        {"IS_FULLY_STORNED", String, [](const TSpecRow& Row) { return Flag(Row.P.IsFullyStorned); }},
        {"TOTAL_PAID_SUM", TFieldType::Currency, OfSums(&TClaimSums::Paid)},
        {"TOTAL_REIMBURSATION_SUM", TFieldType::Currency, OfSums(&TClaimSums::Fund)},
        {"TOTAL_UNIT_IS_FREE_PRICE", TFieldType::Currency, OfSums(&TClaimSums::Free)},
        {"ARTICLE_ID", Integer, OfLine(&TClaimedLine::ArticleID)},
        {"ARTICLE_NAME", String, OfLine(&TClaimedLine::ArticleName)},
        {"NZOK_CODE", String, OfLine(&TClaimedLine::NZOKCode)},
        {"MKB", String, OfLine(&TClaimedLine::MKB)},
        {"MEASURE_FACTOR", Integer, UnitsThen(&TClaimedLine::PackUnits)},
        {"PRESCRIBED_QUANTITY", Integer, UnitsThen(&TClaimedLine::Prescribed)},
        {"GIVEN_QUANTITY", Integer, UnitsThen(&TClaimedLine::Given)},
        {"PRESCRIPTION_ITEM_PERIOD", Integer, OfLine(&TClaimedLine::Days)},
        {"NHIF_PERIOD_ID", Integer, OfLine(&TClaimedLine::PeriodID)},
        {"NZOK_MAX_PRICE", TFieldType::Currency,
         [](const TSpecRow& Row) { return Row.Line ? QVariant(Row.Line->Terms.MaxPrice) : QVariant(); }},
        {"UNIT_SALE_PRICE", TFieldType::Currency, OfLine(&TClaimedLine::UnitPrice)},
        {"UNIT_REINBURSMENT", TFieldType::Currency, OfLine(&TClaimedLine::UnitFund)},
        {"PAID_SUM", TFieldType::Currency, OfLine(&TClaimedLine::Paid)},
        {"PAID_SUM_NO_VAT", TFieldType::Currency, OfLine(&TClaimedLine::PaidNoVAT)},
        {"REIMBURSATION_SUM", TFieldType::Currency, OfLine(&TClaimedLine::Fund)},
        {"REIMBURSATION_SUM_NO_VAT", TFieldType::Currency, OfLine(&TClaimedLine::FundNoVAT)},
        {"UNIT_IS_FREE_PRICE", TFieldType::Currency, OfLine(&TClaimedLine::FreeValue)},
        {"UNIT_IS_FREE_PRICE_NO_VAT", TFieldType::Currency, OfLine(&TClaimedLine::FreeValueNoVAT)},
        {"PATIENT_EU_ID", Integer,
         [](const TSpecRow& Row) { return Row.P.EUPatient ? QVariant(Row.P.PatientID) : QVariant(); }},
        {"PATIENT_EU_COUNTRY_CODE", String, OfEUPatient(&TEU::CountryCode)},
        {"PATIENT_EU_COUNTRY_ID_NO", String, OfEUPatient(&TEU::CountryIDNo)},
        {"PATIENT_EU_CERTIFICATE_TYPE", String, OfEUPatient(&TEU::CertificateType)},
        {"PATIENT_EU_VALID_FROM_DATE", Date, OfEUPatient(&TEU::ValidFrom)},
        {"PATIENT_EU_VALID_TO_DATE", Date, OfEUPatient(&TEU::ValidTo)},
        {"PATIENT_EU_CERTIFICATE_NUMBER", String, OfEUPatient(&TEU::CertificateNumber)},
        {"PATIENT_EU_FIRST_NAME", String, OfEUPatient(&TEU::FirstName)},
        {"PATIENT_EU_MIDDLE_NAME", String, OfEUPatient(&TEU::MiddleName)},
        {"PATIENT_EU_LAST_NAME", String, OfEUPatient(&TEU::LastName)},
        {"PATIENT_EU_BIRTH_DATE", Date, OfEUPatient(&TEU::BirthDate)},
        {"PATIENT_EU_PERSONAL_ID_NO", String, OfEUPatient(&TEU::PersonalIDNo)},
    };
    return Columns;
}

} // namespace

std::unique_ptr<TDataSet> TFundClaim::SpecificationRows(const TWhich& Which) const
{
    TFieldDefs Fields;
    for (const TSpecColumn& Column : SpecColumns())
        Fields.push_back({Column.Name, Column.Type});
    auto Rows = std::make_unique<TMemTable>(Fields);
    Rows->Open();
    const auto Append = [&](const TSpecRow& Row) {
        QVariantList Values;
        for (const TSpecColumn& Column : SpecColumns())
            Values << Column.Value(Row);
        Rows->AppendRow(Values);
    };
    for (const TClaimed& P : FPrescriptions) {
        const TClaimSums Sums = SumsOf(P, Which);
        if (Sums.Prescriptions == 0)
            continue;
        for (const TClaimedLine& Line : P.Lines)
            if (!Which || Which(P, Line))
                Append({P, &Line, Sums});
        Append({P, nullptr, Sums});
    }
    Rows->First();
    return Rows;
}

std::unique_ptr<TDataSet> TFundClaim::ByArticles(const TWhich& Which) const
{
    struct TArticle {
        const TClaimedLine* Line = nullptr;
        int Given = 0;
        Currency Fund;
    };
    std::map<std::tuple<QString, int, int, qint64>, TArticle>
        Articles; // an article whose price has changed has a row for each price
    for (const TClaimed& P : FPrescriptions)
        for (const TClaimedLine& Line : P.Lines) {
            if (Which && !Which(P, Line))
                continue;
            TArticle& Of = Articles[{Line.NZOKCode, Line.ArticleID, Line.PeriodID, Line.UnitFund.Units()}];
            Of.Line = &Line;
            Of.Given += Line.AsThen(Line.Given);
            Of.Fund += Line.Fund;
        }

    using enum TFieldType;
    auto Rows = std::make_unique<TMemTable>(TFieldDefs{{"ARTICLE_ID", Integer},
                                                       {"NZOK_CODE", String},
                                                       {"TRADE_NAME", String},
                                                       {"UNIT_REIMBURSEMENT", TFieldType::Currency},
                                                       {"GIVEN_QUANTITY", Integer},
                                                       {"GIVEN_PACK_QUANTITY", Float},
                                                       {"REIMBURSATION_SUM", TFieldType::Currency},
                                                       {"MEASURE_FACTOR", Integer},
                                                       {"NHIF_PERIOD_ID", Integer}});
    Rows->Open();
    for (const auto& [Key, Of] : Articles) {
        const int PackUnits = Of.Line->AsThen(Of.Line->PackUnits);
        Rows->AppendRow({Of.Line->ArticleID, Of.Line->NZOKCode,
                         FTradeNames.value({Of.Line->PeriodID, Of.Line->NZOKCode}, Of.Line->ArticleName),
                         Of.Line->UnitFund, Of.Given, double(Of.Given) / PackUnits, Of.Fund, PackUnits,
                         Of.Line->PeriodID});
    }
    Rows->First();
    return Rows;
}
