#include "Src/core/documents/InvCor.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/stock/consignment/ConsignReport.h"
#include "Src/stock/consignment/ConsignReversion.h"
#include "Src/stock/consignment/ConsignReversionForms.h"
#include "Src/stock/transfers/StoreTransfer.h"
#include "Tests/Src/stock/counting/Counting.h"

class Consignment : public TCountingTest {
protected:
    static Currency Worth(const TConsignReport& Report)
    {
        return GetQueryValue(
                   "SELECT SUM(TOTAL_BUY_PRICE) FROM SP_SPR_CONSIGN_REPORT(NULL, NULL, :SUPPLIER, :ID)",
                   {{"SUPPLIER", Multiplying}, {"ID", Report.ID}})
            .value<Currency>();
    }

    const int Lent = Receive(Tablets, 30, dkConsignment);
    const int DeliveryID = GetMaxValue("ID", "DELIVERY");
    const int ReturnNo = NextInvCorNo(TConsignReversion::DocumentTypeID);
};

TEST_F(Consignment, ReturnGivesBackWhatItTook)
{
    Sell(Lent, 18);
    TConsignReversion New;
    New.LoadFromDelivery(DeliveryID);
    EXPECT_REFUSAL(New.Lines[0].TakeTyped("1/х"), "на намереното количество");
    New.Lines[0].TakeTyped("9");
    EXPECT_EQ(New.Lines[0].DeltaQuantity, 12);
    New.Lines[0].TakeTyped("0/5");
    New.Save();
    EXPECT_EQ(Left(Lent), 7);
    const std::string Paper = Printed("Връщане от консигнация", &New);
    EXPECT_NE(Paper.find("Общо: 36,00 6,00 8,40"), Paper.npos) << Paper;

    TConsignReversion Stored;
    Stored.Load(ReturnNo);
    Stored.ReturnAll();
    EXPECT_EQ(Stored.Lines[0].DeltaQuantity, 12);
    for (int Returned : {8, 0}) {
        Stored.Lines[0].DeltaQuantity = Returned;
        Stored.Save();
        EXPECT_EQ(Left(Lent), 12 - Returned);
    }
    EXPECT_EQ(NextInvCorNo(TConsignReversion::DocumentTypeID), ReturnNo);
    New.ReturnAll();
    EXPECT_REFUSAL(New.Save(), "Междувременно документът е изтрит от друг");
}

TEST_F(Consignment, OfTwoWhoChangeAReturnTheLaterIsToldSo)
{
    const int LotID = Receive(Tablets, 20, dkConsignment);
    TConsignReversion Return, Here, Elsewhere;
    Return.LoadFromDelivery(Lot(LotID).DELIVERY_ID);
    Return.Lines[0].DeltaQuantity = 5;
    Return.Save();
    const int No = There("SELECT MAX(DOCUMENT_NO) FROM INV_COR WHERE DOCUMENT_TYPE_ID = 5").toInt();
    for (TConsignReversion* Each : {&Here, &Elsewhere}) {
        Each->Load(No);
        Each->Lines[0].DeltaQuantity = Each == &Here ? 2 : 9;
    }
    Elsewhere.Save();
    EXPECT_THROW(Here.Save(), EError);
    EXPECT_EQ(Left(LotID), 11);
}

TEST_F(Consignment, APaperOfAReturnSaysLaterWhatWasLeftThen)
{
    TConsignReversion Return;
    Return.LoadFromDelivery(DeliveryID);
    Return.Lines[0].TakeTyped("0/5");
    Return.Save();
    const std::string Paper = Printed("Връщане от консигнация", &Return);
    Sell(Lent, 18);
    EXPECT_EQ(Printed("Връщане от консигнация", &Return), Paper);
}

TEST_F(Consignment, NothingGoesBackWhileItIsCounted)
{
    TConsignReversion Return;
    Return.LoadFromDelivery(DeliveryID);
    Return.ReturnAll();
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    Change("UPDATE COMPANY_DATA SET INVENTORY_INFO = :STORE", {{"STORE", csFreeSale}});
    EXPECT_REFUSAL(Return.Save(), "Тази стока е в режим на инвентаризация");
    Change("UPDATE COMPANY_DATA SET INVENTORY_INFO = :STORE", {{"STORE", csFund}});
    Return.Save();
    EXPECT_EQ(Left(Lent), 0);
}

