#include "Tests/Day/Day.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/Inventorisation.h"
#include "Tests/Folders.h"
#include "Tests/Peers/orders/OrderingService.h"
#include "Tests/Support/Keys.h"

#include <QCheckBox>
#include <QComboBox>
#include <QMenu>

// Orders what is below its reserve from the distributor, who is the only one in the list of suppliers.
void Day::OrderGoods()
{
    ChangeDatabase({}, [] { ExecSQL("DELETE FROM WS_ORDER_CHAIN_OBJECT"); }); // it has no other sites
    const QDate Tour = QDate::currentDate().addDays(2);
    Distributor.Routes = {QString("%1-14:00-16:30").arg(Tour.dayOfWeek() % 7 + 1)};
    Answers.Click("acConfirm"); // takes the next number
    Answers.Do([](TForm&) {
        Press(Qt::Key_Tab);
        Press(Qt::Key_Down);
        Confirm();
    });
    TForm& Order = Open("acOrder");
    TDataSet& Lines = GridRows(Order, "dgrOrder");
    const int Proposed = Lines.RowCount();
    Find<QCheckBox>(Order, "cbxRemoveItemsAfterSending")->setChecked(true);
    RunAction(Order, "acSend");
    Order.findChildren<QMenu*>().last()->actions().first()->trigger();
    ASSERT_EQ(Main->Children().size(), 2);
    TForm& Share = *Main->Children().last();
    const int Taken = GridRows(Share, "dgrOrder").RowCount();
    EXPECT_GT(Taken, 10);
    EXPECT_EQ(Lines.RowCount(), Proposed - Taken);
    Reply("Датата на доставка е променена"); // since no tour comes earlier
    Answers.Click("acSendOrder");
    Answers.Click("Yes");
    Answers.Click("OK"); // the distributor has taken the order
    RunAction(Share, "acSendOrder");
    EXPECT_EQ(Distributor.Orders().size(), 1);
    RunAction(Order, "acOk"); // leaves the other lines to other suppliers
}

// Orders what the distributor lacks from a supplier with an ordering service.
void Day::OrderFromAService()
{
    constexpr int Lavelinda = 4;
    TOrderingService Service(TOrderingService::EDialect::Plain);
    for (int ID = 3; ID <= 60; ++ID) // the codes by which the sample knows this supplier's goods
        Service.Goods.push_back({QString("L-%1").arg(ID), "Стока", "", 5, {}});
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE WS_ORDER_SETTINGS SET SERVER_URL1 = :ADDRESS WHERE SUPPLIER_ID = :ID",
                {{"ADDRESS", Service.Address()}, {"ID", Lavelinda}});
    });
    Answers.Do([](TForm& Choice) {
        auto& Suppliers = *Find<QComboBox>(Choice, "cbSupplier");
        Suppliers.setCurrentIndex(Suppliers.findData(Lavelinda));
        Confirm();
    });
    Answers.Click("acConfirm"); // takes the next number
    Answers.Do([](TForm&) {
        Press(Qt::Key_Tab);
        Press(Qt::Key_Down);
        Confirm();
    });
    TForm& Order = Open("acAutomaticOrders");
    Reply("без код на съответствие", mrYes); // some articles have no code of this supplier
    Answers.CloseWith(mrOk);                 // shows the supplier's answer
    RunAction(Order, "acSendOrder");
    ASSERT_EQ(Service.Orders().size(), 1);
    EXPECT_GT(Service.Orders().first().Goods.size(), 0);
}

void Day::ReceiveGoodsByHand()
{
    const int Before = Stock(Ibrelan);
    Answers.Click("acConfirm"); // takes the next number
    Answers.Do([](TForm&) {
        Scan("sa");
        Scan("5501");
        Confirm();
    });
    Answers.Do([](TForm&) {
        for (const QString& Text : {IbrelanCode, QString("10"), QString("5")})
            Scan(Text);
        Press(Qt::Key_F5);
        Confirm();
    });
    Answers.Do([](TForm&) {
        GoTo("edPayAfter");
        Scan("30");
        Confirm();
    });
    Menu("acFreeDelivery");
    EXPECT_EQ(Stock(Ibrelan), Before + 200);
}

