#include "Tests/Src/sale/counter/Counter.h"

#include "Platform/files/Files.h"
#include "Platform/reports/PageView.h"
#include "Platform/reports/ReportFiles.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/saving/AutoRecover.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/editor/OpeningSale.h"
#include "Src/sale/list/CustomerSalesSelectForm.h"
#include "Src/sale/list/MergeSales.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Tests/Support/Windows.h"

namespace {

class SalesList : public TCounterTest {
protected:
    // Stores a sale without a receipt.
    int StoreSale(int Bottles, int CustomerID = DefaultCustomerID,
                  const std::function<void(TSale&)>& Change = {})
    {
        TSale Sale;
        EXPECT_TRUE(CheckN18DeviceBeforeSale() && BeginNewSale(Sale));
        Sale.Customer.Load(CustomerID);
        Sale.EditItem().SetArticle(Syrup);
        Sale.EditItem().SetQuantity(Bottles);
        Sale.EditItem().DistributeQuantity();
        Sale.AddEditItemToItems();
        if (Change)
            Change(Sale);
        Sale.Save();
        return Sale.ID();
    }

    static TDataSet& Rows(QWidget& Window, const char* Grid = "dgrSales") { return GridRows(Window, Grid); }

    static void Deny(int Right)
    {
        Change("DELETE FROM LICENCE WHERE OBJECT_ID = :RIGHT_ID", {{"RIGHT_ID", Right}});
        LoadRightsCache(GetCurrentUserID()); // the program does this when it is told of the change
    }

    const QDateTime Morning = QDate::currentDate().startOfDay(), Night = QDate::currentDate().endOfDay();
};

} // namespace

TEST_F(SalesList, ShowsEachUserWhatHisRightsAllow)
{
    const int Managers = StoreSale(1);
    LogIn("Стефан Колев");
    const int Own = StoreSale(1);
    LogIn("Мария Петрова");
    {
        TSalesForm List;
        EXPECT_TRUE(Rows(List).Locate("SALE_ID", Own));
    }
    Deny(2202);
    {
        TSalesForm List;
        EXPECT_TRUE(Rows(List).Locate("SALE_ID", Managers));
        EXPECT_FALSE(Rows(List).Locate("SALE_ID", Own));
    }
    Deny(2201);
    {
        TSalesForm List;
        EXPECT_TRUE(Find<TGrid>(List, "dgrSales")->isHidden());
        for (QAction* Action : List.actions())
            static_cast<TAction*>(Action)->Renew();
        Answers.Do([](TForm&) {
            Scan(SyrupCode);
            Press(Qt::Key_F3);
        });
        List.acAdd->Execute();
        EXPECT_EQ(Desk.Receipts().size(), 1) << "he sells all the same";
    }

    General.SetUseSalesDisplayPeriodRestrictedUser(true);
    const int Earlier = StoreSale(1);
    Change("UPDATE SALE SET SALE_DATE = DATEADD(-125 MINUTE TO SALE_DATE) WHERE ID = :ID", {{"ID", Earlier}});
    TSalesForm List;
    EXPECT_TRUE(Rows(List).Locate("SALE_ID", Managers));
    EXPECT_FALSE(Rows(List).Locate("SALE_ID", Earlier)) << "more than two hours ago";
}

TEST_F(SalesList, ARightThatIsTakenAwayIsNotKeptByTheOpenList)
{
    StoreSale(1);
    TSalesForm List;
    List.acStornSale->Renew();
    EXPECT_TRUE(List.acStornSale->isEnabled());
    Deny(raChangeStoredSales);
    List.acStornSale->Renew();
    EXPECT_FALSE(List.acStornSale->isEnabled());
}

