#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Keys.h"

#include <QLineEdit>
#include <QTest>
#include <QToolButton>

class SaleLots : public TOwnGoodsTest {
protected:
    SaleLots() { Line.SetArticle(Article); }

    QList<int> Distributed(int Quantity, bool Covered = true, int LotID = -1)
    {
        Line.SetQuantity(Quantity);
        EXPECT_EQ(Line.DistributeQuantity(LotID), Covered);
        EXPECT_EQ(Line.Quantity(), Line.DistributedQuantity());
        return Quantities(Line);
    }

    const int Article = NewArticle();
    const int A = NewLot(Article, 5, 10), B = NewLot(Article, 10, 8);
    const std::unique_ptr<TSale> Sale = NewSale();
    TSaleItem& Line = Sale->EditItem();
};

TEST_F(SaleLots, TheFirstLotsGiveAndTakeTheDifference)
{
    EXPECT_EQ(Distributed(8), (QList{5, 3}));
    EXPECT_EQ(Line.GetTotalPrice(), 74);
    EXPECT_EQ(Distributed(6), (QList{3, 3}));
    EXPECT_EQ(Distributed(20, false), (QList{5, 10}));
    EXPECT_EQ(Distributed(12, false, B), (QList{10}));
    EXPECT_TRUE(Line.NotDistributed);
}

TEST_F(SaleLots, TheSettingsChooseLotsAndPrice)
{
    Options->SetDirectSaleType(dstAutomaticLots);
    Options->SetUseParcelsWhichExpirationDateIsEarliestInDirectSale(true);
    General.SetUseStrictDefauktDirectSalePrice(true);
    Line.Article.SetDEFAULT_DIRECT_SALE_PRICE(9);
    EXPECT_EQ(Distributed(12), (QList{10, 2}));
    EXPECT_EQ(Line.GetTotalPrice(), 108);

    TArticlePromotion& Promotion = Line.Article.Promotions.Add();
    Promotion.SetSTART_DATE(N18Now().addDays(-1));
    Promotion.SetPROMOTION_SALE_PRICE(Leva("0.50"));
    for (const bool Limited : {false, true}) {
        General.SetLimitSalePriceToSupplierPriceInDirectSale(Limited);
        Line.DeliverySales.Clear();
        Distributed(1);
        EXPECT_EQ(Line.DeliverySales[0].UnitSalePrice(), Leva(Limited ? "1" : "0.50"));
    }
    Promotion.SetPROMOTION_SALE_PRICE(12);
    Line.DeliverySales.Clear();
    Distributed(1);
    EXPECT_EQ(Line.DeliverySales[0].UnitSalePrice(), 9) << "no promotion makes goods dearer";
}

TEST_F(SaleLots, WhatMayNotBeSoldIsNotOffered)
{
    Change(
        "UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
        {{"ID", NewLot(Article, 1, 1)}});
    for (const QString Set : {"IS_NOT_FOR_SALE = 'T'", "SHELF_ID = NULL",
                              "DELIVERY_ID = (SELECT MIN(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 2)"})
        Change("UPDATE DELIVERY_ITEM SET " + Set + " WHERE ID = :ID", {{"ID", NewLot(Article, 1, 1)}});
    EXPECT_EQ(Distributed(99, false), (QList{5, 10}));

    Change("UPDATE SUPPLIER SET IS_SPECIAL = 'T'");
    General.SetShowConsignQntsInDirectSale(false);
    EXPECT_EQ(Distributed(1, false), QList<int>());
}

TEST_F(SaleLots, TheUserChoosesInTheDialogWhichKeepsHisOrder)
{
    const auto Type = [](TForm& Form, const char* Edit, const char* Text) {
        EnterText(Find<QWidget>(Form, Edit), Text);
        Find<TAction>(Form, "acConfirm")->Execute();
    };
    Options->SetDirectSaleType(dstChooseLots);
    Answers.Do([&](TForm& Form) {
        Answers.Click("OK");
        ScanAt(Form, "3800000000028");
        EXPECT_TRUE(Answers.Seen().last().contains("сканирайте отново"));
        Form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
        Type(Form, "edQuantity1", "8");
    });
    EXPECT_EQ(Distributed(8), (QList{8}));
    EXPECT_EQ(Line.DeliverySales[0].DeliveryItemID, B);

    Answers.Do([&](TForm& Form) { Type(Form, "edQuantity0", "1"); });
    Answers.Click("OK"); // says that the other lot has too little
    EXPECT_EQ(Distributed(14), (QList{9, 5}));
    EXPECT_TRUE(Answers.Seen().last().contains("Има 3 остатък"));

    Answers.Do([](TForm& Form) {
        Find<QToolButton>(Form, "btnSort2")->click(); // sorts by price
        Find<TAction>(Form, "acCancel")->Execute();
    });
    EXPECT_EQ(Distributed(14, false), (QList{9, 5}));
    Line.DeliverySales.Clear();
    Answers.Click("acConfirm");
    EXPECT_EQ(Distributed(11), (QList{10, 1}));
}

TEST_F(SaleLots, ATransferredLotJoinsItsPartAndACountedArticleIsRefused)
{
    const TDocumentToSaleTransferItemInfo Entry{
        .DeliveryItemID = B, .Quantity = 2, .ArticleID = Article, .SalePrice = 7};
    EXPECT_EQ(Sale->AddItemFromTransfer(Entry) + Sale->AddItemFromTransfer(Entry), "");
    EXPECT_EQ(Quantities(Sale->Items[0]), QList{4});
    EXPECT_EQ(Sale->GetTotalPrice(), 28);
    EXPECT_EQ(Sale->InventorisedArticlesMessage(), "");

    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Article}});
    EXPECT_TRUE(Sale->AddItemFromTransfer(Entry).contains("инвентаризация"));
    EXPECT_TRUE(Sale->InventorisedArticlesMessage().contains(Line.Article.CYR_NAME()));
    EXPECT_EQ(Sale->Items[0].Quantity(), 4);
}

TEST(Pour, MovesWholeStepsAndAnswersTheRest)
{
    QList<TLot> Lots{{.Available = 15}, {.Available = 20}};
    EXPECT_EQ(Pour(Lots, 45, 10), 15);
    EXPECT_EQ(Pour(Lots, -25, 10), -5);
    EXPECT_EQ(std::pair(Lots[0].Taken, Lots[1].Taken), std::pair(0, 10));
}
