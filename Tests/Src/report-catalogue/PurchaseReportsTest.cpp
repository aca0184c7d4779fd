#include "Src/core/documents/InvCor.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/deliveries/price-changes/SalePriceCorrection.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/SettingsFolder.h"

using testing::HasSubstr;

namespace {

// A single delivery, long before the sample's first one and to be paid in ten days: five packs at 12 that are
// sold at 15, and a syrup for nothing. One pack was sent back the next day.
class PurchaseReports : public TGoodsTest {
protected:
    PurchaseReports()
    {
        Head(Delivery);
        Line(Delivery, Tablets, 50, "T1");
        Line(Delivery, Syrup, 1, "S1").BUY_PRICE = 0;
        Delivery.Save();
        Change("UPDATE DELIVERY SET DEL_DATE = :ON_DAY, PAYMENT_DATE = :DUE WHERE ID = :ID",
               {{"ON_DAY", Day}, {"DUE", Day.addDays(10)}, {"ID", Delivery.ID()}});
        ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
            const int ID = InsertInvCor({1, Day.addDays(1).startOfDay(), -1}).ID;
            ExecSQL("UPDATE INV_COR SET DELIVERY_ID = :OF WHERE ID = :ID",
                    {{"OF", Delivery.ID()}, {"ID", ID}});
            EXPECT_TRUE(TakeWithInvCor(ID, Delivery.Items.front().ID, 10));
        });
    }

    std::string Report(const QString& Name, QVariantMap Values = {})
    {
        if (!Values.contains("ToDate"))
            Values.insert({{"dpStartDate", Values.value("dpStartDate", Day)},
                           {"dpEndDate", Values.value("dpEndDate", Day.addDays(1))}});
        Choose(Answers, Values);
        return Printed(Name);
    }

    std::string Totals(const QString& Name, const QVariantMap& Values = {})
    {
        const std::string Text = Report(Name, Values);
        return Text.find("Няма данни") != Text.npos ? "nothing" : Text.substr(Text.rfind("Общо:")) + ' ';
    }

    const QDate Day{2001, 3, 5};
    TSettingsFolder Remembered; // without the choices that other tests have made
    TDelivery Delivery{dkFreeSale};
};

} // namespace

TEST_F(PurchaseReports, AgreeOnWhatWasBought)
{
    const std::pair<const char*, const char*> Expected[] = {
        {"Дневник на покупките", " 40,00 8,00 48,00 75,00 "},
        {"Дневник на покупките - рабат", " 48,00 0,00 12,00 15,00 0,00 "},
        {"Статистика на доставките", " 0,00 40,00 48,00 75,00 27,00 "},
        {"Справка за рентабилност по доставчици", " 60,00 48,00 75,00 12,00 "},
        {"Статистика на доставките по позиции", " 5 40,00 48,00 75,00 "},
        {"Статистика на корекциите към доставки - по позиции", " -1 -10,00 -12,00 "},
    };
    for (const auto& [Name, Sums] : Expected)
        EXPECT_THAT(Totals(Name), HasSubstr(Sums)) << Name;
    EXPECT_THAT(Totals("Дневник на покупките", {{"dpEndDate", Day}}), HasSubstr(" 60,00 90,00 "));
    EXPECT_EQ(Totals("Статистика на доставките", {{"cbSaleOrDeliveryType", 2}}), "nothing");
    EXPECT_EQ(Totals("Дневник на покупките - рабат", {{"PaymentTypeID", 2}}), "nothing");
}

