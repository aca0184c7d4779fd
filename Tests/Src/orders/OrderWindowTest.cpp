#include "Platform/db/DatabaseError.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/deliveries/Printouts.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/orders/files/TransferList.h"
#include "Src/orders/params/OrderAutoGenSettingsForm.h"
#include "Src/orders/window/OrderForm.h"
#include "Src/orders/window/OrderRecovery.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Tests/Src/orders/NewOrder.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/Windows.h"

#include <QCheckBox>
#include <QComboBox>
#include <QProcess>
#include <QPushButton>
#include <QSpinBox>

namespace {

// A supplier's order that is being edited, and the user's answers when it opens.
class SupplierOrders : public TOpenPharmacyTest {
protected:
    SupplierOrders() { AppOptions->SetBackupDir(Folder.path()); }

    std::unique_ptr<TOrderForm> Open(EDemand Demand) { return OpenNewOrder(Answers, Demand); }

    void Confirm(TOrderForm& Form) { RunAction(Form, "acOk"); }

    int Stored(int ArticleID)
    {
        return There(QString("SELECT QUANTITY_ORDERED FROM DELIVERY_ORDER_ITEM WHERE ARTICLE_ID = %1")
                         .arg(ArticleID))
            .toInt();
    }

    const TSettingsFolder Remembered;
    const QTemporaryDir Folder;
};

TEST_F(SupplierOrders, ArePrintedWithTheLastPricesWhenTheyWereProposed)
{
    QWidget Main;
    StartReports(&Main);
    RegisterReportCatalogue();
    for (const EDemand Demand : {edByHand, edReserves}) {
        const auto Form = Open(Demand);
        Form->Add({{.ArticleID = 2}}, ERepeated::Add);
        Answers.Do([&](TForm&) {
            const auto* Order = dynamic_cast<TOrderPrintout*>(ReportController->Context);
            ASSERT_TRUE(Order);
            EXPECT_EQ(Order->ShowPrice, Demand == edReserves);
        });
        RunAction(*Form, "acPrint");
        Answers.Click("Yes");
        RunAction(*Form, "acCancel");
    }
}

TEST_F(SupplierOrders, ForOneSupplierArePrintedWithoutTheOthersPrices)
{
    QWidget Main;
    StartReports(&Main);
    RegisterReportCatalogue();
    Answers.CloseWith(mrOk);
    Answers.Do([](TForm& Params) {
        Find<TDVCombo>(Params, "cbxGenType")->SetKeyValue(edReserves);
        Find<QCheckBox>(Params, "cbArticlesFromCertainSupplerOnly")->setChecked(true);
        auto* Supplier = Find<TLookupField>(Params, "edSupplierCode");
        Supplier->Show(Supplier->Find("4"));
        RunAction(Params, "acOk");
    });
    TOrderForm Form;
    ASSERT_TRUE(Form.OpenOrder());
    Answers.Do([](TForm&) {
        const auto* Order = dynamic_cast<TOrderPrintout*>(ReportController->Context);
        ASSERT_TRUE(Order);
        EXPECT_EQ(Order->SupplierID, 4);
        EXPECT_FALSE(Order->ShowPrice);
    });
    RunAction(Form, "acPrint");
    Answers.Click("Yes");
    RunAction(Form, "acCancel");
}

TEST_F(SupplierOrders, AreStoredUnderTheNextNumberAndOpenAgain)
{
    const int Last = There("SELECT MAX(DOCUMENT_NO) FROM DELIVERY_ORDER").toInt();
    const auto Form = Open(edByHand);
    EXPECT_EQ(
        Form->Add({{.ArticleID = 2, .Quantity = 3}, {.ArticleID = 7, .Quantity = 4}, {.ArticleID = 999999}},
                  ERepeated::Refuse)
            .size(),
        1);
    Confirm(*Form);
    EXPECT_EQ(There("SELECT MAX(DOCUMENT_NO) FROM DELIVERY_ORDER").toInt(), Last + 1);
    const int UnitsInPack =
        There("SELECT FACTOR FROM MEASURE WHERE ARTICLE_ID = 7 AND IS_ATOMIC = 'T'").toInt();
    EXPECT_EQ(Stored(7), 4 * UnitsInPack);

    // Two workstations have the order open, and each keeps what the other one has changed.
    TSupplierOrder Here, Elsewhere;
    Here.Load(Last + 1);
    Elsewhere.Load(Last + 1);
    ASSERT_EQ(Here.Lines.Count(), 2);
    EXPECT_EQ(Here.Lines.FindArticle(7)->Ordered, 4);
    Here.Lines.FindArticle(7)->Ordered = 9;
    Here.Save();
    Elsewhere.Lines.FindArticle(2)->Ordered = 5;
    Elsewhere.Save();
    EXPECT_EQ(Stored(7), 9 * UnitsInPack);
    EXPECT_EQ(Elsewhere.Lines.FindArticle(7)->Ordered, 9);
    Here.Lines.FindArticle(2)->Ordered = 1; // the other workstation has made it 5
    Here.Lines.FindArticle(7)->Ordered = 8;
    EXPECT_THROW(Here.Save(), EOrderConflict);
    EXPECT_EQ(Stored(7), 9 * UnitsInPack);
    EXPECT_EQ(Here.Renew().size(), 1);
    EXPECT_EQ(Here.Lines.FindArticle(2)->Ordered, 5);
    Here.Save();
    EXPECT_EQ(Stored(7), 8 * UnitsInPack) << "what nobody else has changed";

    for (TSupplierOrder* Order : {&Here, &Elsewhere}) // both add the same article
        Order->Lines.Add().Article = ReadArticles({}, {9})[0];
    Here.Save();
    EXPECT_THROW(Elsewhere.Save(), EOrderConflict);
    EXPECT_EQ(RowsOf("DELIVERY_ORDER_ITEM WHERE ARTICLE_ID = 9"), 1);
    Here.Lines.Drop([](const TOrderLine& Line) { return Line.Article.ID == 9; });
    Here.Save();

    Here.Load(Last + 1);
    Elsewhere.Load(Last + 1);
    for (TSupplierOrder* Order : {&Here, &Elsewhere}) { // both take out the same article
        Order->Lines.Drop([](const TOrderLine& Line) { return Line.Article.ID == 7; });
        Order->Save();
    }
    Elsewhere.Lines.Add().Article = ReadArticles({}, {9})[0];
    Elsewhere.Save();
    Here.Lines.Clear();
    Here.Save();
    EXPECT_EQ(Stored(2), 0);
    EXPECT_GT(Stored(9), 0) << "what somebody else has added stays";
    Elsewhere.Lines.Clear();
    Elsewhere.Save();
    EXPECT_EQ(RowsOf(QString("DELIVERY_ORDER WHERE DOCUMENT_NO = %1").arg(Last + 1)), 0);
}

TEST_F(SupplierOrders, KeepTheirPacksWhenAnArticleGetsOtherOnes)
{
    TSupplierOrder Order, Open;
    Order.Lines.Add().Article = ReadArticles({}, {7})[0];
    Order.Lines.FindArticle(7)->Ordered = 4;
    Order.Save();
    Open.Load(Order.DocumentNo);
    TArticle Article;
    ASSERT_TRUE(Article.Load(7));
    TArticleMeasures Measures = Article.Measures();
    Measures.back().Factor *= 2;
    Article.SetMeasures(Measures);
    Article.Save();
    Open.Save();
    EXPECT_EQ(Open.Lines.FindArticle(7)->Ordered, 4);
    Open.Lines.FindArticle(7)->Ordered = 5;
    Open.Save();
    EXPECT_EQ(Stored(7), 5 * Measures.back().Factor);
}

TEST_F(SupplierOrders, ConfirmedAtOnceAreTwo)
{
    TOrderLines Lines;
    Lines.Add().Article = ReadArticles({}, {7})[0];
    const int First = There("SELECT MAX(DOCUMENT_NO) FROM DELIVERY_ORDER").toInt() + 1;
    Module.MainDatabase.PatienceSeconds = 15; // the server's seconds may end a moment after they begin
    QProcess Elsewhere;
    Elsewhere.start("isql-fb", {"-q", "-user", "SYSDBA", Pharmacy.Path()});
    Elsewhere.write(QString(R"(SELECT 'in hand' FROM LOCKS WHERE ID = %1 WITH LOCK;
                               INSERT INTO DELIVERY_ORDER (ID, ORDER_TYPE_ID, DOCUMENT_NO) VALUES (9999, 1, %2);
                               SHELL sleep 0.4;
                               COMMIT;
                               QUIT;
                               )")
                        .arg(lkOrders)
                        .arg(First)
                        .toUtf8());
    for (QByteArray Said; !Said.contains("in hand"); Said += Elsewhere.readAll())
        ASSERT_TRUE(Elsewhere.waitForReadyRead());
    EXPECT_EQ(StoreSupplierOrder(Lines, 0, dkFreeSale), First + 1);
    Elsewhere.waitForFinished();
    EXPECT_EQ(Stored(7), Lines[0].Article.UnitsInPack);
}

TEST_F(SupplierOrders, WhatCountsAsDemandIsStored)
{
    TOrderAutoGenSettingsForm Form;
    Find<QListWidget>(Form, "clbInvProtocolTypes")->item(0)->setCheckState(Qt::Checked);
    Find<QCheckBox>(Form, "cbxUseAutoTransferQuantitiesInOrders")->setChecked(true);
    RunAction(Form, "acOk");
    EXPECT_TRUE(GeneralOptions->UseAutoTransferQuantitiesInOrders());
    EXPECT_EQ(RowsOf("DELIVERY_ORDER_INV_SETTINGS WHERE ID = 1 AND IS_ACTIVE = 'T'"), 1);
}

TEST_F(SupplierOrders, AnUntouchedLineKeepsItsUnits)
{
    const int ID =
        There("SELECT FIRST 1 ARTICLE_ID FROM MEASURE WHERE IS_ATOMIC = 'T' AND FACTOR = 20").toInt();
    TOrderLines Lines;
    Lines.Add().Article = ReadArticles({}, {ID})[0];
    const int No = StoreSupplierOrder(Lines, 0, dkFreeSale);
    Change("UPDATE DELIVERY_ORDER_ITEM SET QUANTITY_ORDERED = 25 WHERE ARTICLE_ID = :ID", {{"ID", ID}});
    TSupplierOrder Order;
    Order.Load(No);
    EXPECT_EQ(Order.Lines[0].Ordered, 2);
    Order.Save();
    EXPECT_EQ(Stored(ID), 25);
}

TEST_F(SupplierOrders, AStoredLineNamesWhoDeliveredAtItsPrice)
{
    TOrderLines Lines;
    for (const TOrderedArticle& Article : ReadArticles({}, {2, 7}))
        Lines.Add().Article = Article;
    const QString Supplier = Lines.FindArticle(2)->Article.Supplier;
    ASSERT_FALSE(Supplier.isEmpty());
    const int No = StoreSupplierOrder(Lines, 0, dkFreeSale);
    Change("UPDATE DELIVERY_ORDER_ITEM SET BUY_PRICE_STAT = BUY_PRICE_STAT + 1 WHERE ARTICLE_ID = 7");
    TSupplierOrder Order;
    Order.Load(No);
    EXPECT_EQ(Order.Lines.FindArticle(2)->Article.Supplier, Supplier);
    EXPECT_EQ(Order.Lines.FindArticle(7)->Article.Supplier, "") << "he asks another price now";
}

TEST_F(SupplierOrders, AnArticleThatIsThereIsAskedAbout)
{
    const auto Form = Open(edByHand);
    Form->Add({{.ArticleID = 7, .Quantity = 5}}, ERepeated::Refuse);
    for (const auto& [Answer, Expected] : {std::pair("Yes", 8), {"No", 3}, {"Cancel", 3}}) {
        Answers.Click(Answer);
        Form->Add({{.ArticleID = 7, .Quantity = 3}}, ERepeated::Ask);
        EXPECT_EQ(Form->Lines()[0].Ordered, Expected) << Answer;
    }
    EXPECT_EQ(Form->Add({{.ArticleID = 7, .Quantity = 3}}, ERepeated::Refuse).size(), 1);
    Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, BLOCK_ORDERS_AND_DELS) VALUES (8, 'T')");
    EXPECT_EQ(Form->Add({{.ArticleID = 8}, {.ArticleID = 9, .Quantity = 0}}, ERepeated::Refuse).size(), 2);
    EXPECT_EQ(Form->Lines().Count(), 1);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

TEST_F(SupplierOrders, AnArticleWhoseGoodsHaveAnotherOneIsRefusedAtOnce)
{
    const auto Form = Open(edByHand);
    Change("INSERT INTO ARTICLE_SUCCESSOR (ID, SUCCESSOR_ID) VALUES (8, 9)");
    const QStringList Told = Form->Add({{.ArticleID = 8}, {.ArticleID = 9}}, ERepeated::Refuse);
    ASSERT_EQ(Told.size(), 1);
    EXPECT_THAT(Told[0].toStdString(), testing::HasSubstr("(код 9). Поръчайте нея."));
    EXPECT_EQ(Form->Lines().Count(), 1);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

TEST_F(SupplierOrders, PackAfterPackIsScanned)
{
    const auto Barcode = [](int ID) {
        return GetQueryValue("SELECT BARCODE1 FROM ARTICLE WHERE ID = :ID", {{"ID", ID}}).toString();
    };
    const auto Form = Open(edByHand);
    Answers.Do([&](TForm& Choice) {
        Choice.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Choice));
        ScanAt(Choice, Barcode(7));
        ScanAt(Choice, Barcode(8));
        QPushButton& TakeBack = *ButtonOf(*Find<TAction>(Choice, "acUnMark"));
        TakeBack.setFocus(); // as by a click
        TakeBack.click();
        ScanAt(Choice, Barcode(9));
        QTest::keyClick(Choice.focusWidget(), Qt::Key_4);
        RunAction(Choice, "acConfirm");
    });
    RunAction(*Form, "acAdd");
    ASSERT_EQ(Form->Lines().Count(), 2);
    ASSERT_TRUE(Form->Lines().FindArticle(9));
    EXPECT_EQ(Form->Lines().FindArticle(7)->Ordered, 1);
    EXPECT_EQ(Form->Lines().FindArticle(9)->Ordered, 4);

