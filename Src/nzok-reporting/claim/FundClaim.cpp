#include "Src/nzok-reporting/claim/FundClaim.h"

#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/settings/AppGeneralOptions.h"

#include <algorithm>
#include <unordered_map>

namespace {

// Takes the columns of a row one after the other, as the SELECT names them.
class TColumnReader {
public:
    explicit TColumnReader(const TStatement& Row, int Column = 0) : FRow(Row), FColumn(Column) {}

    template <typename... T>
    void operator()(T&... Targets)
    {
        (Take(Targets), ...);
    }
    int Column() const { return FColumn; }

private:
    template <typename T>
    void Take(T& Target)
    {
        const QVariant Value = FRow.Value(FColumn++);
        if constexpr (std::is_same_v<T, bool>)
            Target = Value.toString() == "T";
        else
            Target = Value.value<T>();
    }

    const TStatement& FRow;
    int FColumn;
};

// A row for each lot of each line, with the head of its prescription behind it.
const char ClaimedLots[] = R"(
    SELECT S.ID, I.IS_STORNED, V.CLIENT, V.FUND, V.QUANTITY,
           I.ID, I.ARTICLE_ID, COALESCE(M.FACTOR, 1), P.PRESCRIBED_QUANTITY, P.PERIOD, AN.NZOK_CODE, P.MKB, A.CYR_NAME,
           I.UNIT_SALE_PRICE, P.UNIT_REIMBURSATION_PRICE, V.WITH_VAT,
           %1, AN.MAX_PATIENT_PRICE, AN.PRODUCT_GROUP_ID, AN.IS_FREE, AN.IS_FULLY_PAID,
           COALESCE(AN.IS_ACTIVE, 'T'),
           L.ID, L.SUPPLIER_ID, L.DOCUMENT_NO, L.DEL_TYPE_ID, L.STICKER, L.PARCEL_NO, L.DEL_DATE, L.EXPIRY_DATE,
           R.PRESCRIPTION_NO, R.PRESCRIPTION_TYPE_ID, R.PART_ID, E.S_INDEX, R.PROTOCOL_TYPE_ID, S.PAYMENT_TYPE_ID,
           S.SALE_DATE, R.PRESCRIPTION_DATE, R.PROTOCOL_DATE, R.DISP_DATE_PREV_PART,
           R.PROTOCOL_NO, R.AMB_SHEET_NO, R.AMB_SHEET_PRESCR_NO, COALESCE(PB.BOOKLET_NO, PT.BOOKLET_NO),
           S.CUSTOMER_ID, PT.MATERNITY_TYPE_ID, COALESCE(NULLIF(TRIM(PT.EGN), ''), '0000000000'),
           R.DOCTOR_ID, D.UIN, D.SPECIALTY_ID, D.PRACTICE_NO, COALESCE(N.IS_STORNED, 'F')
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
    WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2 AND S.CUSTOMER_ID + 0 > 0
      AND C.IS_CHECKED IS DISTINCT FROM 'F' AND V.SALE_COR_ID IS NULL AND I.ID IS NOT NULL)";

} // namespace

// Lists that are read whole, and the prescriptions as they are found.
struct TFundClaim::TReading {
    struct TFound {
        TPrescription Prescription;
        std::vector<TLine> Lines; // storned or not
        bool IsBroughtBack = false;
    };
    struct TPeriod {
        int ID = 0;
        QDate First, Last;
    };

    TReading(TTransaction& Transaction, QDate First, QDate Last);

    void ReadTerms(QHash<std::pair<int, QString>, QString>& TradeNames);
    void ReadPeople();
    void ReadLots();
    void TakeLot(TFound& Found, const TStatement& Row, TColumnReader& Take);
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
    QHash<int, std::pair<QString, QString>> NRNs; // by sale
    Currency Fee, ProtocolFee;
    std::unordered_map<int, TFound> Found; // by sale
};

TFundClaim::TReading::TReading(TTransaction& Transaction, QDate First, QDate Last)
    : Transaction(Transaction),
      Moments{{"SINCE", First}, {"UNTIL", Last.addDays(1)}},
      First(First),
      Last(Last),
      Packs(Transaction, First, Last)
{
    const QVariantList Fees = FirstRow(
        Transaction, "SELECT ARES, ARES_PROTOCOL FROM SP_GET_NHIF_BONUS_AMOUNT(:DAY)", {{"DAY", First}});
    Fee = Fees.value(0).value<Currency>();
    ProtocolFee = Fees.value(1).value<Currency>();
}