// The supplier lowers the price of what is left. Another
// supplier, who charges no VAT, delivers two packs at 10.
TEST_F(PurchaseReports, AgreeOnTheMarginWhateverVATWasPaid)
{
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
        const int ID = InsertInvCor({1, Day.addDays(1).startOfDay(), -1}).ID;
        ExecSQL("UPDATE INV_COR SET DELIVERY_ID = :OF WHERE ID = :ID", {{"OF", Delivery.ID()}, {"ID", ID}});
        EXPECT_TRUE(TakeWithInvCor(ID, Delivery.Items.front().ID, 0));
        ExecSQL("UPDATE INV_COR_ITEM SET DELTA_PRICE = -1.2 WHERE INV_COR_ID = :ID", {{"ID", ID}});
    });
    TDelivery Untaxed(dkFreeSale);
    Head(Untaxed, Dividing);
    Untaxed.SetIS_TAXED(false);
    Line(Untaxed, Tablets, 20, "T2").BUY_PRICE = 10;
    Untaxed.Save();
    Change("UPDATE DELIVERY SET DEL_DATE = :ON_DAY WHERE ID = :ID", {{"ON_DAY", Day}, {"ID", Untaxed.ID()}});

    EXPECT_THAT(Totals("Дневник на покупките - счетоводен"), HasSubstr(" 56,00 7,20 63,20 31,50 105,00 "));
    EXPECT_THAT(Totals("Справка за рентабилност по доставчици"), HasSubstr(" 63,20 105,00 16,80 31,50 "));
    EXPECT_THAT(Totals("Статистика на доставките по позиции"), HasSubstr(" 7 56,00 63,20 105,00 31,50 "));
    EXPECT_THAT(Report("Статистика на доставките по позиции"), HasSubstr(" 0 -1,20 -4,00 -4,80 0,00 "));
}

TEST_F(PurchaseReports, TakeNoRoundingForADiscount)
{
    TDelivery Exact(dkFreeSale);
    Head(Exact);
    TDeliveryItem& Sold = Line(Exact, Syrup, 60, "S2");
    Sold.SUPPLIER_UNIT_PRICE = Currency(4.17);
    Sold.BUY_PRICE = Currency(5.004);
    Exact.Save();
    const QDate Later = Day.addDays(5);
    Change("UPDATE DELIVERY SET DEL_DATE = :ON_DAY WHERE ID = :ID", {{"ON_DAY", Later}, {"ID", Exact.ID()}});
    EXPECT_THAT(
        Totals("Справка за рентабилност по доставчици", {{"dpStartDate", Later}, {"dpEndDate", Later}}),
        HasSubstr(" 300,24 300,24 900,00 0,00 "));
}

TEST_F(PurchaseReports, OnlyTheAccountantsLedgerKnowsNewPricesAndTheOwnFirmCanBeLeftOut)
{
    const int LotID = Delivery.Items.front().ID;
    Change("DELETE FROM SALE_PRICE_COR");
    TSalePriceCorrection Protocol;
    ChangeDatabase({lkPriceCorrections}, [&] { Protocol.Note({LotID, 40, 15, 16}); });
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 16 WHERE ID = :ID", {{"ID", LotID}});
    Change("UPDATE SALE_PRICE_COR SET DOCUMENT_DATE = :MOMENT",
           {{"MOMENT", QDateTime(Day.addDays(1), {9, 0})}});

    EXPECT_THAT(Totals("Дневник на покупките - счетоводен", {{"IncludeSalePriceChanges", true}}),
                HasSubstr(" 79,00 "));
    EXPECT_THAT(Totals("Дневник на покупките"), HasSubstr(" 75,00 "));

    const std::string Bought = Totals("Дневник на покупките");
    Change(R"(INSERT INTO SUPPLIER_INV_COR (ID, DOCUMENT_NO, DOCUMENT_DATE, SUPPLIER_ID, AMOUNT, DEL_TYPE_ID)
              VALUES (-1, 7001, :ON_DAY, (SELECT SUPPLIER_ID FROM DELIVERY WHERE ID = :ID), 12, 1))",
           {{"ON_DAY", Day}, {"ID", Delivery.ID()}});
    EXPECT_THAT(Report("Дневник на покупките - счетоводен"), HasSubstr(" -10,00 -2,00 -12,00 "));
    EXPECT_EQ(Totals("Дневник на покупките"), Bought);
    Change("DELETE FROM SUPPLIER_INV_COR");

    Change("UPDATE SUPPLIER SET BULSTAT = (SELECT BULSTAT FROM COMPANY_DATA) WHERE ID = :ID",
           {{"ID", Multiplying}});
    EXPECT_EQ(Totals("Дневник на покупките", {{"ShowInnerMovements", false}}), "nothing");

    Change("UPDATE SUPPLIER SET BULSTAT = NULL WHERE ID = :ID", {{"ID", Multiplying}});
    EXPECT_THAT(Totals("Дневник на покупките", {{"ShowInnerMovements", false}}), HasSubstr(" 48,00 "));
    Change("INSERT INTO STORE_TRANSFER (ID, DEST_DOC_ID) VALUES (NEXT VALUE FOR STORE_TRANSFER_ID, :ID)",
           {{"ID", Delivery.ID()}});
    for (const char* Name : {"Дневник на покупките", "Статистика на доставките",
                             "Справка за рентабилност по доставчици", "Статистика на доставките по позиции"})
        EXPECT_EQ(Totals(Name), "nothing") << "it came from another store";
    EXPECT_THAT(Report("Дневник на покупките", {{"ShowInnerMovements", true}}), HasSubstr("Трансфер"));
}

