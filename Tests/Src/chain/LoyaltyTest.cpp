#include "Src/chain/loyalty/PointsToDiscountForm.h"

TEST(PointsToDiscount, AreWholePointsAndNeverMoreThanTheSaleOrTheCardHas)
{
    struct TCase {
        Currency Total;
        double PointValue, OnCard;
        int Typed, Used;
        Currency Discount;
    };
    for (const TCase& Case : {TCase{Currency(10), 0.03, 1000, 1000, 334, Currency(10)},
                              {Currency(9), 0.5, 1000, 18, 18, Currency(9)},
                              {Currency(6.03), 0.03, 1000, 1000, 201, Currency(6.03)},
                              {Currency(10), 0.03, 50.9, 334, 50, Currency(1.5)},
                              {Currency(10), 0.03, 1000, 0, 0, Currency(0)},
                              {Currency(10), 0.004, 1000, 1, 1, Currency(0)}}) { // less than a stotinka
        TLoyaltyPointsToDiscountConversionForm Form(Case.Total, Case.PointValue, Case.OnCard);
        Find<QSpinBox>(Form, "edUsedPoints")->setValue(Case.Typed);
        EXPECT_EQ(std::pair(Form.UsedPoints(), Form.GetDiscountSum()), std::pair(Case.Used, Case.Discount));
        EXPECT_EQ(Find<TAction>(Form, "acOk")->isEnabled(), Case.Discount > 0);
    }
    EXPECT_REFUSAL(TLoyaltyPointsToDiscountConversionForm(10, 0, 5), "Няма указани настройки за коефициент");
}