TEST_F(SalesList, ASaleWithoutAReceiptGetsItOrIsVoided)
{
    const int Printed = StoreSale(1), Voided = StoreSale(2);
    const int ByBank = StoreSale(1, DefaultCustomerID, [](TSale& Sale) { Sale.SetPaymentType(ptBank); });
    TSalesForm List;
    Rows(List).Locate("SALE_ID", Printed);
    Told([&] { List.acPrintSaleTicket->Execute(); }, mrYes);
    EXPECT_EQ(Desk.Receipts().size(), 1);
    List.acRegisterVoidSale->Execute(); // does nothing: the sale has a receipt now

    Rows(List).Locate("SALE_ID", Voided);
    EXPECT_THAT(Told([&] { List.acRegisterVoidSale->Execute(); }), Says("анулирана"));
    EXPECT_EQ(Left(SyrupLot), 3);
    EXPECT_FALSE(Rows(List).Locate("SALE_ID", Voided));

    Rows(List).Locate("SALE_ID", ByBank);
    List.acPrintSaleTicket->Execute(); // does nothing: a payment by bank gets no receipt
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(SalesList, IsPrintedWithTheSumOfWhatDidNotComeBack)
{
    InstallReports();
    const TReportController Reports(nullptr);
    Change("UPDATE SALE SET SALE_DATE = DATEADD(-2 DAY TO SALE_DATE)");
    TSaleCorrection Note;
    Note.PrepareForSale(StoreSale(2));
    Note.Items[0].SetDeltaQuantity(-1);
    Note.Save();
    TSalesForm List;
    Answers.Do([](TForm& Preview) {
        const QString Paper = MatrixText(*Find<TPageView>(Preview, "pvPages")->Pages()).simplified();
        EXPECT_THAT(Paper.toStdString(), testing::HasSubstr("сума без върнатото: 7,50"));
    });
    List.acPrint->Execute();
}

TEST_F(SalesList, TheAuditorLooksAtASaleThatOwesItsReceiptAndChangesNothing)
{
    const int ID = StoreSale(1);
    const QScopedValueRollback Auditing(IsN18AuditorLoggedIn, true);
    Sell(
        [](TSaleEditDlgForm& Editor) {
            EXPECT_FALSE(Editor.IsEditable());
            Press(Qt::Key_F3);
            EXPECT_FALSE(Editor.isVisible());
        },
        ID);
    EXPECT_TRUE(Desk.Receipts().empty());
}

TEST_F(SalesList, OutsideTheOrdinanceTheMarkIsChangedWithANoteAndAnUnmarkedSaleDeleted)
{
    N18Mode = false;
    const int ID = StoreSale(2, DefaultCustomerID, [](TSale& Sale) { Sale.SetIsTicketPrinted(true); });
    TSalesForm List;
    Rows(List).Locate("SALE_ID", ID);
    List.acDelete->Execute(); // refused, since the sale has a receipt
    Answers.Do([](TForm&) {
        Type("грешка");
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    List.acChangeTicketPrinted->Execute();
    EXPECT_EQ(There("SELECT NOTE || CHANGED_TO || SALE_TOTAL_PRICE FROM TICKET_PRINTED_CHANGE_LOG"),
              "грешкаF15.0000");
    Answers.Do([](TForm&) { Press(Qt::Key_Return); }); // doesn't agree
    List.acDelete->Execute();
    EXPECT_EQ(Left(SyrupLot), 3);
    Told([&] { List.acDelete->Execute(); }, mrYes);
    EXPECT_EQ(Left(SyrupLot), 5);
}

TEST_F(SalesList, ASaleStandsOnceHoweverManyPrescriptionsItFollows)
{
    const int ID = StoreSale(1);
    for (int Merged = 0; Merged < 2; ++Merged)
        Change(
            "INSERT INTO NHIS_SALE (ID, SALE_ID, IS_DISPENSED) VALUES (NEXT VALUE FOR NHIS_SALE_ID, :ID, 'T')",
            {{"ID", ID}});
    TSalesForm List;
    TDataSet& Sales = Rows(List);
    int Shown = 0;
    for (int Row = 0; Row < Sales.RowCount(); ++Row)
        Shown += Sales.Value(Row, "SALE_ID") == ID;
    EXPECT_EQ(Shown, 1);
}

TEST_F(SalesList, TheSellerAndThePaymentOfASaleAreChanged)
{
    const int ID = StoreSale(1);
    N18Mode = false;
    TSalesForm List;
    ASSERT_TRUE(Rows(List).Locate("SALE_ID", ID));
    const auto Choose = [&](const QString& Item) {
        Answers.Do([Item](TForm& Choice) {
            Find<QComboBox>(Choice, "cbDataItems")->setCurrentText(Item);
            Press(Qt::Key_Return, Qt::ControlModifier);
        });
    };
    Choose("Стефан Колев");
    List.acEditSaleDealer->Execute();
    Choose("с карта");
    Answers.Click("Yes");
    List.acChangeSalePaymentType->Execute();
    EXPECT_EQ(Rows(List)["SALE_ID"].AsInteger(), ID);
    EXPECT_EQ(Rows(List)["SALE_USER_NAME"].AsString(), "Стефан Колев");
    EXPECT_EQ(Rows(List)["SALE_PAYMENT_TYPE_NAME"].AsString(), "с карта");
}

TEST_F(SalesList, AddsUpWhatACustomerBoughtThatDay)
{
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID = 3");
    StoreSale(1, 3);
    StoreSale(2, 3, [](TSale& Sale) {
        Sale.SetPaymentType(ptMixed);
        Sale.MixedPaymentsInfo.SetSaleTotalPrice(15);
        Sale.MixedPaymentsInfo.SetPayment(ptCard, 5);
    });
    const int Yesterdays = StoreSale(1, 3);
    Change("UPDATE SALE SET SALE_DATE = SALE_DATE - 1 WHERE ID = :ID", {{"ID", Yesterdays}});
    TMultipleSalesByCustomerForm Calculator(3, QDate::currentDate(), Morning.addDays(-1), Night);
    const auto Sum = [&](const char* Field) {
        Currency Total;
        TDataSet& Marked = Rows(Calculator, "dgrMarked");
        for (int Row = 0; Row < Marked.RowCount(); ++Row)
            Total += Marked.Value(Row, Field).value<Currency>();
        return Total;
    };
    EXPECT_EQ(Sum("SALE_TOTAL"), Currency(17.5));
    EXPECT_EQ(Sum("SALE_TOTAL_BANK"), Currency(5));
    Answers.Do([&](TForm&) {
        Rows(Calculator, "dgrData").Locate("ID", Yesterdays);
        Press(Qt::Key_Return);
        Press(Qt::Key_Return);
        EXPECT_EQ(Sum("SALE_TOTAL"), Currency(25));
        Find<TAction>(Calculator, "acUnMarkAll")->Execute();
        EXPECT_EQ(Sum("SALE_TOTAL"), Currency(0));

        EXPECT_THAT(Told([] { Press(Qt::Key_Escape); }, mrNo), Says("да затворите диалога?"));
        EXPECT_TRUE(Calculator.isVisible());
        Told([] { Press(Qt::Key_Escape); }, mrYes);
        EXPECT_FALSE(Calculator.isVisible());
    });
    Calculator.ShowModal();
}

TEST_F(SalesList, SalesThatDifferAreNotMerged)
{
    N18Mode = false;
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID = 3");
    const int First = StoreSale(2, 3), Other = StoreSale(1, 3);
    const int Discounted = StoreSale(1, DefaultCustomerID, [](TSale& Sale) { Sale.SetDiscount(5); });
    // The sales are checked as they are now: another till may have changed them since they were chosen.
    const auto Refusal = [&](const QString& Set, const QString& SetBack, int SaleID) {
        const auto Update = [&](const QString& What) {
            Change("UPDATE SALE SET " + What + " WHERE ID = :ID", {{"ID", SaleID}});
        };
        Update(Set);
        QString Message;
        try {
            MergeSales({First, SaleID});
        } catch (const EError& Error) {
            Message = Error.Message();
        }
        Update(SetBack);
        return Message;
    };
    EXPECT_THAT(Refusal("CUSTOMER_ID = 3", "CUSTOMER_ID = 1", Discounted), Says("обща сума"));
    EXPECT_THAT(Refusal("CUSTOMER_ID = 1", "CUSTOMER_ID = 3", Other), Says("различни клиенти"));
    EXPECT_THAT(Refusal("PAYMENT_TYPE_ID = 2", "PAYMENT_TYPE_ID = 1", Other), Says("типове плащания"));
    Change("INSERT INTO SESPA_SALE (ID, COUNTRY_CODE) VALUES (:ID, 'DE')", {{"ID", First}});
    EXPECT_THAT(Refusal("CUSTOMER_ID = 3", "CUSTOMER_ID = 3", Other), Says("различни държави"));

    Change("UPDATE SALE SET PAYMENT_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Other}});
    Answers.Do([&](TForm& Form) {
        RunAction(Form, "acSelectAll");
        EXPECT_THAT(Told([&] { RunAction(Form, "acOk"); }), Says("типове плащания")) << "before any question";
        Form.CloseWith(mrCancel);
    });
    EXPECT_FALSE(TCustomerSalesSelectForm(3, Morning, Night).Execute());
    EXPECT_EQ(NewSales(), 3);
}

// What reports tell about an article and the cash of a day.
static std::string BooksOf(int Article, QDate Day, QDate DayAfter)
{
    return GetQueryValue(QString(R"(
        SELECT ((SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE ARTICLEID = %1)
               - (SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE ARTICLE_ID = %1 AND MOVED_AT >= '%3'))
               || ' left at ' || (SELECT MAX(SALE_ITEM_SPR_UNIT_TOTAL_PRICE)
                                  FROM SP_SPR_KARTON_NA_STOKA_MAIN(%1, '%2', '%2')
                                  WHERE DOCUMENT_TYPE_INFO_ID = 2)
               || ', taken ' || (SELECT SUM(TOTAL) FROM SP_SPR_STAT_NA_PRODAVBITE('%2', '%3'))
               || ', in cash ' || (SELECT SUM(AMOUNT) FROM SP_CASH_MOVES('%2', '%2'))
               || ', to order ' || (SELECT UNITS FROM SP_DEMAND(1, '%2', '%2', %1))
        FROM RDB$DATABASE)")
                             .arg(Article)
                             .arg(Day.toString("yyyy-MM-dd"), DayAfter.toString("yyyy-MM-dd")))
        .toString()
        .toStdString();
}

TEST_F(SalesList, MergedSalesKeepTheirSumsTheirPaymentsAndTheStock)
{
    N18Mode = false;
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID = 3");
    const auto LessTenth = [](TSale& Sale) { Sale.Items[0].SetDiscount(10); };
    const int Older = StoreSale(2, 3, LessTenth), Newer = StoreSale(1, 3, LessTenth);
    const QDateTime Yesterday = Morning.addSecs(-3600);
    Change("UPDATE SALE SET SALE_DATE = :THEN WHERE ID = :ID", {{"THEN", Yesterday}, {"ID", Older}});
    Change("INSERT INTO SALE_PAYMENT (ID, SALE_ID, AMOUNT) VALUES (NEXT VALUE FOR SALE_PAYMENT_ID, :ID, 3)",
           {{"ID", Older}});
    int CreditNote = 0;
    ChangeDatabase({lkIssueDocuments}, [&] {
        CreditNote = InsertInvCor({1, Morning, -1}).ID;
        ExecSQL(
            R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE)
               VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :NOTE, :LOT, -0.5))",
            {{"NOTE", CreditNote}, {"LOT", SyrupLot}});
    });
    const auto Credited = [&] {
        return There(QString("SELECT SUM(AMOUNT) FROM SP_SPR_KOR_SKLAD_RAZPISKA(%1)").arg(CreditNote))
            .toDouble();
    };
    const double CreditedBefore = Credited();
    EXPECT_LT(CreditedBefore, 0);
    const std::string BooksBefore = BooksOf(Syrup, Yesterday.date(), Morning.date());
    EXPECT_THAT(BooksBefore, testing::HasSubstr(" left at 6.7500"));

    int Invoiced = 0;
    const QScopedValueRollback Finish(SalesListHooks.FinishWholesale,
                                      {[&](TSale& Sale) { Invoiced = Sale.ID(); }});
    Answers.Do([&](TForm& Form) {
        Press(Qt::Key_Return);
        Press(Qt::Key_Return, Qt::ControlModifier); // refused: a merge needs two sales
        Press(Qt::Key_Down);
        Press(Qt::Key_Return);
        Told([] { Press(Qt::Key_Return, Qt::ControlModifier); }, mrYes);
        Answers.CloseWith(mrOk);
    });
    EXPECT_TRUE(TCustomerSalesSelectForm(3, Yesterday, Night).Execute());
    EXPECT_THAT(Answers.Seen().last(), Says("Не са въведени данни за издаване на фактура"));
    EXPECT_EQ(Invoiced, Newer);
    EXPECT_EQ(NewSales(), 1);
    EXPECT_EQ(There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(Newer)).value<Currency>(),
              Currency(20.25));
    EXPECT_EQ(
        There(
            QString("SELECT COUNT(DISTINCT DELIVERY_ITEM_ID) FROM SALE_ITEM WHERE SALE_ID = %1").arg(Newer)),
        2);
    EXPECT_EQ(There(QString("SELECT COUNT(*) FROM SALE_PAYMENT WHERE SALE_ID = %1").arg(Newer)), 1);
    EXPECT_EQ(Left(SyrupLot), 2);
    EXPECT_EQ(BooksOf(Syrup, Yesterday.date(), Morning.date()), BooksBefore);
    EXPECT_EQ(Credited(), CreditedBefore);
}

