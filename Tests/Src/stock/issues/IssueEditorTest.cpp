#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/stock/issue-windows/IzpisvaneArticleEditDialogForm.h"
#include "Src/stock/issue-windows/IzpisvaneParamsDialogForm.h"
#include "Src/stock/issue-windows/IzpisvanePaymentDlgForm.h"
#include "Src/stock/Stock.h"
#include "Tests/Src/stock/issues/Issuing.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

#include <QTemporaryDir>

class IssueEditor : public TIssuingTest {
protected:
    const QScopedValueRollback<bool> OutsideN18{N18Mode, false};
};

TEST_F(IssueEditor, OfTwoThatIssueTheLastUnitsOneIsSavedAndTheOtherKeepsItsEntries)
{
    LeaveInLots(4, "ID = :ID", {{"ID", Lot1}});
    const int Other = Receive(Syrup, 3);
    Give(Protocol, Other, 1);
    Give(Protocol, Lot1, 4);
    TIzpisvane Rival = Protocol;
    Rival.Articles.erase(Rival.Articles.begin());
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Rival.Save();

    Answers.Click("OK");
    RunAction(Editor, "acClose");
    EXPECT_TRUE(Answers.Seen().last().contains("Няма достатъчно количество за изписване на партида П1"));
    EXPECT_EQ(std::tuple(Editor.ModalResult(), int(Editor.Rows.Rows().size()), Documents(), Left(Other)),
              std::tuple(0, 2, 1, 3));

    Answers.Click("No"); // doesn't give up the changes
    RunAction(Editor, "acCancel");
    Editor.Rows.Locate("ARTICLE_ID", Tablets.ID());
    Answers.Click("Yes");
    RunAction(Editor, "acDelete");
    RunAction(Editor, "acClose");
    EXPECT_EQ(std::tuple(Editor.ModalResult(), Protocol.DocumentNo, Left(Other)),
              std::tuple(1, Rival.DocumentNo + 1, 2));
}

TEST_F(IssueEditor, ALotGivesWhatIsLeftAndWhatTheDocumentHolds)
{
    Give(Protocol, Lot1, 4);
    Protocol.Save();
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Answers.Do([](TForm& Window) {
        TDataSet& Lots = GridRows(Window, "dgrParcels");
        Lots.Edit();
        for (const char* Refused : {"2/1", "-1", "много"})
            EXPECT_THROW(Lots["GIVEN_QUANTITY_VISUAL"] = Refused, EError) << Refused;
        Lots["GIVEN_QUANTITY"] = 20;
        Lots["GIVEN_QUANTITY_VISUAL"] = "1/5";
        EXPECT_EQ(Lots["QUANTITY_LEFT"].AsInteger(), 5);
        RunAction(Window, "acOk");
    });
    RunAction(Editor, "acEdit");
    EXPECT_EQ(Editor.Rows["SALE_PRICE"].AsCurrency(), Currency(22.5));
    EXPECT_EQ(Left(Lot1), 16);
}

TEST_F(IssueEditor, EnterLeadsFromLotToLot)
{
    Receive(Tablets, 50, dkFreeSale, "П2");
    Give(Protocol, Lot1, 4);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Answers.Do([](TForm& Window) {
        Window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Window));
        for (const char* Packs : {"1", "2"}) {
            TAtTheKeyboard::Type(Packs);
            TAtTheKeyboard::Press(Qt::Key_Return);
            QCoreApplication::processEvents(); // the cell closes a moment after its key
        }
        RunAction(Window, "acOk");
    });
    RunAction(Editor, "acEdit");
    const TIzpisvaneArticle& Given = Protocol.ArticleFor(Tablets.ID());
    EXPECT_EQ(std::tuple(Given.Items[0].GivenQuantity, Given.Items[1].GivenQuantity), std::tuple(10, 20));
}

TEST_F(IssueEditor, AScanInTheGridLeadsToTheLotsOfItsArticle)
{
    Give(Protocol, Receive(Syrup, 3), 1);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Editor.show();
    const auto Scan = [&](const QString& Code) {
        TAtTheKeyboard::Return(Editor);
        auto* Grid = Find<TGrid>(Editor, "dgrArticles");
        TypeText(Grid, Code);
        QTest::keyClick(Grid, Qt::Key_Return);
    };
    Answers.Do([](TForm& Lots) {
        EnterCell(GridRows(Lots, "dgrParcels"), 0, "GIVEN_QUANTITY", 4);
        RunAction(Lots, "acOk");
    });
    Scan(Tablets.BARCODE1());
    EXPECT_EQ(Protocol.ArticleFor(Tablets.ID()).GivenQuantity(), 4);
    Answers.Click("OK");
    Scan("4006381333931");
    EXPECT_TRUE(Answers.Seen().last().contains("4006381333931"));
}

