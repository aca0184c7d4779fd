#include "Src/deliveries/price-changes/ChangeSalePricesForm.h"

#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/price-changes/LotPrices.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/labels/DearerLots.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"

using testing::HasSubstr;

namespace {

// Syrup is in stock at 15 in three lots: two for free sale, and one for the fund.
class SalePrices : public TGoodsTest {
protected:
    SalePrices()
    {
        Change("DELETE FROM SALE_PRICE_COR");
        LeaveInLots(0, "ARTICLEID = :ID", {{"ID", Syrup.ID()}});
        for (TDelivery* Delivery : {&First, &Second, &ForFund}) {
            Head(*Delivery);
            Line(*Delivery, Syrup, 4, "S" + QString::number(RowsOf("DELIVERY")));
            Delivery->Save();
        }
    }

    static Currency Price(const TDelivery& Delivery) { return Lot(Delivery.Items[0].ID).SALE_PRICE; }

    void ChangeAll(TForm& Form, const QString& Typed)
    {
        Answers.Do([Typed](TForm& Question) {
            Question.findChild<QLineEdit*>()->setText(Typed);
            Question.CloseWith(mrOk);
        });
        RunAction(Form, "acChangeAll");
    }

    static std::string Protocol()
    {
        return GetQueryValue(
                   R"(SELECT LIST(QUANTITY_LEFT || ': ' || CAST(OLD_SALE_PRICE AS NUMERIC(9,2)) || ' > '
                                  || CAST(NEW_SALE_PRICE AS NUMERIC(9,2)), ', ')
                      FROM SALE_PRICE_COR_ITEM)")
            .toString()
            .toStdString();
    }

    TDelivery First, Second, ForFund{dkNZOK};
    TSalePriceCorrection Elsewhere;
};

} // namespace

TEST_F(SalePrices, TheProtocolHasALineForEachLotWithItsFirstAndLastPrice)
{
    TChangeSalePricesForm Form;
    Find<TDVCombo>(Form, "cbDeliveryType")->SetKeyValue(1);
    Enter(Form, "edArticle", Syrup.BARCODE1());
    ChangeAll(Form, "17,5");
    Sell(First.Items[0].ID, 1);
    ChangeAll(Form, "18.004");
    Form.CloseWith(mrCancel);

    EXPECT_EQ(Price(First), 18);
    EXPECT_EQ(Price(ForFund), 15);
    EXPECT_EQ(Lot(First.Items[0].ID).QUANTITY_LEFT, 3);
    EXPECT_EQ(Lot(First.Items[0].ID).OVERRATE, 50);
    EXPECT_EQ(RowsOf("SALE_PRICE_COR"), 1);
    EXPECT_EQ(Protocol(), "4: 15.00 > 18.00, 4: 15.00 > 18.00");
}

TEST_F(SalePrices, PricesThatCameBackAndInvalidOnesLeaveNoProtocol)
{
    TChangeSalePricesForm Form;
    Find<TDVCombo>(Form, "cbDeliveryType")->SetKeyValue(1);
    Enter(Form, "edArticle", QString::number(Syrup.ID()));
    for (const char* Invalid : {"0", "abc", "0,004", "3809990000017"}) {
        Answers.Do([=](TForm& Question) {
            Question.findChild<QLineEdit*>()->setText(Invalid);
            Question.CloseWith(mrOk);
        });
        Answers.Click("OK");
        RunAction(Form, "acChangeAll");
        EXPECT_THAT(Answers.Last(), HasSubstr("Невалидна стойност"));
    }
    ChangeAll(Form, "20");
    ChangeAll(Form, "15");
    Form.CloseWith(mrCancel);
    EXPECT_EQ(RowsOf("SALE_PRICE_COR"), 0);
}

TEST_F(SalePrices, ASlipInThePriceOfManyLotsIsAskedAbout)
{
    TChangeSalePricesForm Form;
    Enter(Form, "edArticle", QString::number(Syrup.ID()));
    Answers.Do([](TForm& Question) {
        Question.findChild<QLineEdit*>()->setText("1,50");
        Question.CloseWith(mrOk);
    });
    Answers.Click("No");
    RunAction(Form, "acChangeAll");
    EXPECT_THAT(Answers.Last(), HasSubstr("по-ниска от покупната"));
    EXPECT_EQ(Price(First), 15);
}

TEST_F(SalePrices, TheShelfSaysWhatTheCounterTakesAtMost)
{
    ChangeLotsSalePrice({First.Items[0].ID}, 16, Elsewhere); // changes an older lot at another workstation
    Change(R"(INSERT INTO ARTICLE_PROMOTIONS (ID, ARTICLE_ID, START_DATE, PROMOTION_SALE_PRICE)
              VALUES (GEN_ID(ARTICLE_PROMOTIONS_ID, 1), :ID, CURRENT_DATE - 1, 20))",
           {{"ID", Syrup.ID()}});
    EXPECT_EQ(RowsOf(QString("SP_SPR_CENORAZPIS_WITH_PROMO(1, NULL, CURRENT_TIMESTAMP, %1) "
                             "WHERE SALE_PRICE = 16 AND SALE_PRICE_PROMO = 16")
                         .arg(Syrup.ID())),
              1);
}