TEST_F(PurchaseReports, ADeliveryStaysWithTheFirmThatSentIt)
{
    const QString Ledger = "Дневник на покупките - счетоводен",
                  Unpaid = "Задължения към доставчиците - Неплатени";
    const QVariantMap Bought{{"ShowInnerMovements", false}};
    const QString Own = GetQueryValue("SELECT BULSTAT FROM COMPANY_DATA").toString();
    TSupplier Supplier;
    const auto Becomes = [&](const QString& Name, const QString& Bulstat, const char* IsOtherFirm) {
        ASSERT_TRUE(Supplier.Load(Multiplying));
        Supplier.SetName(Name);
        Supplier.SetBulstat(Bulstat);
        Answers.Click(IsOtherFirm);
        EXPECT_EQ(Supplier.Validate(), "");
        EXPECT_THAT(Answers.Last(), HasSubstr("Друга фирма ли е"));
        Supplier.Save();
    };
    Becomes("Сестринска аптека", Own, "No");
    EXPECT_EQ(Totals(Ledger, Bought), "nothing");
    EXPECT_EQ(Totals(Unpaid), "nothing") << "nobody owes himself";

    Becomes("Купувач ООД", "999900208", "Yes");
    EXPECT_EQ(Totals(Ledger, Bought), "nothing") << "it was the own firm";
    EXPECT_THAT(Report(Ledger, {{"ShowInnerMovements", true}}),
                HasSubstr("Сестринска аптека, ЕИК " + Own.toStdString()));

    Change("UPDATE SUPPLIER SET STICKER = '00' WHERE ID = :ID", {{"ID", Multiplying}});
    Change("UPDATE DELIVERY SET SENDER_NAME = NULL, IS_FROM_OWN_FIRM = NULL");
    EXPECT_EQ(Totals(Ledger, Bought), "nothing") << "nobody has charged VAT for the opening stock";
    EXPECT_THAT(Totals("Статистика на доставките"), HasSubstr(" 48,00 "));
}

TEST_F(PurchaseReports, TheDebtIsWhatWasOpenOnItsDay)
{
    AddPayment(Delivery.ID(), sdDelivery, dpBank, Day.addDays(15), 20);
    const QString Unpaid = "Задължения към доставчиците - Неплатени";
    const QString Overdue = "Задължения към доставчиците - Към дата просрочени";
    EXPECT_THAT(Totals(Unpaid), HasSubstr(" 48,00 20,00 28,00 "));
    EXPECT_EQ(Totals(Unpaid, {{"FilterByPaymentDate", true}}), "nothing");
    EXPECT_THAT(Totals(Unpaid, {{"FilterByPaymentDate", true},
                                {"dpStartDate", Day.addDays(10)},
                                {"dpEndDate", Day.addDays(10)}}),
                HasSubstr(" 28,00 "));
    EXPECT_EQ(Totals(Overdue, {{"ToDate", Day.addDays(10)}}), "nothing");
    EXPECT_THAT(Totals(Overdue, {{"ToDate", Day.addDays(14)}}), HasSubstr(" 48,00 0,00 48,00 "));
    EXPECT_THAT(Totals(Overdue, {{"ToDate", Day.addDays(15)}}), HasSubstr(" 28,00 "));

    Change("DELETE FROM DELIVERY_PAYMENT WHERE DOCUMENT_ID = :ID", {{"ID", Delivery.ID()}});
    Change("UPDATE DELIVERY SET PAYMENT_DATE = :ON_DAY WHERE ID = :ID",
           {{"ON_DAY", Day}, {"ID", Delivery.ID()}});
    EXPECT_EQ(Totals(Unpaid, {{"dpEndDate", Day}}), "nothing") << "it was paid on the spot";
}