TEST_F(IssueEditor, AWriteOffComesBackAfterAPowerCutAndOnlyUntilItIsSaved)
{
    struct TPowerCut {};
    const QTemporaryDir Folder;
    AppOptions->SetBackupDir(Folder.path());
    for (const char* Button : {"acConfirm", "acOk"})
        Answers.Click(Button);
    Answers.Do([&](TForm& Editor) {
        Answers.Do([](TForm& Lots) {
            EnterCell(GridRows(Lots, "dgrParcels"), 0, "GIVEN_QUANTITY", 4);
            RunAction(Lots, "acOk");
        });
        ScanAt(Editor, Tablets.BARCODE1());
        throw TPowerCut();
    });
    EXPECT_THROW(DiscardArticles(), TPowerCut);
    EXPECT_EQ(Left(Lot1), 20);

    Answers.Click("Yes");
    Answers.Do([&](TForm& Editor) {
        RunAction(Editor, "acClose");
        throw TPowerCut();
    });
    EXPECT_THROW(DiscardArticles(), TPowerCut);
    EXPECT_EQ(Left(Lot1), 16);

    Answers.Click("OK");
    Answers.Click("acCancel");
    DiscardArticles();
    EXPECT_TRUE(Answers.Seen().join('\n').contains("било записано"));
    EXPECT_EQ(RowsOf("SAVED_FILE"), 0);
}

TEST_F(IssueEditor, PointsAreWholeAndOnTheCard)
{
    Change("INSERT INTO LOYALTY_BONUS_ARTICLE VALUES (:ID, 2, 50)", {{"ID", Tablets.ID()}});
    Protocol.Loyalty = TLoyaltyIssue{.PointsAccumulated = 40};
    Give(Protocol, Lot1, 2);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Answers.Do([](TForm& Window) {
        for (const int Tablets : {1, 20, 10}) {
            GridRows(Window, "dgrParcels").Edit();
            GridRows(Window, "dgrParcels")["GIVEN_QUANTITY"] = Tablets;
            RunAction(Window, "acOk");
        }
    });
    Answers.Click("OK");
    Answers.Click("OK");
    RunAction(Editor, "acEdit");
    EXPECT_THAT(Answers.Seen().join('|').toStdString(),
                testing::ContainsRegex("не е кратно.*максимум 40 точки"));
    EXPECT_TRUE(Find<QLabel>(Editor, "panLoyaltyInfo")->text().endsWith("Оставащи точки : 15"));
}

TEST_F(IssueEditor, WhatWasGivenForPointsIsNotSoldAsWell)
{
    const QScopedValueRollback Sell(IssueHooks.TransferToSale, {[](int) { return -1; }});
    Give(Protocol, Lot1, 2);
    Protocol.Save();
    const auto MaySell = [&] {
        TIzpisvaneArticleEditDialogForm Editor(Protocol);
        return Find<TAction>(Editor, "acTransferToSale")->isVisible();
    };
    EXPECT_TRUE(MaySell());
    Protocol.Loyalty.emplace();
    EXPECT_FALSE(MaySell());
}

TEST_F(IssueEditor, AnInvoiceTakesItsNumberWithTheSaveAndFixesTheLines)
{
    Change("UPDATE COMPANY_DATA SET ISSUE_INVOICES_FROM_PROGRAM = 'T', NEXT_INVOICE_NO = 2000000000");
    Protocol.CustomerID = GetQueryValue("SELECT MIN(ID) FROM INVOICE WHERE BULSTAT <> ''");
    Give(Protocol, Lot1, 20);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Find<QCheckBox>(Editor, "cbPrintInvoice")->setChecked(true);
    Sell(Lot1, 1);
    Answers.Click("OK");
    RunAction(Editor, "acClose");
    Give(Protocol, Lot1, 19);
    RunAction(Editor, "acClose");
    EXPECT_EQ(Protocol.InnerInvoiceNo.toLongLong(), 2000000000);
    RunAction(Editor, "acDelete"); // deletes nothing without an answer
    Protocol.DeleteInvoice();
    EXPECT_EQ(RowsOf("ISSUED_INVOICE WHERE INVOICE_NO = 2000000000"), 0);
}