TEST_F(SalesList, TheFundsPaymentTypeIsNotForCustomers)
{
    N18Mode = false;
    AppOptions->SetUseCashRegNZOKPaymentTicket(true);
    const auto Refused = [](int OfFund) {
        AppOptions->SetCashRegNZOKPaymentTypeID(OfFund);
        QList<int> Types;
        for (int Type = int(ptCash); Type <= int(ptMixed); ++Type)
            if (!IsPaymentTypeAllowedForSale(TPaymentType(Type)))
                Types << Type;
        return Types;
    };
    EXPECT_THAT(Refused(3), testing::ElementsAre(2, 3, 4, 7, 8, 9, 10, 11, 12, 13));
    EXPECT_THAT(Refused(5), testing::ElementsAre(5));
    EXPECT_THAT(Refused(4), testing::ElementsAre());
}

TEST_F(SalesList, TheTextModeSellsAtTheAveragePriceAndPrintsItsReceipt)
{
    AppOptions->SetDirectSaleType(dstTextMode);
    Answers.Do([&](TForm&) {
        Scan(SyrupCode);
        EXPECT_THAT(Told([] { Scan("10"); }), Says("Максимално количество: 5"));
        Scan("3"); // corrects the quantity
        Scan(AspirinCode);
        Scan("2");
        Scan(QString::number(Syrup)); // selects the syrup's line
        Type("9");
        EXPECT_THAT(Told([] { Press(Qt::Key_Escape); }), Says("Максимално количество: 5")); // sells nothing yet
        Scan("1");
        Answers.Do([](TForm& Outputs) {
            Press(Qt::Key_Escape);
            EXPECT_FALSE(Outputs.isVisible());
        });
        Press(Qt::Key_Escape);
    });
    EnterDirectSales();
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(7.5 + 2 * 4.5));
    EXPECT_EQ(Left(SyrupLot), 4);
}