TEST_F(SalePrices, ALabelPromisesWhatTheCounterTakes)
{
    ChangeLotsSalePrice({First.Items[0].ID, Second.Items[0].ID}, Currency(7.5), Elsewhere);
    Change(R"(INSERT INTO ARTICLE_PROMOTIONS (ID, ARTICLE_ID, START_DATE, DISCOUNT_PERCENT)
              VALUES (GEN_ID(ARTICLE_PROMOTIONS_ID, 1), :ID, CURRENT_DATE - 1, 20))",
           {{"ID", Syrup.ID()}});
    TArticle Promoted;
    Promoted.Load(Syrup.ID());
    for (const auto& [Method, Price] : {std::pair{0, Currency(6.25)}, {1, Currency(6)}}) {
        General.SetSALE_DISCOUNT_METHOD(Method);
        Change("UPDATE COMPANY_DATA SET SALE_DISCOUNT_METHOD = :METHOD", {{"METHOD", Method}});
        EXPECT_EQ(SalePriceAt(N18Now(), Promoted, Currency(7.5)), Price);
        EXPECT_EQ(
            There(
                QString(
                    "SELECT SALE_PRICE_PROMO FROM SP_SPR_CENORAZPIS_WITH_PROMO(1, NULL, CURRENT_TIMESTAMP, %1)")
                    .arg(Syrup.ID()))
                .value<Currency>(),
            Price);
    }

    TDearerLots Dearer;
    Dearer.Compare(Syrup.ID(), Currency(7.5));
    Dearer.Tell(); // says nothing
    Dearer.Compare(Syrup.ID(), 6);
    Answers.Click("OK", "на етикета 6,00, в наличност и по 7,50");
    Dearer.Tell();
}

TEST_F(SalePrices, TheDeliveryInTheEditorIsLeftAlone)
{
    TChangeSalePricesForm Form(Second.ID());
    Form.StartWith(Syrup.ID(), 19, 1);
    Answers.CloseWith(mrOk);
    Answers.Click("OK");
    Activate(Form);
    ASSERT_TRUE(QTest::qWaitFor([&] { return Price(First) == 19; }));
    EXPECT_EQ(Price(Second), 15);
}

TEST_F(SalePrices, ALotThatFailsIsNamedAndTheOthersAreChanged)
{
    TSalePriceCorrection Correction;
    EXPECT_REFUSAL(ChangeLotsSalePrice({999999, Second.Items[0].ID}, 16, Correction),
                   "Продажната цена на тези позиции");
    EXPECT_EQ(Protocol(), "4: 15.00 > 16.00");

    ChangeArticleSalePricesSilently(Syrup.ID(), 14, dkNZOK);
    EXPECT_EQ(Price(ForFund), 14);
    EXPECT_EQ(Price(First), 15);
    EXPECT_EQ(GetMaxValue("DOCUMENT_NO", "SALE_PRICE_COR"), 2);
}

TEST_F(SalePrices, AChangeThatFailsLeavesNoNumberToItsProtocol)
{
    TSalePriceCorrection Correction;
    const auto ChangeAndFail = [&] {
        ChangeLotsSalePrice({Second.Items[0].ID}, 16, Correction);
        throw EAbort();
    };
    EXPECT_THROW(ChangeDatabase({lkStock, lkArticles, lkPriceCorrections}, ChangeAndFail), EAbort);
    EXPECT_TRUE(Correction.IsEmpty()) << "another workstation may get it after the server's death";
}

TEST_F(SalePrices, OneLotIsPricedOnItsCorrectedBuyPriceAndKeepsItsExpiryDay)
{
    TDeliveryCorrectionInvoice Dearer(dkFreeSale);
    Dearer.SetDELIVERY_ID(First.ID());
    Dearer.LoadLots();
    Dearer.Lots[0].DELTA_PRICE = 4;
    Dearer.Save();

    TChangeSalePricesForm Form;
    Enter(Form, "edArticle", QString::number(Syrup.ID()));
    ASSERT_TRUE(GridRows(Form, "dgrDeliveries").Locate("DELIVERY_ID", First.ID()));
    EXPECT_EQ(GridRows(Form, "dgrDeliveries")["BUY_PRICE"].AsCurrency(), 16);
    Answers.Do([](TForm& Dialog) {
        Enter(Dialog, "edOverrate", "25");
        EXPECT_EQ(Find<TDVEdit>(Dialog, "edSalePrice")->Value().toDouble(), 20);
        Enter(Dialog, "edSalePrice", "12,345");
        Enter(Dialog, "edCertificateNo", "C-1");
        RunAction(Dialog, "acOk");
    });
    Answers.Click("Yes");
    RunAction(Form, "acEdit");

    EXPECT_THAT(Answers.Last(), HasSubstr("1: Продажната цена е по-ниска от покупната!"));
    const TDeliveryItem Now = Lot(First.Items[0].ID);
    EXPECT_EQ(Now.SALE_PRICE, Currency(12.35));
    EXPECT_EQ(Now.BUY_PRICE, 12);
    EXPECT_EQ(Now.CERTIFICATE_NO, "C-1");
    EXPECT_EQ(Now.EXPIRY_DATE, First.Items[0].EXPIRY_DATE);
}

TEST_F(SalePrices, OneThatAnotherWorkstationChangesStaysWhenOnlyTheCertificateIsTyped)
{
    TChangeSalePricesForm Form;
    Enter(Form, "edArticle", QString::number(Syrup.ID()));
    ASSERT_TRUE(GridRows(Form, "dgrDeliveries").Locate("DELIVERY_ID", First.ID()));
    Answers.Do([this](TForm& Dialog) {
        ChangeLotsSalePrice({First.Items[0].ID}, 21, Elsewhere);
        Enter(Dialog, "edCertificateNo", "C-1");
        RunAction(Dialog, "acOk");
    });
    RunAction(Form, "acEdit");
    Form.CloseWith(mrCancel);
    EXPECT_EQ(Price(First), 21);
    EXPECT_EQ(Lot(First.Items[0].ID).CERTIFICATE_NO, "C-1");
    EXPECT_EQ(RowsOf("SALE_PRICE_COR"), 1) << "this window has changed no price";
}
