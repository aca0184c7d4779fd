#include "Tests/Src/sale/counter/Counter.h"

#include "Src/counter/people/CustomerPanel.h"

// All scanned goods are on the bill, and the receipt has the sum that the customer was told.
class AtTheTill : public TCounterTest {
protected:
    static inline const QString Card = "7700000099";

    AtTheTill()
    {
        Change("UPDATE CUSTOMER SET BARCODE = :CARD, DISCOUNT = 0 WHERE ID = 5", {{"CARD", Card}});
    }

    static QList<int> Articles(const TSaleEditDlgForm& Editor)
    {
        QList<int> IDs;
        for (const TSaleItem& Line : Editor.Sale().Items)
            IDs << Line.Article.ID();
        return IDs;
    }
};

TEST_F(AtTheTill, BehindACardTheNextArticleIsOnTheBillAndNeverInAnAddress)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Press(Qt::Key_F2);
        Scan(Card);
        EXPECT_EQ(Editor.Sale().Customer.ID(), 5);
        EXPECT_EQ(Focused(Editor), "edArticle");
        Scan(SyrupCode);
        EXPECT_EQ(Articles(Editor), QList({Syrup, Aspirin}));

        const QString Address = Editor.Sale().Customer.Address();
        for (const char* Field : {"edCustomerAddress", "edSaleRemark", "edCustomerName"}) {
            Press(Qt::Key_F2);
            GoTo(Field);
            Scan(AspirinCode);
            EXPECT_EQ(Focused(Editor), "edArticle") << Field;
        }
        Find<QWidget>(Editor, "edTotalDiscount")->setFocus();
        Scan(AspirinCode);
        EXPECT_EQ(Focused(Editor), "edArticle");
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Aspirin)->Quantity(), 100);
        EXPECT_EQ(Editor.Sale().Customer.Address(), Address);
        EXPECT_EQ(Editor.Sale().Remark(), "");
    });
}

TEST_F(AtTheTill, TheCustomersDataOpenFromAnyFieldOfHisPage)
{
    Sell([&](TSaleEditDlgForm&) {
        Scan(Card);
        Press(Qt::Key_F2);
        GoTo("edCustomerAddress");
        Type("Русе");
        QString Address;
        Answers.Do([&](TForm& Data) {
            Address = Find<QLineEdit>(Data, "edAddress")->text();
            Data.CloseWith(mrCancel);
        });
        Press(Qt::Key_F6, Qt::ControlModifier | Qt::ShiftModifier);
        EXPECT_EQ(Address, "Русе");
    });
}

TEST_F(AtTheTill, ACardIsKnownWhereArticlesAreScanned)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        for (const QString& Code : {Card, SyrupCode})
            Scan(Code);
        EXPECT_EQ(Editor.Sale().Customer.ID(), 5);
        EXPECT_EQ(Articles(Editor), QList({Syrup, Aspirin}));
    });
}

TEST_F(AtTheTill, APriceThatChangesWhileSavingIsToldBeforeTheReceipt)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        LeaveInLots(0, "ID = :ID", {{"ID", FirstLot}}); // sold at another till
        Answers.Click("OK");
        Answers.Click("OK");
        Press(Qt::Key_F3);
        Return(Editor);
        EXPECT_THAT(Answers.Seen().last(), Says("вместо 4,00"));
        EXPECT_TRUE(Desk.Receipts().empty());
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(5)));
        Press(Qt::Key_F3);
    }));
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(5));
}

TEST_F(AtTheTill, WhatAnotherTillHasChangedIsShownBeforeTheSaleIsClosed)
{
    ASSERT_TRUE(Sell([](TSaleEditDlgForm&) {
        Scan(AspirinCode);
        Press(Qt::Key_F3);
    }));
    const int SaleID = LastSale();
    EXPECT_TRUE(Sell(
        [&](TSaleEditDlgForm& Editor) {
            TSale Elsewhere;
            Elsewhere.Load(SaleID);
            Elsewhere.SetRemark("там");
            Elsewhere.Save();
            EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("от друго работно място"));
            EXPECT_EQ(Editor.Sale().Remark(), "там");
            Press(Qt::Key_F3);
        },
        SaleID));
}

TEST_F(AtTheTill, ExpiredGoodsAreTakenLastAndOnlyAfterAYes)
{
    Change("UPDATE PARCEL SET EXPIRY_DATE = CURRENT_DATE - 1 WHERE PARCEL_NO = 'A1'");
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(5));
        Press(Qt::Key_F3);
    }));
    LeaveInLots(0, "ID = :ID", {{"ID", SecondLot}});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrNo), Says("АСПИРИН ЗА ПРОБА - "));
        EXPECT_EQ(Desk.Receipts().size(), 1);
        Answers.Do([](TForm& Question) {
            Press(Qt::Key_Return); // "Не" has the focus, so Enter presses it
            EXPECT_FALSE(Question.isVisible());
        });
        Press(Qt::Key_F3);
        Return(Editor);
        Answers.Click("Yes");
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Left(FirstLot), 40);
}

TEST_F(AtTheTill, AnUnknownBarcodeIsShownAndGoesToNoArticleByEnterAlone)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Answers.Do([](TForm& Question) {
            EXPECT_EQ(Question.focusWidget()->objectName(), "No");
            Question.CloseWith(mrYes);
        });
        Answers.Do([](TForm& List) {
            Press(Qt::Key_Return);
            EXPECT_TRUE(List.isVisible());
            Press(Qt::Key_Escape);
        });
        Scan("3800000009999");
        EXPECT_TRUE(Answers.Seen().filter("3800000009999").size() > 0);
        EXPECT_EQ(Editor.Sale().Items.Count(), 0);
    });
}

TEST_F(AtTheTill, WhatStandsInTheRowIsSoldThoughTheWindowIsClosedByItsCorner)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Type("3");
        Answers.Click("Yes");
        Editor.close();
    }));
    EXPECT_EQ(Left(SyrupLot), 2);
}