void TFundClaim::TReading::ReadTerms(QHash<std::pair<int, QString>, QString>& TradeNames)
{
    const TParams Days{{"FIRST_DAY", First}, {"LAST_DAY", Last}};
    const QString OfPeriods = R"(
        FROM NHIF_PERIOD P
        JOIN %1 H ON H.NHIF_PERIOD_ID = P.ID
        WHERE P.START_DATE <= :LAST_DAY AND (P.END_DATE IS NULL OR P.END_DATE >= :FIRST_DAY))";
    ForEachRow(Transaction, R"(
        SELECT ID, START_DATE, END_DATE
        FROM NHIF_PERIOD
        WHERE START_DATE <= :LAST_DAY AND (END_DATE IS NULL OR END_DATE >= :FIRST_DAY)
        ORDER BY START_DATE DESC)",
               Days, [&](const TStatement& Row) {
                   TPeriod& Period = Periods.emplace_back();
                   TColumnReader{Row}(Period.ID, Period.First, Period.Last);
               });

    ForEachRow(Transaction,
               R"(
        SELECT P.ID, H.NZOK_CODE, H.REINBURSEMENT, H.MAX_PRICE, H.MAX_PATIENT_PRICE, H.PRODUCT_GROUP_ID, H.IS_FREE,
               H.IS_FULLY_PAID, H.QUANTITY_PER_PACK, COALESCE(H.IS_ACTIVE, 'T'))" +
                   OfPeriods.arg("NHIF_ART_NZOK_HIST"),
               Days, [&](const TStatement& Row) {
                   std::pair<int, QString> Key;
                   TTerms Of;
                   TColumnReader{Row}(Key.first, Key.second, Of.Fund, Of.MaxPrice, Of.MaxPatientPrice,
                                      Of.ProductGroup, Of.IsFree, Of.IsFullyPaid, Of.FundPackUnits,
                                      Of.IsListed);
                   Terms.insert(Key, Of);
               });
    ForEachRow(
        Transaction, "SELECT P.ID, H.NZOK_CODE, H.TRADE_NAME" + OfPeriods.arg("NHIF_ART_NZOK_NAME_HIST"),
        Days, [&](const TStatement& Row) {
            TradeNames.insert({Row.Value(0).toInt(), Row.Value(1).toString()}, Row.Value(2).toString());
        });
}

void TFundClaim::TReading::ReadPeople()
{
    ForEachRow(Transaction, R"(
        SELECT ID, COUNTRY_CODE, COUNTRY_ID_NO, CERTIFICATE_TYPE, CERTIFICATE_NUMBER, PERSONAL_ID_NO,
               FIRST_NAME, MIDDLE_NAME, LAST_NAME, SEX, ISSUE_DATE, VALID_FROM_DATE, VALID_TO_DATE, BIRTH_DATE
        FROM PATIENT_EU_INFO)",
               {}, [&](const TStatement& Row) {
                   TEUPatient& Of = EUPatients[Row.Value(0).toInt()];
                   TColumnReader{Row, 1}(Of.CountryCode, Of.CountryIDNo, Of.CertificateType,
                                         Of.CertificateNumber, Of.PersonalIDNo, Of.FirstName, Of.MiddleName,
                                         Of.LastName, Of.Sex, Of.IssueDate, Of.ValidFrom, Of.ValidTo,
                                         Of.BirthDate);
               });
    // The latest dispensation of each sale counts.
    ForEachRow(Transaction, R"(
        SELECT S.ID, N.NRN_PRESCRIPTION, N.NRN_DISPENSATION
        FROM SALE S
        JOIN NHIS_SALE N ON N.SALE_ID = S.ID
        WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND N.IS_DISPENSED = 'T'
        ORDER BY N.ID)",
               Moments, [&](const TStatement& Row) {
                   NRNs.insert(Row.Value(0).toInt(), {Row.Value(1).toString(), Row.Value(2).toString()});
               });
}