TEST_F(Consignment, ReturnOfWhatWasSoldMeanwhileStaysInItsWindow)
{
    Change("UPDATE DELIVERY SET INVOICE_NO = '0000987654' WHERE ID = :ID", {{"ID", DeliveryID}});
    TConsignReversion Return;
    Answers.Do([](TForm& Dialog) {
        for (const char* No : {"55555", "987654"}) {
            Find<QLineEdit>(Dialog, "edDelivery")->setText(No);
            RunAction(Dialog, "acConfirm");
        }
    });
    Answers.Click("OK");
    ASSERT_TRUE(TConsignReversionParamDialogForm().Execute(Return));
    EXPECT_TRUE(Told("55555 или номер на фактура 0000055555"));

    TConsignReversionEditForm Editor(Return);
    RunAction(Editor, "acCancelWholeInvoice");
    Sell(Lent, 1);
    Answers.Click("OK");
    RunAction(Editor, "acFinish");
    EXPECT_TRUE(Told("Невъзможно връщане на 30"));
    EXPECT_EQ(NextInvCorNo(TConsignReversion::DocumentTypeID), ReturnNo);
    EXPECT_EQ(GridRows(Editor, "dgrItems")["DELTA_QUANTITY_STRING"].AsString(), "3");

    RunAction(Editor, "acCancelWholeInvoice");
    Answers.Click("No", "Да се затвори ли връщането без тях?");
    RunAction(Editor, "acCancel");
    EXPECT_TRUE(Told("не са записани"));
    RunAction(Editor, "acFinish");
    EXPECT_EQ(Left(Lent), 0);
}

TEST_F(Consignment, ReportsCountNoSaleTwice)
{
    Change("UPDATE SALE_ITEM SET CONSIGN_REPORT_ID = 0");
    Sell(Receive(Syrup, 5), 1);
    Sell(Lent, 10);
    Change(
        "UPDATE SALE SET SALE_DATE = :LATE WHERE ID = (SELECT SALE_ID FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT)",
        {{"LATE", QDateTime(N18Date(), QTime(23, 59, 59, 500))}, {"LOT", Lent}});
    TakeBack(Lent, 5);
    TConsignReport First(Multiplying), Next(Multiplying);
    First.SuggestPeriod();
    EXPECT_EQ(First.EndDate, N18Date());
    First.BeginDate = First.EndDate.addDays(1);
    EXPECT_REFUSAL(First.Save(), "Крайната дата е по-ранна от началната"); // not "nothing to report"
    First.BeginDate = First.EndDate;
    ASSERT_TRUE(First.Save());

    Next.SuggestPeriod();
    EXPECT_EQ((QList{Next.BeginDate, Next.EndDate}), QList<QDate>(2, N18Date())) << "the day isn't over";
    EXPECT_FALSE(Next.Save());
    Sell(Lent, 20);
    Change("UPDATE SALE_ITEM SET SOLD_AT = :EARLIER WHERE ID = (SELECT MAX(ID) FROM SALE_ITEM)",
           {{"EARLIER", N18Now().addDays(-3)}});
    Next.SuggestPeriod();
    EXPECT_EQ(Next.BeginDate, N18Date().addDays(-3)) << "no report has it";
    EXPECT_TRUE(Next.Save());

    EXPECT_EQ(RowsOf("SALE_ITEM WHERE CONSIGN_REPORT_ID IS NULL"), 1);

    TakeBack(Lent, 10); // these were paid for already, and are sold anew
    Sell(Lent, 15);
    EXPECT_TRUE(Next.Save());
    ChangeDatabase({}, [&] {
        EXPECT_EQ(
            GetQueryValue("EXECUTE PROCEDURE SP_CHANGE_ATOMIC_FACTOR(:ID, 10, 20)", {{"ID", Tablets.ID()}}),
            "T");
        ExecSQL("UPDATE MEASURE SET FACTOR = 20 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                {{"ID", Tablets.ID()}});
    });
    EXPECT_FALSE(Next.Save()) << "the same goods, counted in smaller units";
    EXPECT_EQ(
        Joined(
            QString(
                "SELECT CAST(TOTAL_BUY_PRICE AS INTEGER) TEXT FROM CONSIGN_REPORT WHERE ID >= %1 ORDER BY ID")
                .arg(First.ID)),
        "6 24 6");
    const std::string Paper = Printed("Отчет по консигнация", &First);
    EXPECT_NE(Paper.find("0,5 12,00 6,00"), Paper.npos) << Paper;
}

TEST_F(Consignment, GoodsThatWentToTheFundAreOwedToo)
{
    TStoreTransfer Move;
    Move.TransferQuantity(GetCurrentUserID(), dkConsignment, dkNZOK,
                          {Lent, Tablets.ID(), Tablets.AtomicMeasureFactor()}, 20, -1);
    const int OfFund = Move.GetDestDelItemID(Lent);
    Change("UPDATE SALE_ITEM SET CONSIGN_REPORT_ID = 0");
    Sell(OfFund, 10);
    TConsignReport Report(Multiplying);
    Report.EndDate = N18Date();
    Report.BeginDate = Report.EndDate.addYears(-1);
    ASSERT_TRUE(Report.Save());
    EXPECT_EQ(Joined(QString("SELECT CAST(TOTAL_BUY_PRICE AS INTEGER) TEXT FROM CONSIGN_REPORT WHERE ID = %1")
                         .arg(Report.ID)),
              "12");
    EXPECT_EQ(GetQueryValue("SELECT DELIVERY_ITEM_ID FROM SP_SPR_CONSIGN_REPORT(NULL, NULL, :SUPPLIER, :ID)",
                            {{"SUPPLIER", Multiplying}, {"ID", Report.ID}}),
              Lent)
        << "as he has delivered it";
    EXPECT_EQ(GetQueryValue(R"(SELECT NOT_PAID
                               FROM SP_DELIVERY_DOCS_PAYMENT(CURRENT_DATE - 1, CURRENT_DATE, :SUPPLIER)
                               WHERE DOCUMENT_ID = :ID AND DOCUMENT_TYPE_ID = 1)",
                            {{"SUPPLIER", Multiplying}, {"ID", DeliveryID}})
                  .value<Currency>(),
              Currency(12));
    EXPECT_FALSE(Report.Save());
}

