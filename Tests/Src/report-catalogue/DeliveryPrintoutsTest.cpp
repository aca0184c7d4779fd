#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/Printouts.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/report-catalogue/Printed.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

class DeliveryPrintouts : public TGoodsTest {
protected:
    DeliveryPrintouts()
    {
        Head(Delivery);
        Delivery.SetINVOICE_NO("4711");
        Delivery.SetREMARK("без фискален бон");
        Line(Delivery, Tablets, 25, "T1");
        Line(Delivery, Syrup, 3, "S1");
        Delivery.Save();
    }

    TDelivery Delivery;
};

} // namespace

TEST_F(DeliveryPrintouts, OfAGoodsReceiptAddUp)
{
    EXPECT_THAT(Printed("Складова разписка", &Delivery),
                AllOf(HasSubstr("4711"), HasSubstr("Медориста"), HasSubstr("30,00 37,50"),
                      HasSubstr("66,00 82,50"), HasSubstr("основа: 55,00"), HasSubstr("без ******** бон")));
    EXPECT_THAT(Printed("Складова разписка - основни данни", &Delivery),
                AllOf(HasSubstr("15,00"), Not(HasSubstr("12,00"))));
    EXPECT_THAT(Printed("Складова разписка - Заявка", &Delivery),
                AllOf(HasSubstr("2203000001"), HasSubstr("5,5")));
    EXPECT_REFUSAL(Printed("Складова разписка"), "Тази справка се отпечатва от прозореца");
}

TEST_F(DeliveryPrintouts, ShowTheStockAndTheFirstSalePricesWhenAsked)
{
    Change("INSERT INTO SALE_PRICE_COR (ID) VALUES (9000)");
    Change(
        R"(INSERT INTO SALE_PRICE_COR_ITEM (ID, SALE_PRICE_COR_ID, DELIVERY_ITEM_ID, QUANTITY_LEFT, OLD_SALE_PRICE, NEW_SALE_PRICE)
           VALUES (9000, 9000, :LOT, 3, 14.44, 15))",
        {{"LOT", Delivery.Items[1].ID}});
    General.SetUseFirstSalePricesInDeliveryPreview(true);
    AppOptions->AdvancedOptions()->SetShowTotalArticleQuantityLeftInDeliveryPreview(true);
    const QString Stock = GetQueryValue("SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE ARTICLEID = :ID",
                                        {{"ID", Syrup.ID()}})
                              .toString();
    EXPECT_THAT(Printed("Складова разписка - количества", &Delivery),
                AllOf(HasSubstr(" 3 " + Stock.toStdString() + " 10,00"), HasSubstr("12,00 14,44"),
                      HasSubstr("12,00 15,00")));
}

TEST_F(DeliveryPrintouts, OfCorrectionsTellWhatChanges)
{
    Change(
        "INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, DOCUMENT_DATE, DELIVERY_ID) VALUES (9000, 1, 9000, 'NOW', :ID)",
        {{"ID", Delivery.ID()}});
    Change(
        "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, DELTA_PRICE) VALUES (9000, 9000, :LOT, 0, -2)",
        {{"LOT", Delivery.Items[0].ID}});
    TDeliveryCorrectionPrintout Correction;
    Correction.ID = 9000;
    EXPECT_THAT(Printed("Корекционна складова разписка", &Correction), HasSubstr("12,00 -2,00 -5,00"));

    TSupplierCreditNotePrintout Note;
    Note.Amount = 100;
    EXPECT_THAT(Printed("Стойностно кредитно известие", &Note),
                HasSubstr("83,33 ДДС 20 %: 16,67 Общо: 100,00"));
}

TEST_F(DeliveryPrintouts, OfAWindowsLinesLeaveItWhereItStood)
{
    const auto Lines = OpenQuery(R"(
        SELECT NULLIF(ID, 2) ARTICLE_ID, IIF(ID = 2, '', CYR_NAME) ARTICLE_NAME, 'ШИПКА' SUPPL_ARTICLE_NAME,
               CYR_NAME ARTICLE_NAME_INV, 7 QUANTITY_ORDERED, 7 QUANTITY, 3.21 BUY_PRICE,
               2.5 TOTAL_SUNIT_DPRICE_VAT, 4.5 TOTAL_SALE_PRICE, 'A1' DEL_CODE, 'B1' PARCEL_NO, CURRENT_DATE EXPIRY_DATE,
               1.25 SUPPLIER_UNIT_PRICE, 1.5 SUPPLIER_UNIT_DPRICE_WITH_VAT, 2.25 SALE_PRICE,
               LPAD('цинк', 200, 'хром, ') GENERICA, 'Последен' SUPPLIER_NAME, IIF(ID = 3, 'Избран', NULL) SRC_SUPPLIER_NAME
        FROM ARTICLE WHERE ID IN (1, 2, 3))");
    Lines->Next();
    TOrderPrintout Order(*Lines, Dividing);
    EXPECT_THAT(Printed("Заявка за доставка", &Order),
                AllOf(HasSubstr("Лавелинда"), HasSubstr("2 ШИПКА"), HasSubstr("3 3 Ибрелан"),
                      HasSubstr("цинк"), Not(HasSubstr("3,21"))));
    Order.ShowPrice = true;
    EXPECT_THAT(Printed("Заявка за доставка", &Order),
                AllOf(HasSubstr("Последен 3,21"), HasSubstr("Избран 3,21")));
    EXPECT_EQ(Lines->Row(), 1);

    TAutoDeliveryPrintout FromFile(*Lines);
    FromFile.InvoiceNo = "4712";
    FromFile.Kind = dkNZOK;
    EXPECT_THAT(Printed("Автоматична доставка", &FromFile),
                AllOf(HasSubstr("4712"), HasSubstr("НЗОК"), HasSubstr("7,50 13,50")));
}
