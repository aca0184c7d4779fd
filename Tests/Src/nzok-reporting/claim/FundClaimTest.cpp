#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Platform/data/DataSet.h"
#include "Src/counter/document/SaleRounding.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Tests/Support/OpenPharmacy.h"

namespace {

const QDate First(2020, 3, 1), Last(2020, 3, 15);

class FundClaims : public TOpenPharmacyTest {
protected:
    // Gives this moment to the newest prescription that isn't from 2020 yet. Answers its ID.
    static int Sold(int Patient, const QDateTime& Moment = Last.endOfDay())
    {
        const QVariant ID =
            GetQueryValue("SELECT MAX(ID) FROM SALE WHERE SALE_TYPE_ID = 2 AND SALE_DATE > '2021-01-01'");
        Change("UPDATE SALE SET SALE_DATE = :AT_TIME, CUSTOMER_ID = :PATIENT WHERE ID = :ID",
               {{"AT_TIME", Moment}, {"PATIENT", Patient}, {"ID", ID}});
        Change("UPDATE PRESCRIPTION_ADD SET IS_CHECKED = 'T' WHERE ID = :ID", {{"ID", ID}});
        Change("UPDATE SALE_ITEM SET IS_STORNED = 'F' WHERE SALE_ID = :ID", {{"ID", ID}});
        return ID.toInt();
    }
    static TFundClaim Claim(TFundClaim::EStorno Storno = TFundClaim::Claimed)
    {
        return TFundClaim(DM->MainTransaction, First, Last, Storno);
    }
    static int Count(const TFundClaim& Claim, int Part = 0, EPatients Patients = EPatients::All)
    {
        return Claim.Sums(TFundClaim::Of(Part, Patients)).Prescriptions;
    }
    static void Mark(const QString& Change, int SaleID) { TPharmacyTest::Change(Change, {{"ID", SaleID}}); }
};

} // namespace

TEST_F(FundClaims, HoldsWhatIsConfirmedCheckedAndNotBroughtBack)
{
    Change("UPDATE PATIENT SET EGN = NULL WHERE ID = 28");
    Sold(25);
    Sold(28, First.startOfDay());
    Mark("UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID = :ID", Sold(26));
    Mark("UPDATE N18_SALE SET IS_STORNED = 'T' WHERE ID = :ID", Sold(27));
    Mark("UPDATE PRESCRIPTION_ADD SET IS_CHECKED = 'F' WHERE ID = :ID", Sold(25));
    Sold(0);
    Sold(25, Last.addDays(1).startOfDay());

    using enum EPatients;
    const TFundClaim Now = Claim(), Before = Claim(TFundClaim::WithStorned),
                     Refused = Claim(TFundClaim::OnlyStorned);
    EXPECT_EQ((QList{Count(Now), Count(Now, 0, WithEGN), Count(Now, 0, Foreign)}), (QList{2, 1, 1}));
    EXPECT_EQ((QList{Count(Before), Count(Refused), Count(Refused, 0, Foreign)}), (QList{3, 1, 0}));
    Change("UPDATE ARTICLE_NZOK SET PRODUCT_GROUP_ID = 2");
    EXPECT_EQ((QList{Count(Claim(), 1), Count(Claim(), 2)}), (QList{0, 2}));
}

TEST_F(FundClaims, OneOfTwoLinesOfAMedicineCanBeTakenBack)
{
    const int SaleID = Sold(25), Other = Sold(25); // of the same medicine
    Mark("UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID = :ID", Other);
    Change("UPDATE SALE_ITEM SET SALE_ID = :ID WHERE SALE_ID = :OTHER", {{"ID", SaleID}, {"OTHER", Other}});
    Mark("DELETE FROM SALE WHERE ID = :ID", Other);
    const auto Given = [](TFundClaim::EStorno Which) {
        const TFundClaim Found = Claim(Which);
        int Units = 0;
        for (const TFundClaim::TPrescription& P : Found.Prescriptions())
            for (const TFundClaim::TLine& Line : P.Lines)
                Units += Line.Given;
        return Units;
    };
    EXPECT_GT(Given(TFundClaim::OnlyStorned), 0);
    EXPECT_EQ(Given(TFundClaim::OnlyStorned), Given(TFundClaim::Claimed));
}

TEST_F(FundClaims, StaysWhenArticlesAreMergedAndPatientsErased)
{
    constexpr int Foreigner = 30;
    for (const int Patient : {25, 26, Foreigner})
        Sold(Patient);
    const auto Written = [] {
        QStringList Lines;
        const TFundClaim Now = Claim();
        for (const TFundClaim::TPrescription& P : Now.Prescriptions())
            for (const TFundClaim::TLine& Line : P.Lines)
                Lines << (P.IsForeign() ? "EU " : "") + Line.NZOKCode + ' ' + Line.Fund.ToString();
        return Lines.join('|');
    };
    const QString Before = Written();
    const QVariantList Pair = GetQueryValue(R"(
        SELECT FIRST 1 I.ARTICLE_ID, H.ARTICLE_ID
        FROM SALE_ITEM I
        JOIN SALE S ON S.ID = I.SALE_ID AND S.SALE_DATE < '2021-01-01'
        JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
        JOIN MEASURE H ON H.ARTICLE_ID <> I.ARTICLE_ID AND H.IS_ATOMIC = 'T' AND H.FACTOR = M.FACTOR
        JOIN ARTICLE_NZOK N ON N.ID = H.ARTICLE_ID)")
                                  .toList();
    Change("EXECUTE PROCEDURE SP_TRANSFER_ARTICLE_INTO_OTHER (:OLD, :NEW)",
           {{"OLD", Pair[0]}, {"NEW", Pair[1]}});
    EXPECT_EQ(Written(), Before);
    EraseCustomer(26);
    EraseCustomer(Foreigner);
    EXPECT_EQ(Written(), Before);
}