TEST_F(SalesList, InTheTextModeEachScanIsAPackAndTheLastIsSoldToo)
{
    AppOptions->SetDirectSaleType(dstTextMode);
    Answers.Do([&](TForm& Window) {
        Scan(SyrupCode);
        Scan(AspirinCode);
        Scan(AspirinCode);
        Scan(SyrupCode);
        Type("3");
        ScanAt(Window, AspirinCode);
        Answers.Click("Yes");
        Answers.Do([](TForm&) { Press(Qt::Key_Escape); });
        Window.close();
    });
    EnterDirectSales();
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(3 * 7.5 + 3 * 4.5));
}

TEST_F(SalesList, WhatIsSoldByTheTabletIsAlsoScannedByTheTablet)
{
    Change(
        "UPDATE ARTICLE SET SALE_DEFAULT_MEASURE_ID = (SELECT ID FROM MEASURE WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T') WHERE ID = :ID",
        {{"ID", Aspirin}});
    const auto Sold = [this] {
        return There("SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = (SELECT MAX(ID) FROM SALE)")
            .toInt();
    };
    Sell([&](TSaleEditDlgForm&) {
        Scan(AspirinCode);
        Scan(AspirinCode);
        Press(Qt::Key_F3);
    });
    EXPECT_EQ(Sold(), 2);
    AppOptions->SetDirectSaleType(dstTextMode);
    Answers.Do([&](TForm&) {
        Scan(AspirinCode);
        Scan(AspirinCode);
        Answers.Do([](TForm&) { Press(Qt::Key_Escape); });
        Press(Qt::Key_Escape);
    });
    EnterDirectSales();
    EXPECT_EQ(Sold(), 2);
}

TEST_F(SalesList, AnInterruptedSaleThatIsPutAsideIsAskedAboutAgainByF5)
{
    N18Mode = false;
    QByteArray Kept;
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        TAutoRecover::SaveNow(Editor.Document());
        Kept = ReadFile(RecoveryFile(RetailRecoveryFileName));
    });
    WriteFile(RecoveryFile(RetailRecoveryFileName), [&](QIODevice& To) { To.write(Kept); });

    TSalesForm List;
    Answers.Click("Cancel", "незавършена продажба");
    List.show();
    Rest();
    QEvent ComesBack(QEvent::WindowActivate);
    QApplication::sendEvent(&List, &ComesBack);
    Rest();
    Answers.Click("Yes", "незавършена продажба");
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    Answers.Do([](TForm&) { Press(Qt::Key_Escape); }); // closes the next sale, which F5 opened
    List.acAdd->Execute();
    EXPECT_EQ(Left(SyrupLot), 4);
}