void TFundClaim::TReading::ReadLots()
{
    // The present list of a period that an update has ended is the one before that.
    const bool UseOld = Last <= GeneralOptions->NZOKLastUpdateDrugs().date();
    const QString Sql =
        QString(ClaimedLots)
            .arg(UseOld ? "AN.REINBURSEMENT_OLD, AN.MAX_PRICE_OLD" : "AN.REINBURSEMENT, AN.MAX_PRICE");
    ForEachRow(Transaction, Sql, Moments, [&](const TStatement& Row) {
        const int SaleID = Row.Value(0).toInt();
        TFound& Of = Found[SaleID];
        TColumnReader Take(Row, 1);
        TakeLot(Of, Row, Take);
        TPrescription& P = Of.Prescription;
        if (P.SaleID == SaleID)
            return;
        P.SaleID = SaleID;
        Take(P.No, P.TypeID, P.PartID, P.SIndex, P.ProtocolType, P.PaymentTypeID, P.SaleDate,
             P.PrescriptionDate, P.ProtocolDate, P.PreviousPartDate, P.ProtocolNo, P.AmbSheetNo,
             P.AmbSheetPrescrNo, P.BookletNo, P.PatientID, P.MaternityType, P.PatientEGN, P.DoctorID,
             P.DoctorUIN, P.DoctorSpecialty, P.PracticeNo, Of.IsBroughtBack);
    });
}

// The row without quantity, which rounds the receipt, adds only to the money of the last line.
void TFundClaim::TReading::TakeLot(TFound& Found, const TStatement& Row, TColumnReader& Take)
{
    bool IsStorned = false;
    Currency Client, Fund;
    int Units = 0;
    TLine Read;
    TLot Lot;
    QDate ExpiryDate;
    Take(IsStorned, Client, Fund, Units, Read.FirstItemID, Read.ArticleID, Read.PackUnits, Read.Prescribed,
         Read.Days, Read.NZOKCode, Read.MKB, Read.ArticleName, Read.UnitPrice, Read.UnitFund, Read.WithVAT,
         Read.Terms.Fund, Read.Terms.MaxPrice, Read.Terms.MaxPatientPrice, Read.Terms.ProductGroup,
         Read.Terms.IsFree, Read.Terms.IsFullyPaid, Read.Terms.IsListed, Lot.ID, Lot.SupplierID,
         Lot.DeliveryNo, Lot.DeliveryTypeID, Lot.Sticker, Lot.BatchNo, Lot.DeliveryDate, ExpiryDate);
    auto Line = std::ranges::find_if(Found.Lines, [&](const TLine& Of) {
        return Of.ArticleID == Read.ArticleID && Of.IsStorned == IsStorned;
    });
    if (Line == Found.Lines.end()) {
        Read.IsStorned = IsStorned;
        Line = Found.Lines.insert(Line, std::move(Read));
    } else
        Line->FirstItemID = std::min(Line->FirstItemID, Read.FirstItemID);
    Line->Paid += Client + Fund;
    Line->Fund += Fund;
    if (Units == 0)
        return;
    Line->Given += Units;
    Lot.Units = Units;
    TSoldPack& Batch = Line->Packs.emplace_back();
    Batch.BatchID = Lot.BatchNo;
    Batch.ExpiryDate = ExpiryDate.toString("yyMMdd");
    Batch.GivenQuantity = Units;
    Batch.DeliveryItemID = Lot.ID;
    Line->Lots.push_back(std::move(Lot));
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

// What is left of a prescription in a claim of that kind, if anything.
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

TFundClaim::TFundClaim(TTransaction& Transaction, QDate First, QDate Last, EStorno Storno)
{
    TReading Reading(Transaction, First, Last);
    Reading.ReadTerms(FTradeNames);
    Reading.ReadPeople();
    Reading.ReadLots();
    FPrescriptions.reserve(Reading.Found.size());
    for (auto& [SaleID, Found] : Reading.Found)
        if (auto Prescription = Reading.Claimed(Found, Storno))
            FPrescriptions.push_back(std::move(*Prescription));
    std::ranges::sort(FPrescriptions, {}, [](const TPrescription& P) { return std::pair(P.No, P.SaleID); });
}

bool TFundClaim::TPrescription::IsFree() const
{
    return std::ranges::any_of(Lines, [](const TLine& Line) { return Line.Terms.IsFree; });
}

TFundClaim::TWhich TFundClaim::Of(int SpecPart, EPatients Patients)
{
    return [=](const TPrescription& P, const TLine& Line) {
        return (SpecPart == 0 || SpecPart == (Line.Terms.ProductGroup == 2 ? 2 : 1)) &&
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