TEST_F(FundClaims, IsWorthWhatTheReceiptsSay)
{
    Change(
        R"(UPDATE OR INSERT INTO TVN_ENV_VARS (VAR_NAME, VAR_VALUE) VALUES ('Tvn2NZOKBonusFixedAmount', '2.50')
              MATCHING (VAR_NAME))");
    Change("UPDATE ARTICLE_NZOK SET IS_FULLY_PAID = 'T' WHERE MOD(ID, 2) = 0");
    for (int Patient = 25; Patient < 40; ++Patient) // odd discounts, by both methods
        Mark(QString("UPDATE SALE SET DISCOUNT = %1, DISCOUNT_METHOD = %2 WHERE ID = :ID")
                 .arg(Patient % 3 * 3.7)
                 .arg(Patient % 2),
             Sold(Patient % 4 + 25));

    TClaimSums All;
    for (const int Rounding : {0, int(srFiveSigns), int(srPatientSide), int(srFundCut)}) {
        Change("UPDATE SALE SET ROUNDING = :ROUNDING", {{"ROUNDING", Rounding}});
        All = Claim(TFundClaim::WithStorned).Sums();
        const QVariantList Receipts = GetQueryValue(R"(
            SELECT SUM(V.TOTAL), SUM(V.REIMBURSED), SUM(F.BONUS_AMOUNT), SUM(IIF(F.BONUS_AMOUNT > 0, 1, 0))
            FROM SALE S
            LEFT JOIN SP_PURCHASE_VALUE(S.ID) V ON TRUE
            LEFT JOIN SP_GET_IS_FULLY_PAID_STATUS(S.ID) F ON TRUE
            WHERE S.SALE_DATE < '2021-01-01')")
                                          .toList();
        for (const auto& [Sum, Receipt] : {std::pair(All.Paid, 0), {All.Fund, 1}, {All.Fees, 2}})
            EXPECT_EQ(Sum, Receipts[Receipt].value<Currency>()) << Rounding << ' ' << Receipt;
        EXPECT_EQ(All.FullyPaid, Receipts[3].toInt());
        EXPECT_GT(All.FullyPaid, 0);
    }

    // When the fund refuses something later, the claim and its correction together still equal the first
    // claim, part by part.
    Change(
        "UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE MOD(ID, 3) = 0 AND SALE_ID IN (SELECT ID FROM SALE WHERE SALE_DATE < '2021-01-01')");
    Change("UPDATE ARTICLE_NZOK SET PRODUCT_GROUP_ID = 2 WHERE MOD(ID, 5) < 2");
    const TFundClaim Now = Claim(), Before = Claim(TFundClaim::WithStorned),
                     Refused = Claim(TFundClaim::OnlyStorned);
    TClaimSums Parts;
    for (const int Part : {1, 2}) {
        const auto Which = TFundClaim::Of(Part, EPatients::All);
        TClaimSums Both = Now.Sums(Which);
        Both += Refused.Sums(Which);
        const TClaimSums Whole = Before.Sums(Which);
        EXPECT_EQ((QVariantList{Both.Paid, Both.Fund, Both.Fees, Both.PaidNoVAT}),
                  (QVariantList{Whole.Paid, Whole.Fund, Whole.Fees, Whole.PaidNoVAT}))
            << Part;
        Parts += Whole;
    }
    EXPECT_EQ((QVariantList{Parts.Paid, Parts.Fund, Parts.Fees}),
              (QVariantList{All.Paid, All.Fund, All.Fees}));
    EXPECT_EQ(Parts.FullyPaid, All.FullyPaid);

    const auto Rows = Now.SpecificationRows({});
    Currency Lines, Prescriptions;
    for (; !Rows->IsEof(); Rows->Next())
        if ((*Rows)["IS_DETAIL"].AsInteger() == 1)
            Lines += (*Rows)["PAID_SUM"].AsCurrency();
        else
            Prescriptions += (*Rows)["TOTAL_PAID_SUM"].AsCurrency();
    EXPECT_EQ(Lines, Now.Sums().Paid);
    EXPECT_EQ(Prescriptions, Lines);
    Currency Fund;
    for (const auto Articles = Now.ByArticles({}); !Articles->IsEof(); Articles->Next())
        Fund += (*Articles)["REIMBURSATION_SUM"].AsCurrency();
    EXPECT_EQ(Fund, Now.Sums().Fund);
}
