#include "Platform/files/Files.h"
#include "Src/core/Failures.h"
#include "Src/core/workstation/AppAdvancedOptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/sale/Sale.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Tests/Src/sale/counter/Counter.h"

class IssuedGoods : public TCounterTest {};

TEST_F(IssuedGoods, AProtocolBecomesASaleWithoutMovingTheStockAgain)
{
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.PrepareNew({});
    Protocol.AddArticleAllLots(Syrup);
    Protocol.Save();
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    Answers.Do([](TForm&) {
        QCoreApplication::processEvents();
        Press(Qt::Key_F3);
    });
    TransformProtocolToSale(Protocol, TransferIssueDocumentToSale);
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(37.5));
    EXPECT_EQ(Left(SyrupLot), 0);
    EXPECT_EQ(There("SELECT SALE_ID FROM INV_COR_TRANSFORM"), GetMaxValue("ID", "SALE"));
}

TEST_F(IssuedGoods, WhatIsRetypedComesFromTheProtocolsOwnGoodsAndNoneOfARecalledBatchFromTheShelf)
{
    for (const auto& [Typed, ThoseLeft, OthersLeft] : {std::tuple("2", 2, 5), std::tuple("5", 2, 3)}) {
        SCOPED_TRACE(Typed);
        const int Article = AddArticle(QString("ДАДЕНА СТОКА ") + Typed, "", 1);
        const int Lot = AddLot(Article, "R1", 5, Currency(7.5)),
                  Other = AddLot(Article, "R2", 5, Currency(7.5));
        TIzpisvane Protocol(ikProtocol, false);
        Protocol.PrepareNew({});
        Protocol.AddArticleAllLots(Article);
        for (TIzpisvaneArticleItem& Each : Protocol.Articles[0].Items)
            Each.GivenQuantity = Each.DeliveryItemID == Lot ? 3 : 0;
        Protocol.Save();
        // Blocked or not, the customer has the goods already.
        Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE PARCEL_NO = 'R1'");
        ASSERT_TRUE(CheckN18DeviceBeforeSale());
        Answers.Do([&](TForm&) {
            DM->Reconnect(); // as after a short failure of the server
            QCoreApplication::processEvents();
            Press(Qt::Key_F6);
            Press(Qt::Key_Tab);
            Type(Typed);
            Press(Qt::Key_Return);
            Press(Qt::Key_F3);
        });
        if (QString(Typed) == "2")
            Answers.Click("No", "ДАДЕНА СТОКА 2"); // the third pack is still with the customer
        TransformProtocolToSale(Protocol, TransferIssueDocumentToSale);
        EXPECT_EQ(std::pair(Left(Lot), Left(Other)), std::pair(ThoseLeft, OthersLeft));
    }
}

TEST_F(IssuedGoods, TheSaleOfAProtocolLeavesNoFileToBeResumedFrom)
{
    N18Mode = false; // since under the Ordinance no sale is kept for later
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.PrepareNew({});
    Protocol.AddArticleAllLots(Syrup);
    Protocol.Save();
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    AppOptions->SetSaleAutoSaveIntervalInSeconds(1);
    Answers.Do([&](TForm& Editor) {
        QTest::qWait(1200);
        KeepOpenWork(); // as it happens when the connection is lost
        EXPECT_FALSE(QFile::exists(RecoveryFile(RetailRecoveryFileName)));
        Editor.QDialog::done(mrCancel);
    });
    TransformProtocolToSale(Protocol, TransferIssueDocumentToSale);
    EXPECT_EQ(std::pair(Left(SyrupLot), Protocol.IsReadOnly()), std::pair(0, false));
}

TEST_F(IssuedGoods, WhoMayNotSellMakesNoSaleOfAProtocol)
{
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.PrepareNew({});
    Protocol.AddArticleAllLots(Syrup);
    Protocol.Save();
    Change("DELETE FROM LICENCE WHERE OBJECT_ID = 2200");
    EXPECT_REFUSAL(TransformProtocolToSale(Protocol, TransferIssueDocumentToSale),
                   "Нямате право да правите такива продажби");
    EXPECT_EQ(std::pair(Left(SyrupLot), Protocol.IsReadOnly()), std::pair(0, false));
}

TEST_F(IssuedGoods, WhatFreeSaleLacksIsFetchedFromTheFundsStore)
{
    Advanced().SetEnableNZOKToFreeSaleTransfer(true);
    Advanced().SetEnableAutoNZOKToFreeSaleTransfer(true);
    Change(
        "UPDATE DELIVERY_ITEM SET DELIVERY_ID = (SELECT MAX(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 2) WHERE ID = :ID",
        {{"ID", SyrupLot}});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        for (int Offer = 0; Offer < 2; ++Offer) {
            Answers.Click("Yes");
            Answers.Click("acConfirm");
        }
        Scan(SyrupCode);
        Return(Editor);
        EXPECT_EQ(Left(SyrupLot), 4);
        Press(Qt::Key_F6);
        Press(Qt::Key_Tab);
        Type("4");
        Press(Qt::Key_Return);
        Return(Editor);
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Left(SyrupLot), 1);
}

TEST_F(IssuedGoods, WhatIsSaidToLieInTheFundsStoreIsWhatItsKeyOffers)
{
    Advanced().SetEnableNZOKToFreeSaleTransfer(true);
    Change(
        "UPDATE DELIVERY_ITEM SET DELIVERY_ID = (SELECT MAX(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 2) WHERE ID = :ID",
        {{"ID", SyrupLot}});
    Sell([&](TSaleEditDlgForm& Editor) {
        EXPECT_THAT(Told([] { Scan(SyrupCode); }), Says("Ctrl+Shift+M ги прехвърля"));
        Answers.Do([&](TForm& Transfer) {
            EXPECT_EQ(GridRows(Transfer, "dgrSrcArticle")["ARTICLE_ID"].AsInteger(), Syrup);
            Transfer.CloseWith(mrCancel);
        });
        RunAction(Editor, "acTransfer");
    });
}

TEST_F(IssuedGoods, WhatStandsInTheEntryRowStaysWhenTheFundsStoreIsFetchedOrAnotherArticleChosen)
{
    Advanced().SetEnableNZOKToFreeSaleTransfer(true);
    const int FundLot = AddLot(Syrup, "S2", 10, Currency(7.5));
    Change(
        "UPDATE DELIVERY_ITEM SET DELIVERY_ID = (SELECT MAX(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 2) WHERE ID = :ID",
        {{"ID", FundLot}});
    Sell([&](TSaleEditDlgForm& Editor) {
        Type(QString::number(Syrup));
        Press(Qt::Key_Tab);
        EXPECT_THAT(Told([] { Scan("8"); }), Says("остават 5"));
        Answers.Do([&](TForm& Transfer) {
            Press(Qt::Key_Return);
            Type("4");
            Find<TAction>(Transfer, "acConfirm")->Execute();
        });
        RunAction(Editor, "acTransfer");
        Return(Editor);
        EXPECT_EQ(Focused(Editor), "edQuantity");
        EXPECT_EQ(Find<QLineEdit>(Editor, "edQuantity")->text(), "5");
        Scan("8");
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(8 * 7.5));

        Type(QString::number(Aspirin));
        Press(Qt::Key_Tab);
        Type("2");
        // as the lists of expiring goods and of targets do, and a veteran's sale after a transfer
        for (const int Chosen : {Aspirin, Syrup})
            Editor.findChild<TEntryRow*>()->Enter(Chosen);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(9 * 7.5 + 2 * 4));
    });
}