TEST_F(IssueEditor, F3AsksForTheCustomersInvoiceDataAndNoInvoiceGoesWithoutThem)
{
    Change("UPDATE COMPANY_DATA SET ISSUE_INVOICES_FROM_PROGRAM = 'T', NEXT_INVOICE_NO = 2000000000");
    Change("INSERT INTO CUSTOMER (ID, NAME, DISCOUNT) VALUES (9000, 'Хоспис Надежда', 0)");
    Protocol.CustomerID = 9000;
    Give(Protocol, Lot1, 10);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    Editor.show();
    Answers.Click("acCancel");
    RunAction(Editor, "acToggleInvoice");

    Answers.Click("OK");
    Answers.Click("acCancel");
    RunAction(Editor, "acClose");
    EXPECT_TRUE(Protocol.IsNew());

    Answers.Click("OK");
    Answers.Do([](TForm& Customer) {
        EnterText(Find<QWidget>(Customer, "edBulstat"), "999900155");
        RunAction(Customer, "acConfirm");
    });
    RunAction(Editor, "acClose");
    EXPECT_EQ(Protocol.InnerInvoiceNo.toLongLong(), 2000000000);
    EXPECT_EQ(RowsOf("INVOICE WHERE ID = 9000 AND BULSTAT = '999900155'"), 1);
}

TEST_F(IssueEditor, AProtocolNeedsACustomerAndAFundsWriteOffItsReason)
{
    Change("UPDATE OR INSERT INTO CUSTOMER (ID, NAME) VALUES (0, 'Непотвърдени рецепти')");
    TIzpisvane Nameless(ikProtocol, false), WriteOff(ikWriteOff, true);
    TIzpisvaneParamsDialogForm Header(Nameless), FundHeader(WriteOff);
    EXPECT_TRUE(Find<TDVText>(Header, "edCustomerName")->text().isEmpty());
    Answers.Click("OK");
    RunAction(Header, "acOk");
    EXPECT_EQ(Header.ModalResult(), mrNone);
    Find<TDVText>(Header, "edCustomerName")->SetValue("2");
    Find<QDateTimeEdit>(Header, "dtpDate")->setDate(N18Date().addDays(-3));
    RunAction(Header, "acOk");
    EXPECT_EQ(std::pair(Nameless.CustomerID.toInt(), Nameless.InvPaymentDate),
              std::pair(2, N18Date().addDays(-3)));
    RunAction(FundHeader, "acOk");
    EXPECT_EQ(WriteOff.ReasonID, irDestroyed);
    TIzpisvane FundProtocol(ikProtocol, true);
    TIzpisvaneParamsDialogForm ProtocolHeader(FundProtocol);
    EXPECT_LT(Find<TDVCombo>(ProtocolHeader, "cbxReason")->findData(irDestroyed), 0) << "that is a write-off";
}

TEST_F(IssueEditor, ACustomersCardIsNoStrayScanWhereHeIsAskedFor)
{
    const QString Card = "2900000000018"; // a valid EAN code, like those of goods
    Change("UPDATE CUSTOMER SET BARCODE = :CARD WHERE ID = 2", {{"CARD", Card}});
    TIzpisvane Nameless(ikProtocol, false);
    TIzpisvaneParamsDialogForm Header(Nameless);
    const TMisplacedScans Scans;
    Header.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Header));
    Find<QWidget>(Header, "edCustomerName")->setFocus();
    ScanAt(Header, Card);
    RunAction(Header, "acOk");
    EXPECT_EQ(Nameless.CustomerID.toInt(), 2);
}

TEST_F(IssueEditor, AProtocolWithPaymentsCannotBecomePaidAtOnce)
{
    Protocol.InvPaymentDate = N18Date().addDays(10);
    Give(Protocol, Lot1, 1);
    Protocol.Save();
    Change("INSERT INTO INV_COR_PAYMENT VALUES (-1, :ID, CURRENT_DATE, 1)", {{"ID", Protocol.ID}});
    TIzpisvanePaymentDlgForm Payment(Protocol);
    auto* Days = Find<QSpinBox>(Payment, "edPayAfter");
    Days->setValue(0);
    Answers.Click("OK");
    RunAction(Payment, "acOk");
    EXPECT_EQ(Days->value(), 10);
    Days->setValue(3);
    RunAction(Payment, "acOk");
    EXPECT_EQ(Protocol.InvPaymentDate, N18Date().addDays(3));
}