// One of the file's lines has a code that the pharmacy doesn't know yet.
void Day::ReceiveGoodsFromAFile()
{
    constexpr int Medorista = 3, Migrenelan = 5;
    const QString Name = "0003009001.S$$";
    ASSERT_TRUE(QFile::copy(SourcePath("Database/sample/supplier-files/") + Name, Folder.filePath(Name)));
    const QList Before{Stock(Tervadol), Stock(Migrenelan)};
    TForm& Files = Open("acAutoDelivery");
    Answers.Choose({Folder.path()});
    RunAction(Files, "acFromHard");
    Choose(Medorista);
    Answers.Do([this](TForm& Lines) {
        GridRows(Lines).MoveTo(2);
        Choose(Migrenelan);
        RunAction(Lines, "acLink");
        Reply("приключи без грешки");
        Answers.Do([](TForm&) { Confirm(); }); // confirms the terms of payment
        RunAction(Lines, "acImport");
    });
    RunAction(Files, "acImport");
    EXPECT_EQ(QList({Stock(Tervadol), Stock(Migrenelan)}), QList({Before[0] + 200, Before[1] + 80}));
}

void Day::ChangeAPrice()
{
    TForm& Prices = Open("acChangeSalePrices");
    EnterText(Find<QWidget>(Prices, "edArticle"), TervadolCode);
    QTest::keyClick(Prices.focusWidget(), Qt::Key_Return);
    Answers.Do(Entering("4,50"));
    RunAction(Prices, "acChangeAll");
    RunAction(Prices, "acClose");
    EXPECT_EQ(There("SELECT COUNT(*) FROM SALE_PRICE_COR WHERE DOCUMENT_DATE >= CURRENT_DATE"), 1);
}

void Day::WriteOff()
{
    const int Before = Stock(Ibrelan);
    Answers.Click("acConfirm"); // takes the next number
    Answers.Click("acOk");
    Answers.Do([this](TForm& Editor) {
        Choose(Ibrelan);
        Answers.Do([](TForm& Lots) {
            EnterCell(GridRows(Lots), GridRows(Lots).RowCount() - 1, "GIVEN_QUANTITY_VISUAL", "1");
            Confirm();
        });
        Press(Qt::Key_F5);
        Return(Editor);
        Reply("Стр. 1 от 1"); // the printed protocol
        Confirm();
    });
    Menu("acDiscardArticles");
    EXPECT_EQ(Stock(Ibrelan), Before - 20);
}

// One of the ten packs that came in the morning is missing.
void Day::TakeInventory()
{
    const int Before = Stock(Tervadol);
    Answers.Do([](TForm& Start) {
        RunAction(Start, "acExpand");
        RunAction(Start, "acClear");
        Find<QWidget>(Start, "edArticle")->setFocus();
        Scan(TervadolCode);
        Confirm();
    });
    TForm& Protocol = Open("acStartInv");
    Answers.Do([](TForm& Editor) {
        TDataSet& Lots = GridRows(Editor, "dgrLots");
        ASSERT_TRUE(Lots.Locate("PARCEL_NO", "TD2611"));
        EnterCell(Lots, Lots.Row(), "QUANTITY_FOUND_VIS", "9");
        RunAction(Editor, "acConfirm");
    });
    auto* Search = Find<QLineEdit>(Protocol, "edSearch");
    EnterText(Search, TervadolCode);
    QTest::keyClick(Search, Qt::Key_Return);
    Answers.Click("Yes");
    Menu("acEndInv");
    EXPECT_FALSE(Inventorisation.IsActive(true));
    EXPECT_EQ(Stock(Tervadol), Before - 20);
}

void Day::PayTheSupplier()
{
    Answers.Do([](TForm& Choice) {
        Find<QWidget>(Choice, "edSupplierCode")->setFocus();
        Scan("3");
        Confirm();
    });
    TForm& Payments = Open("acPayToSupplier");
    ASSERT_TRUE(GridRows(Payments, "dgrDocuments").Locate("INVOICE_NO", "5501"));
    RunAction(Payments, "acPay");
    EXPECT_EQ(There("SELECT SUM(AMOUNT) FROM DELIVERY_PAYMENT WHERE PAYMENT_DATE >= CURRENT_DATE")
                  .value<Currency>(),
              60);
}