TEST_F(Consignment, ASaleThatIsChangedOrGivenUpAfterItsReportComesOffTheNext)
{
    Change("UPDATE SALE_ITEM SET CONSIGN_REPORT_ID = 0");
    TConsignReport First(Multiplying), Next(Multiplying);
    First.EndDate = Next.EndDate = N18Date();
    First.BeginDate = Next.BeginDate = N18Date().addYears(-1);
    Sell(Lent, 10);
    Sell(Lent, 20);
    ASSERT_TRUE(First.Save());
    Change(
        "EXECUTE PROCEDURE SP_REMOVE_SALE_ITEM((SELECT MAX(ID) FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT))",
        {{"LOT", Lent}});
    Change("UPDATE SALE_ITEM SET GIVEN_QUANTITY = 5 WHERE DELIVERY_ITEM_ID = :LOT", {{"LOT", Lent}});
    Change("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = 25 WHERE ID = :LOT", {{"LOT", Lent}});
    EXPECT_EQ(Worth(First), Currency(36)) << "as the supplier has got it";
    Sell(Lent, 25);
    EXPECT_FALSE(Next.Save()) << "the same goods aren't paid twice";
    Sell(Receive(Tablets, 10, dkConsignment), 10);
    ASSERT_TRUE(Next.Save());
    EXPECT_EQ(Worth(Next), Currency(12));
    EXPECT_FALSE(Next.Save());
}

TEST_F(Consignment, APriceThatTheConsignorCorrectsCountsFromTheNextReportOn)
{
    Change("UPDATE SALE_ITEM SET CONSIGN_REPORT_ID = 0");
    TConsignReport First(Multiplying), Next(Multiplying);
    for (TConsignReport* Report : {&First, &Next}) {
        TDeliveryCorrectionInvoice Credit(dkFreeSale);
        Credit.SetDOCUMENT_NO(NextInvCorNo(Credit.DOCUMENT_TYPE_ID()));
        Credit.SetDELIVERY_ID(DeliveryID);
        Credit.LoadLots();
        Credit.Lots[0].DELTA_PRICE = -2;
        Credit.Save();
        Sell(Lent, 10);
        Report->EndDate = N18Date();
        Report->BeginDate = Report->EndDate.addYears(-1);
        ASSERT_TRUE(Report->Save());
    }
    Change("UPDATE DELIVERY_ITEM SET BUY_PRICE = BUY_PRICE - 1"); // it was mistyped in the delivery
    EXPECT_EQ(Worth(First), Currency(10)) << "as the supplier has got it";
    EXPECT_EQ(Worth(Next), Currency(8));
}
