#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-prescriptions/model/FundArithmetic.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"

namespace {

const TFundRounding Usual, FiveSigns{.FiveSigns = true}, BothRounded{.RoundsPatientSide = true},
    FundCut{.RoundsFundShare = false}, PatientRounded{.RoundsPatientSide = true, .RoundsFundShare = false};

} // namespace

// These amounts were computed by hand.
TEST(FundArithmetic, SharesALineUnderEachRounding)
{
    const struct {
        const char *Price, *FundPrice;
        int Pack, Units, Method;
        double Discount;
        TFundRounding Rounding;
        const char* FundPatientUndiscounted;
    } Lines[] = {
        {"10", "4", 1, 1, 1, 10, Usual, "4 5.4 6"},
        {"10", "4", 1, 1, 2, 10, Usual, "4 5.45 6"},
        {"10", "4", 30, 45, 1, 0, Usual, "6 9 9"},
        {"10", "4", 30, 45, 1, 0, FundCut, "5.99 9.01 9.01"}, // 0.13333 x 45 = 5.99985
        {"10", "4", 30, 45, 1, 0, PatientRounded, "6 9 9"},
        {"10", "4", 30, 20, 1, 0, Usual, "2.67 3.99 3.99"}, // together 6.6667
        {"10", "4", 30, 20, 1, 0, FundCut, "2.66 4 4"},
        {"10", "4", 30, 20, 1, 0, BothRounded, "2.67 4 4"},
        {"10", "4", 30, 20, 1, 0, FiveSigns, "2.67 4 3.99"},
        {"2.25", "1", 20, 10, 1, 0, BothRounded, "0.5 0.62 0.62"}, // 1.125 goes to the even cent
        {"2.25", "1", 20, 10, 1, 0, FiveSigns, "0.5 0.63 0.62"},
        {"20", "10.01", 30, 15, 1, 0, Usual, "5 5 5"},         // 0.33366 x 15, not 5.005
        {"0.58", "0.29", 1, 100, 1, 0, FiveSigns, "29 29 29"}, // where floating point would be too low
        {"4", "4", 30, 20, 1, 50, Usual, "2.67 0 0"},
        {"6.03", "4", 1, 1, 1, 16.5, Usual, "4 1.69 2.03"}, // 0.33495 off: rounded to 0.3350, then up
        {"10", "4", 20, 20, 1, 100, Usual, "4 0 6"},
    };
    for (const auto& Line : Lines) {
        const TFundShares Shares =
            ShareLine({Leva(Line.Price), Leva(Line.FundPrice), Line.Pack, TDiscountMethod(Line.Method)},
                      Line.Discount, Line.Units, Line.Rounding);
        const QStringList Amounts{Shares.Reimbursation.ToString(), Shares.Patient.ToString(),
                                  Shares.PatientNoDiscount.ToString()};
        EXPECT_EQ(Amounts.join(' '), Line.FundPatientUndiscounted) << "line " << &Line - Lines;
    }
}

TEST(FundArithmetic, SharesAddUpToTheDiscountedValue)
{
    QRandomGenerator Random(18);
    for (int Turn = 0; Turn < 3000; ++Turn) {
        const int Cents = Random.bounded(1, 90000), Pack = QList{1, 20, 28, 30, 100}[Turn % 5];
        const TFundPrices Prices{Currency(Cents) / 100, Currency(Random.bounded(Cents + 1)) / 100, Pack,
                                 Random.bounded(2) ? dmMathematical : dmCommercial};
        const int Units = Random.bounded(1, 3 * Pack + 1);
        const double Discount = Random.bounded(5000) / 100.0;
        const Currency Value = DiscountedPackPrice(Prices, Discount) * Units / Pack;
        for (const TFundRounding& Rounding : {Usual, FiveSigns, BothRounded, FundCut, PatientRounded}) {
            const TFundShares Shares = ShareLine(Prices, Discount, Units, Rounding);
            ASSERT_NEAR((Shares.Patient + Shares.Reimbursation).ToDouble(), Value.ToDouble(), 0.01) << Turn;
            ASSERT_EQ(Shares.Patient, ToCents(Shares.Patient));
            ASSERT_EQ(Shares.Reimbursation, ToCents(Shares.Reimbursation));
        }
    }
}

TEST(FundArithmetic, DiscountsThePatientsTotal)
{
    EXPECT_EQ(WithPrescriptionDiscount(Leva("9.99"), 10, dmMathematical), Leva("8.99"));
    EXPECT_EQ(WithPrescriptionDiscount(Leva("11"), 10, dmCommercial), Leva("10"));
    EXPECT_EQ(WithPrescriptionDiscount(Leva("1.0046"), 0, dmMathematical), Leva("1"));
    EXPECT_EQ(WithPrescriptionDiscount(Leva("1.0046"), 0, dmCommercial),
              Leva("1.01")); // rounded to three decimals first
    EXPECT_EQ(WithPrescriptionDiscount(Leva("1.15"), 10, dmMathematical), Leva("1.04")); // exactly 1.035
    EXPECT_EQ(WithPrescriptionDiscount(Leva("1.16"), 10, dmCommercial), Leva("1.06"));   // 1.0545, then 1.055
    // 0.9746: a whole prescription cuts the fourth decimal, chosen lines round it.
    EXPECT_EQ(WithPrescriptionDiscount(Leva("1"), 2.54, dmMathematical), Leva("0.97"));
    EXPECT_EQ(WithDiscountOnChosenLines(Leva("1"), 2.54, dmMathematical), Leva("0.98"));
}

TEST(FundArithmetic, FindsTheDiscountForWhatThePatientShallPay)
{
    const TFundPrices Multiplying{10, 4, 30, dmMathematical}, Dividing{10, 4, 30, dmCommercial};
    EXPECT_DOUBLE_EQ(*DiscountForPatientPrice(Multiplying, 60, 9, 0), 25);
    EXPECT_DOUBLE_EQ(*DiscountForPatientPrice(Multiplying, 60, Leva("4.5"), 50), 25);
    EXPECT_DOUBLE_EQ(*DiscountForPatientPrice(Dividing, 60, 8, 0), 50);
    EXPECT_EQ(DiscountForPatientPrice(Dividing, 60, 0, 0), 0);
    EXPECT_EQ(DiscountForPatientPrice(Multiplying, 60, 15, 0), 0); // a higher price needs no discount
    EXPECT_FALSE(DiscountForPatientPrice(Multiplying, 0, 9, 0));
    EXPECT_FALSE(DiscountForPatientPrice(Multiplying, 60, 9, 100));
    EXPECT_FALSE(DiscountForPatientPrice({4, 4, 30, dmMathematical}, 60, 9, 0));
}