    Answers.Do([](TForm& Choice) { Choice.CloseWith(mrCancel); }); // the choice that begins an order by hand
    Form->show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&*Form));
    QCoreApplication::processEvents();
    Form->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&*Form));
    Form->GoTo(*Form->Lines().FindArticle(7));
    Form->dgrOrder->setFocus();
    Form->dgrOrder->SetCurrentField("QUANTITY_ORDERED");
    ScanAt(*Form, Barcode(8));
    EXPECT_EQ(Form->Lines().Count(), 3);
    EXPECT_EQ(Form->Lines().FindArticle(7)->Ordered, 1);

    QTest::keyClick(Form->dgrOrder, Qt::Key_5);
    QTest::qWait(2 * ScannerPauseMs);
    Answers.Click("OK");
    ScanAt(*Form, "000012"); // the end of a code that was held up
    EXPECT_EQ(Form->Lines().Count(), 3);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

// A user who types codes and quantities one after the other doesn't look at the list.
TEST_F(SupplierOrders, ATypedCodeMeansItsArticleOnly)
{
    const auto Form = Open(edByHand);
    Answers.Do([&](TForm& Choice) {
        auto* Search = Find<QLineEdit>(Choice, "edSearch");
        auto* Quantity = Find<QSpinBox>(Choice, "edQuantity");
        const auto Enter = [&](const QString& Text) {
            Search->setFocus();
            Search->setText(Text);
            QTest::keyClick(Search, Qt::Key_Return);
        };
        Enter("3"); // many articles contain this digit
        Quantity->setValue(4);
        QTest::keyClick(Quantity, Qt::Key_Return);
        Search->setText("табл");
        QTest::keyClick(Search, Qt::Key_Down); // chooses one of the articles found
        QTest::keyClick(Search, Qt::Key_Return);
        QTest::keyClick(Quantity, Qt::Key_2);
        QTest::keyClick(Quantity, Qt::Key_Return);
        for (const char* Unclear : {"няма такава стока", "табл"}) {
            Answers.Click("OK");
            Enter(Unclear);
            EXPECT_FALSE(Quantity->hasFocus()) << Unclear;
        }
        RunAction(Choice, "acConfirm");
    });
    RunAction(*Form, "acAdd");
    ASSERT_EQ(Form->Lines().Count(), 2);
    EXPECT_EQ(Form->Lines().FindArticle(3)->Ordered, 4);
    EXPECT_EQ(Form->Lines()[1].Ordered, 2);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

TEST_F(SupplierOrders, AQuantityIsTypedAndABarcodeIsNone)
{
    const auto Form = Open(edByHand);
    Form->Add({{.ArticleID = 7}}, ERepeated::Refuse);
    TDataSet& Rows = GridRows(*Form, "dgrOrder");
    EnterCell(Rows, 0, "QUANTITY_ORDERED", 12);
    EXPECT_EQ(Form->Lines()[0].Ordered, 12);
    for (const QVariant& Wrong : QVariantList{0, -3, 38099901})
        EXPECT_THROW(EnterCell(Rows, 0, "QUANTITY_ORDERED", Wrong), EError);
    Rows.Post();
    EXPECT_EQ(Form->Lines()[0].Ordered, 1);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

TEST_F(SupplierOrders, ALineGoesWhileItsQuantityIsTyped)
{
    const auto Form = Open(edByHand);
    Form->Add({{.ArticleID = 7}}, ERepeated::Refuse);
    TDataSet& Rows = GridRows(*Form, "dgrOrder");
    Rows.Edit();
    Rows["QUANTITY_ORDERED"] = 5;
    RunAction(*Form, "acDelete");
    EXPECT_EQ(Form->Lines().Count(), 0);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

TEST_F(SupplierOrders, AnUnfinishedOneIsOfferedAgainUntilItIsStored)
{
    {
        const auto Form = Open(edReserves);
        ASSERT_GT(Form->Lines().Count(), 10);
        Answers.Click("Yes");
        RunAction(*Form, "acClose");
    }
    TSupplierOrder Kept;
    ReadOrderFrom(OrderRecoverFile(), Kept);
    {
        Answers.Click("Yes");
        TOrderForm Form;
        ASSERT_TRUE(Form.OpenOrder());
        EXPECT_EQ(Form.Lines().Count(), Kept.Lines.Count());
        EXPECT_EQ(Form.Lines()[3].Article.Name, Kept.Lines[3].Article.Name);
        WriteOrderTo(OrderRecoverFile() + ".copy", Kept);
        Confirm(Form);
    }
    // As if the workstation had died after storing the order and before deleting the file.
    QFile::copy(OrderRecoverFile() + ".copy", OrderRecoverFile());
    Answers.CloseWith(mrCancel);
    TOrderForm Form;
    EXPECT_FALSE(Form.OpenOrder());
    EXPECT_FALSE(QFile::exists(OrderRecoverFile()));
}

TEST_F(SupplierOrders, KeepTheirPacksWhenThoseOfAnArticleChange)
{
    const auto Form = Open(edByHand);
    Form->Add({{.ArticleID = 1, .Quantity = 5}}, ERepeated::Refuse); // a pack has twenty tablets
    Answers.Do([](TForm& Card) {
        TArticle Article;
        Article.Load(1);
        TArticleMeasures Measures = Article.Measures();
        Measures.back().Factor *= 2;
        Article.SetMeasures(Measures);
        Article.Save();
        Card.CloseWith(mrOk);
    });
    RunAction(*Form, "acDrugReference");
    EXPECT_EQ(Form->Lines()[0].Ordered, 5);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");

    TOrderedArticle ByPacks, ByBlisters; // a pack has two blisters
    ByBlisters.MeasuresInPack = 2;
    EXPECT_EQ(std::pair(ByBlisters.AsManyPacks(4, ByPacks), ByPacks.AsManyPacks(3, ByBlisters)),
              std::pair(8, 2));
}

TEST_F(SupplierOrders, ChangesOfAStoredOneOutliveACrash)
{
    TOrderLines Lines;
    for (TOrderedArticle& Article : ReadArticles({}, {2, 7}))
        Lines.Add().Article = std::move(Article);
    const int No = StoreSupplierOrder(Lines, 0, dkFreeSale);
    TSupplierOrder Here, Elsewhere, Resumed;
    Here.Load(No);
    EXPECT_FALSE(Here.IsChanged());
    Here.Lines.FindArticle(2)->Ordered = 6;
    EXPECT_TRUE(Here.IsChanged());
    WriteOrderTo(OrderRecoverFile(), Here);
    Elsewhere.Load(No);
    Elsewhere.Lines.FindArticle(7)->Ordered = 9;
    Elsewhere.Save();
    ReadOrderFrom(OrderRecoverFile(), Resumed);
    EXPECT_EQ(Resumed.Renew(), QStringList());
    Resumed.Save();
    Here.Load(No);
    EXPECT_EQ(Here.Lines.FindArticle(2)->Ordered, 6);
    EXPECT_EQ(Here.Lines.FindArticle(7)->Ordered, 9);
}

TEST_F(SupplierOrders, AStoredOneThatIsEmptiedLeavesNothingToResume)
{
    TOrderLines Lines;
    Lines.Add().Article = ReadArticles({}, {7})[0];
    TSupplierOrder Order;
    Order.Load(StoreSupplierOrder(Lines, 0, dkFreeSale));
    Order.Lines[0].Ordered = 6;
    WriteOrderTo(OrderRecoverFile(), Order); // as the window does from time to time
    Answers.Click("Yes");
    TOrderForm Form;
    ASSERT_TRUE(Form.OpenOrder());
    RunAction(Form, "acDelete");
    Answers.Click("Yes");
    RunAction(Form, "acClose");
    EXPECT_EQ(Stored(7), 0);
    EXPECT_FALSE(QFile::exists(OrderRecoverFile()));
}

TEST_F(SupplierOrders, AnUnfinishedOneOutlivesAFailureOfTheDatabase)
{
    {
        const auto Form = Open(edByHand);
        Form->Add({{.ArticleID = 7}}, ERepeated::Refuse);
    }
    Change("ALTER TABLE DELIVERY_ORDER ALTER PARAMS TO OTHER_PARAMS");
    EXPECT_THROW(TOrderForm().OpenOrder(), EDatabaseError);
    EXPECT_TRUE(QFile::exists(OrderRecoverFile()));
}

TEST_F(SupplierOrders, ADamagedFileIsToldAndANewOrderBegins)
{
    QFile File(OrderRecoverFile());
    ASSERT_TRUE(File.open(QFile::WriteOnly));
    File.write("\x10\x27\x00\x00 not packed");
    File.close();
    Answers.Click("Yes");
    Answers.Click("OK");
    const auto Form = Open(edByHand);
    EXPECT_EQ(Form->Lines().Count(), 0);
}

TEST_F(SupplierOrders, LinesWaitInTheListForAnotherOrder)
{
    const auto Form = Open(edByHand);
    WriteTransferList({{.ArticleID = 7, .Quantity = 2}});
    Form->Add({{.ArticleID = 7, .Quantity = 3}, {.ArticleID = 9, .Quantity = 1}}, ERepeated::Refuse);
    Form->GoTo(*Form->Lines().FindArticle(7));
    Answers.Click("Yes");
    RunAction(*Form, "acTransferToOrder");
    EXPECT_EQ(ParkedQuantity(7), 5);
    EXPECT_EQ(Form->Lines().Count(), 1);
    Park(9, 4);
    Answers.Click("Yes"); // empties the list, except for refused articles
    Answers.Click("OK");
    RunAction(*Form, "acLoadFromTransferOrderArticlesList");
    EXPECT_EQ(Form->Lines().FindArticle(7)->Ordered, 5);
    EXPECT_EQ(ParkedQuantity(7), 0);
    EXPECT_EQ(ParkedQuantity(9), 4) << "the order has it already";
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

TEST_F(SupplierOrders, FilesBringTheSameLinesToAnotherOrder)
{
    const auto Form = Open(edByHand);
    std::vector<TWanted> Ten;
    for (int ID = 1; ID <= 10; ++ID)
        Ten.push_back({.ArticleID = ID, .Quantity = ID});
    Form->Add(Ten, ERepeated::Refuse);
    const QString FileName = Folder.filePath("ten.fdo");
    Answers.Choose({FileName});
    Answers.Click("OK");
    RunAction(*Form, "acSaveToFile");
    Form->Lines().Clear();
    Form->LinesChanged();
    Answers.Choose({FileName});
    RunAction(*Form, "acLoadFromFile");
    ASSERT_EQ(Form->Lines().Count(), 10);
    EXPECT_EQ(Form->Lines().FindArticle(10)->Ordered, 10);

    QFile Cut(FileName);
    ASSERT_TRUE(Cut.resize(Cut.size() / 2));
    Answers.Choose({FileName});
    RunAction(*Form, "acLoadFromFile");
    EXPECT_EQ(Remembered.Told.size(), 1);
    EXPECT_EQ(Form->Lines().Count(), 10);

    Answers.Choose({FileName});
    Answers.Click("OK");
    RunAction(*Form, "acSaveToFile");
    Change(R"(ALTER PROCEDURE SP_LISTED (ITEMS VARCHAR(32000)) RETURNS (ITEM VARCHAR(100)) AS
              BEGIN
                  ITEM = 1 / 0;
                  SUSPEND;
              END)"); // makes the database fail
    Answers.Choose({FileName});
    Answers.Click("Yes");
    RunAction(*Form, "acLoadFromFile");
    EXPECT_EQ(Remembered.Told.size(), 2);
    EXPECT_EQ(Form->Lines().Count(), 10);
    Answers.Click("Yes");
    RunAction(*Form, "acCancel");
}

} // namespace
