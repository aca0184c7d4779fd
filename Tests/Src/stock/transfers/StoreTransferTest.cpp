#include "Src/stock/transfers/StoreTransfer.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/grid/GridFilter.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/Stock.h"
#include "Src/stock/transfers/LinkedLots.h"
#include "Tests/Src/stock/Shelves.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

#include <QCheckBox>

class StoreTransfer : public TShelvesTest {
protected:
    StoreTransfer()
    {
        EmptyShelf(Tablets);
        FundLot = Receive(Tablets, 25, dkNZOK);
    }

    static int Move(int LotID, int Quantity, TDeliveryKind From = dkNZOK, TDeliveryKind To = dkFreeSale,
                    int ArticleID = -1)
    {
        TStoreTransfer Transfer;
        const TDeliveryItem Known = Lot(LotID);
        Transfer.TransferQuantity(GetCurrentUserID(), From, To, {LotID, Known.ARTICLE_ID, Known.AFACTOR},
                                  Quantity, ArticleID);
        return Transfer.GetDestDelItemID(LotID);
    }

    // Gives the tablets the code AB001 and makes a second article of ten in a pack, which the fund takes for
    // the same product.
    void MakeTwin(const QString& Code = "AB002")
    {
        Twin.Load(GetQueryValue(R"(SELECT MIN(ARTICLE_ID) FROM MEASURE
                                   WHERE IS_ATOMIC = 'T' AND FACTOR = 10 AND ARTICLE_ID <> :ID)",
                                {{"ID", Tablets.ID()}})
                      .toInt());
        EmptyShelf(Twin);
        for (const auto& [ID, Own] : {std::pair(Tablets.ID(), QString("AB001")), {Twin.ID(), Code}}) {
            const TParams Of{{"ID", ID}, {"CODE", Own}};
            Change(
                "UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, IS_ACTIVE, IS_DIVISIBLE, PRESCRIPTION_TYPE_ID) "
                "VALUES (:ID, :CODE, 'T', 'T', 8)",
                Of);
            Change("INSERT INTO NHIF_MAPPING VALUES (:CODE, 'ЕДИН')", {{"CODE", Own}});
        }
    }

    static int Stock(const TArticle& Article, TDeliveryKind Store)
    {
        return GetArticleQuantityLeft(Article.ID(), Store);
    }

    int FundLot;
    TArticle Twin;
};

TEST_F(StoreTransfer, ADaysTransfersShareTheirDocumentsAndLeaveTheSumOfTheStores)
{
    const int First = Move(FundLot, 10), Second = Move(FundLot, 5);
    EXPECT_EQ(std::pair(Stock(Tablets, dkNZOK), Stock(Tablets, dkFreeSale)), std::pair(10, 15));
    EXPECT_EQ(std::pair(RowsOf("STORE_TRANSFER"), RowsOf("STORE_TRANSFER_ITEM")), std::pair(1, 2));
    EXPECT_EQ(There("SELECT LIST(QUANTITY) FROM INV_COR_ITEM, STORE_TRANSFER WHERE INV_COR_ID = SRC_DOC_ID"),
              "-15");
    EXPECT_EQ(There("SELECT TOTAL_BUY_PRICE FROM DELIVERY D JOIN STORE_TRANSFER ON DEST_DOC_ID = D.ID")
                  .value<Currency>(),
              Currency(18));
    EXPECT_EQ(std::pair(Lot(First).QUANTITY, Lot(Second).QUANTITY), std::pair(10, 5));
    EXPECT_EQ(std::pair(Lot(Second).PARCEL_ID, Lot(Second).SALE_PRICE),
              std::pair(Lot(FundLot).PARCEL_ID, Currency(15)));

    // Neither of the two documents can be changed alone: the goods would be in stock twice, or not at all.
    TIzpisvane Protocol(ikProtocol, true);
    Protocol.Load(There("SELECT SRC_DOC_ID FROM STORE_TRANSFER").toInt());
    Protocol.Articles[0].Remove();
    EXPECT_REFUSAL(Protocol.Save(), "Изписването вече е прехвърлено в продажба");
    TDelivery Receipt;
    Receipt.LoadByDocumentNo(
        There(QString("SELECT DOCUMENT_NO FROM DELIVERY WHERE ID = %1").arg(Lot(First).DELIVERY_ID)).toInt());
    Receipt.Items.pop_back();
    EXPECT_REFUSAL(Receipt.Save(), "Към тази позиция съществуват трансфери");
}

TEST_F(StoreTransfer, APairThatIsOldFullInvoicedOrSoldIsNotContinued)
{
    Move(FundLot, 1);
    Change("UPDATE INV_COR SET DOCUMENT_DATE = DATEADD(-2 HOUR TO DOCUMENT_DATE)");
    General.SetMaxStoreTransferInvCorAgeInMins(0);
    Move(FundLot, 1);
    EXPECT_EQ(RowsOf("STORE_TRANSFER"), 1);
    General.SetMaxStoreTransferInvCorAgeInMins(60);
    Move(FundLot, 1);
    General.SetMaxStoreTransferDocItemsCount(1);
    Move(FundLot, 1);
    EXPECT_EQ(RowsOf("STORE_TRANSFER"), 3);

    General.SetMaxStoreTransferDocItemsCount(100);
    const char* const Uses[] = {
        "INSERT INTO INV_COR_INVOICE (ID, INNER_INVOICE_NO) SELECT SRC_DOC_ID, 77 FROM STORE_TRANSFER",
        "INSERT INTO INV_COR_TRANSFORM (ID, INV_COR_ID, SALE_ID) SELECT ID, SRC_DOC_ID, 1 FROM STORE_TRANSFER"};
    for (int Pairs = 3; const char* Use : Uses) { // these goods have been invoiced, or sold
        Change(Use);
        for (int Times = 0; Times < 2; ++Times)
            Move(FundLot, 1);
        EXPECT_EQ(RowsOf("STORE_TRANSFER"), ++Pairs) << Use;
    }
}

TEST_F(StoreTransfer, WhatIsRefusedLeavesNoRows)
{
    const int Before = RowsOf("INV_COR") + RowsOf("DELIVERY");
    for (const int Quantity : {26, 0, -1})
        EXPECT_THROW(Move(FundLot, Quantity), EError);
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    for (const int Counted : {0, 1, 2}) {
        Change("UPDATE COMPANY_DATA SET INVENTORY_INFO = :STORE", {{"STORE", Counted}});
        EXPECT_REFUSAL(Move(FundLot, 1), "Тази стока е в режим на инвентаризация") << Counted;
    }
    EXPECT_EQ(RowsOf("INV_COR") + RowsOf("DELIVERY") + RowsOf("STORE_TRANSFER"), Before);
}

TEST_F(StoreTransfer, AControlledDrugKeepsItsSupplierAndForm)
{
    Move(FundLot, 1);
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", Tablets.ID()}});
    for (const char* Form : {"11", "11", "12"}) {
        Change("UPDATE DELIVERY SET SPECIAL_FORM_NO = :NO, SPECIAL_FORM_DATE = CURRENT_DATE WHERE ID = :ID",
               {{"NO", Form}, {"ID", Lot(FundLot).DELIVERY_ID}});
        TDelivery Receipt;
        Receipt.LoadByID(Lot(Move(FundLot, 1)).DELIVERY_ID);
        EXPECT_EQ(std::pair(Receipt.SUPPLIER_ID(), Receipt.SPECIAL_FORM_NO().toString()),
                  std::pair(Multiplying, QString(Form)));
    }
    EXPECT_EQ(RowsOf("STORE_TRANSFER"), 3);
}

TEST_F(StoreTransfer, TheNewLotMayTakeTheLastPriceOfItsStore)
{
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 18 WHERE ID = :ID",
           {{"ID", Receive(Tablets, 1, dkConsignment)}});
    General.SetUseLastFreeDelPriceForBackStoreTransfer(true);
    const TDeliveryItem New = Lot(Move(FundLot, 10));
    EXPECT_EQ(std::pair(New.SALE_PRICE, New.BUY_PRICE), std::pair(Currency(18), Currency(12)));
    EXPECT_GT(New.OVERRATE, 25);
}

TEST_F(StoreTransfer, TheNewLotMayBePricedAsAnAutomaticDeliveryOfItsStore)
{
    Change("UPDATE ARTICLE SET DEFAULT_DIRECT_SALE_PRICE = 14, DEFAULT_NZOK_SALE_PRICE = 13 WHERE ID = :ID",
           {{"ID", Tablets.ID()}});
    constexpr int FromDefaultPrice = int(EPriceSource::Article);
    General.SetAD_PRICE_SOURCE(FromDefaultPrice);
    General.SetAD_NZOK_PRICE_SOURCE(FromDefaultPrice);
    General.SetUseDSADPriceSourceInStoreTransfer(true);
    const int Unchanged = Move(FundLot, 10);
    EXPECT_EQ(Lot(Unchanged).SALE_PRICE, Currency(15));
    EXPECT_EQ(Lot(Move(Unchanged, 10, dkFreeSale, dkNZOK)).SALE_PRICE, Currency(13));

    General.SetUseNZADPriceSourceInStoreTransfer(true);
    const TDeliveryItem New = Lot(Move(FundLot, 10));
    EXPECT_EQ(std::pair(New.SALE_PRICE, New.BUY_PRICE), std::pair(Currency(14), Currency(12)));
    EXPECT_LT(New.OVERRATE, Lot(FundLot).OVERRATE);
}

TEST_F(StoreTransfer, WhatIsBlockedOrHeldBackStaysSoUnderAnotherArticle)
{
    MakeTwin();
    const int HeldBack = Receive(Tablets, 10, dkNZOK, "П2");
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = :ID", {{"ID", Lot(FundLot).PARCEL_ID}});
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", HeldBack}});
    for (const int LotID : {FundLot, HeldBack})
        EXPECT_EQ(Left(Move(LotID, 10, dkNZOK, dkNZOK, Twin.ID())), 10);
    EXPECT_EQ(Stock(Twin, dkNZOK), 0);
}

TEST_F(StoreTransfer, GoodsStayWhatTheSupplierDeliveredAndHasCorrected)
{
    MakeTwin();
    const int First = Receive(Twin, 60, dkFreeSale, "ГРЕШНА");
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", First}});
    const int Fund = Move(First, 20, dkFreeSale, dkNZOK),
              Other = Move(Fund, 10, dkNZOK, dkFreeSale, Tablets.ID());
    const auto Price = [](int LotID) {
        return GetQueryValue(R"(SELECT L.BUY_PRICE + C.DELTA_PRICE
                                FROM DELIVERY_ITEM L
                                LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID) C ON TRUE
                                WHERE L.ID = :ID)",
                             {{"ID", LotID}})
            .value<Currency>();
    };

    TDeliveryCorrectionInvoice Credit(dkFreeSale);
    Credit.SetDOCUMENT_NO(99);
    Credit.SetDELIVERY_ID(Lot(First).DELIVERY_ID);
    Credit.LoadLots();
    Credit.Lots[0].DELTA_PRICE = -2;
    Credit.Save();
    TDelivery Delivery;
    Delivery.LoadByID(Lot(First).DELIVERY_ID);
    Delivery.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    Delivery.Items[0].PARCEL_NO = "ВЯРНА";
    Delivery.Items[0].BUY_PRICE = 11;
    Delivery.Items[0].IS_NOT_FOR_SALE = false;
    Delivery.Items[0].IsModified = true;
    Delivery.Save();
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ARTICLE_ID = :ID AND PARCEL_NO = 'ВЯРНА'",
           {{"ID", Twin.ID()}});
    Change("UPDATE DELIVERY_ITEM SET STICKER = 'ББ' WHERE ID = :ID", {{"ID", First}});
    const QDate Expiry(2031, 5, 31);
    Change("UPDATE PARCEL SET EXPIRY_DATE = :DAY WHERE ARTICLE_ID = :ID AND PARCEL_NO = 'ВЯРНА'",
           {{"DAY", Expiry}, {"ID", Tablets.ID()}});

    for (int ID : {First, Fund, Other}) {
        EXPECT_EQ(Price(ID), Currency(9)) << ID;
        EXPECT_EQ(Lot(ID).PARCEL_NO, "ВЯРНА") << ID;
        EXPECT_EQ(Lot(ID).EXPIRY_DATE, Expiry) << ID;
        EXPECT_FALSE(Lot(ID).IS_NOT_FOR_SALE) << ID;
        EXPECT_EQ(Lot(ID).STICKER, "ББ") << ID;
        EXPECT_EQ(GetQueryValue("SELECT FN_FIRST_LOT(:ID) FROM RDB$DATABASE", {{"ID", ID}}).toInt(), First);
        EXPECT_TRUE(QueryHasRows("SELECT 1 FROM LOT WHERE ID = :ID AND IS_BLOCKED = 'T'", {{"ID", ID}}))
            << ID;
    }

    TDeliveryCorrectionInvoice Twice(dkNZOK); // repeats the credit for the lot where the goods are now
    Twice.SetDOCUMENT_NO(99);
    Twice.SetDELIVERY_ID(Lot(Fund).DELIVERY_ID);
    Twice.LoadLots();
    Twice.Lots[0].DELTA_PRICE = -2;
    EXPECT_THROW(Twice.Save(), EError);
}

TEST_F(StoreTransfer, RecalledGoodsStayBlockedWhenTheExpiryOfTheirDeliveryIsCorrected)
{
    MakeTwin();
    const int First = Receive(Twin, 20, dkFreeSale, ""),
              Moved = Move(First, 10, dkFreeSale, dkFreeSale, Tablets.ID());
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = :ID", {{"ID", Lot(Moved).PARCEL_ID}});
    TDelivery Delivery;
    Delivery.LoadByID(Lot(First).DELIVERY_ID);
    Delivery.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    Delivery.Items[0].EXPIRY_DATE = QDate(2031, 5, 31);
    Delivery.Items[0].IsModified = true;
    Delivery.Save();
    EXPECT_EQ(Lot(Moved).EXPIRY_DATE, QDate(2031, 5, 31));
    EXPECT_TRUE(QueryHasRows("SELECT 1 FROM LOT WHERE ID = :ID AND IS_BLOCKED = 'T'", {{"ID", Moved}}));
}

// After articles were merged, a batch may have two parcels.
TEST_F(StoreTransfer, MovedGoodsKeepTheirExpiryAndLeaveThatOfOthers)
{
    const int Other = Receive(Tablets, 10, dkFreeSale, "п2");
    Change("UPDATE PARCEL SET PARCEL_NO = 'п1', EXPIRY_DATE = :DAY WHERE ID = :ID",
           {{"DAY", QDate(2035, 1, 1)}, {"ID", Lot(Other).PARCEL_ID}});
    const QDate Own = Lot(FundLot).EXPIRY_DATE;
    EXPECT_EQ(Lot(Move(FundLot, 25)).EXPIRY_DATE, Own); // moves all that the lot has
    EXPECT_EQ(std::pair(Lot(FundLot).EXPIRY_DATE, Lot(Other).EXPIRY_DATE), std::pair(Own, QDate(2035, 1, 1)));
}

TEST_F(StoreTransfer, NothingMovesToAnArticleWhosePacksHaveGotAnotherSizeMeanwhile)
{
    MakeTwin();
    Answers.Do([&](TForm& Window) {
        RunAction(Window, "acAddPack");
        Change("UPDATE MEASURE SET FACTOR = 12 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
               {{"ID", Twin.ID()}});
        RunAction(Window, "acConfirm");
        EXPECT_TRUE(Window.isVisible());
        Window.CloseWith(mrCancel);
    });
    Answers.Click("OK");
    ExecuteLinkedNZOKArticlesTransfer("AB002", false, 0, false);
    EXPECT_EQ(std::pair(Left(FundLot), Stock(Twin, dkNZOK)), std::pair(25, 0));
}

TEST_F(StoreTransfer, TheWindowProposesWhatIsNeededAndKeepsWhatCouldNotBeMoved)
{
    Receive(Tablets, 10, dkNZOK, "отзована");
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE PARCEL_NO = 'отзована'");
    const int Second = Receive(Tablets, 10, dkNZOK, "П2");
    Answers.Do([&](TForm& Window) {
        TDataSet& Chosen = GridRows(Window, "dgrTransferLinks");
        EXPECT_EQ(
            std::pair(Chosen.Value(0, "GIVEN_QUANTITY").toInt(), Chosen.Value(1, "GIVEN_QUANTITY").toInt()),
            std::pair(25, 5));
        Chosen.Edit();
        EXPECT_REFUSAL(Chosen["GIVEN_QUANTITY"] = 0, "Прехвърляното количество");
        Chosen["GIVEN_QUANTITY"] = 50;
        Sell(Second, 1);
        RunAction(Window, "acConfirm");
        EXPECT_EQ(std::tuple(Window.ModalResult(), Chosen.RowCount(), Chosen["GIVEN_QUANTITY"].AsInteger()),
                  std::tuple(0, 1, 10));
        Chosen.Edit();
        Chosen["GIVEN_QUANTITY"] = 50;
        RunAction(Window, "acConfirm");
    });
    Answers.Click("OK");
    int ArticleID = Tablets.ID();
    EXPECT_TRUE(ExecuteNZOKToFreeSaleTransfer(ArticleID, 30));
    EXPECT_EQ(Stock(Tablets, dkFreeSale), 34);
}

TEST_F(StoreTransfer, AScanInTheListLeadsToItsArticleAndMovesNothing)
{
    Answers.Do([&](TForm& Window) {
        auto* Grid = Find<TGrid>(Window, "dgrSrcArticle");
        Grid->DataSet()->Last();
        ASSERT_NE((*Grid->DataSet())["ARTICLE_ID"].AsInteger(), Tablets.ID());
        Grid->setFocus();
        TypeText(Grid, Tablets.BARCODE1());
        QTest::keyClick(Grid, Qt::Key_Return);
        EXPECT_EQ((*Grid->DataSet())["ARTICLE_ID"].AsInteger(), Tablets.ID());
        EXPECT_EQ(GridRows(Window, "dgrTransferLinks").RowCount(), 0);
        RunAction(Window, "acCancel");
    });
    int ArticleID = -1;
    EXPECT_FALSE(ExecuteNZOKToFreeSaleTransfer(ArticleID, 0));
}

TEST_F(StoreTransfer, AScanMovesNothingToTheArticleOrFromTheLotThatHappensToBeCurrent)
{
    MakeTwin();
    Receive(Twin, 100, dkNZOK);
    Change("INSERT INTO DRUG_DISEASE (ID, NZOK_CODE, MKB) VALUES (-1, 'AB001', 'Z99')");
    Change("INSERT INTO DRUG_DISEASE (ID, NZOK_CODE, MKB) VALUES (-2, 'AB002', 'Z99')");
    const auto ScanIn = [](TForm& Window, const QString& Grid, const TArticle& Article) {
        Find<TGrid>(Window, Grid)->setFocus();
        TAtTheKeyboard::Return(Window);
        ScanAt(Window, Article.BARCODE1());
        return GridRows(Window, Grid)["ARTICLE_ID"].AsInteger();
    };
    Answers.Do([&](TForm& Window) {
        Find<QCheckBox>(Window, "cbUseNameFilter")->setChecked(false);
        ASSERT_TRUE(GridRows(Window, "dgrSrcArticle").Locate("DELIVERY_ITEM_ID", FundLot));
        RunAction(Window, "acFindLink");
        EXPECT_EQ(ScanIn(Window, "dgrDestArticle", Twin), Twin.ID());
        EXPECT_EQ(GridRows(Window, "dgrTransferLinks").RowCount(), 0);
        RunAction(Window, "acCancel");
    });
    int ArticleID = -1;
    EXPECT_FALSE(ExecuteArticlesNZOKCodesTransfer(ArticleID, "Z99"));

    Answers.Do([&](TForm& Window) {
        EXPECT_EQ(ScanIn(Window, "dgrLinkedArticles", Twin), Twin.ID());
        EXPECT_FALSE(Find<TAction>(Window, "acConfirm")->isEnabled());
        for (int Pack = 1; Pack <= 7; ++Pack)
            QTest::keyClick(Window.windowHandle(), '+');
        QTest::qWait(2 * ScannerPauseMs);
        QTest::keyClick(Window.windowHandle(), Qt::Key_Return);
        EXPECT_EQ(GridRows(Window)["GIVEN_QUANTITY"].AsInteger(), 80) << "a hand counts packs so";
        QTest::keyClick(Window.windowHandle(), '-');
        QTest::qWait(600); // takes the scanner
        GridRows(Window).First();
        EXPECT_EQ(ScanIn(Window, "dgrLinkedArticles", Twin), Twin.ID())
            << "its last key is no part of a code";
        RunAction(Window, "acCancel");
    });
    EXPECT_FALSE(ExecuteLinkedNZOKArticlesTransfer("AB001", false, 0, false));
}

TEST_F(StoreTransfer, LotsArePairedWithArticlesOfTheSamePack)
{
    MakeTwin("AV002");
    const int FreeLot = Receive(Tablets, 25), SyrupLot = Receive(Syrup, 1);
    const auto Pair = [&](TForm& Window, int LotID) {
        Find<QCheckBox>(Window, "cbUseNameFilter")->setChecked(false);
        ASSERT_TRUE(GridRows(Window, "dgrSrcArticle").Locate("DELIVERY_ITEM_ID", LotID));
        RunAction(Window, "acFindLink");
        ASSERT_TRUE(GridRows(Window, "dgrDestArticle").Locate("ARTICLE_ID", Twin.ID()));
        RunAction(Window, "acRegister");
    };
    Answers.Do([&](TForm& Window) {
        Pair(Window, SyrupLot);
        Pair(Window, FreeLot);
        EXPECT_FALSE(GridRows(Window, "dgrDestArticle").Locate("ARTICLE_ID", Tablets.ID()));
        RunAction(Window, "acConfirm");
    });
    Answers.Click("OK");
    int ArticleID = -1;
    EXPECT_TRUE(ExecuteArticlesFreeSaleTransfer(ArticleID, "V"));
    EXPECT_EQ(std::pair(ArticleID, Stock(Twin, dkFreeSale)), std::pair(Twin.ID(), 10));

    Change("INSERT INTO DRUG_DISEASE (ID, NZOK_CODE, MKB) VALUES (-1, 'AV002', 'Z99')");
    Answers.Do([&](TForm& Window) {
        EXPECT_FALSE(GridRows(Window, "dgrSrcArticle").Locate("DELIVERY_ITEM_ID", FreeLot));
        Pair(Window, FundLot);
        EXPECT_EQ(GridRows(Window, "dgrDestArticle").RowCount(), 1);
        RunAction(Window, "acConfirm");
    });
    EXPECT_TRUE(ExecuteArticlesNZOKCodesTransfer(ArticleID, "z99"));
    EXPECT_EQ(Stock(Twin, dkNZOK), 10);
}

TEST_F(StoreTransfer, AShortfallIsTakenFromLinkedLotsInPacksAndThenInTablets)
{
    MakeTwin();
    QList<int> Lots;
    for (const int Quantity : {10, 10, 30})
        Lots += Receive(Twin, Quantity, dkNZOK);
    TLinkedNZOKArticleTransferInfoItems Short;
    Short.AddIfShort(Tablets.ID(), 25);
    Short.AddIfShort(Tablets.ID(), 50);
    ASSERT_EQ(Short.CodesText(), "AB001");

    Change("UPDATE ARTICLE_NZOK SET IS_DIVISIBLE = 'F'");
    Answers.Click("OK");
    Answers.Click("acCancel");
    EXPECT_FALSE(ExecuteLinkedNZOKArticlesTransfer("AB001", false, Short[0].Quantity, true));
    EXPECT_TRUE(Answers.Seen().first().contains("не е делим"));

    Change("UPDATE ARTICLE_NZOK SET IS_DIVISIBLE = 'T'");
    EXPECT_TRUE(ExecuteLinkedNZOKArticlesTransfer("AB001", false, Short[0].Quantity, true));
    EXPECT_EQ(std::tuple(Left(Lots[0]), Left(Lots[1]), Left(Lots[2]), Stock(Tablets, dkNZOK)),
              std::tuple(0, 0, 25, 50));
    EXPECT_EQ(RowsOf("DELIVERY WHERE SUPPLIER_ID = -100") + RowsOf("INV_COR WHERE CUSTOMER_ID = -100"), 2);

    Answers.Do([](TForm& Window) {
        for (const char* Step : {"acAddPack", "acAddPack", "acAddPack", "acRemoveUnit", "acConfirm"})
            RunAction(Window, Step);
    });
    EXPECT_TRUE(ExecuteLinkedNZOKArticlesTransfer("AB001", false, 0, true));
    EXPECT_EQ(Left(Lots[2]), 1);
}

TEST_F(StoreTransfer, LotsMoveBetweenTwoCodesThatTheUserNames)
{
    MakeTwin();
    const int FreeLot = Receive(Tablets, 10);
    Answers.Do([&](TForm& Window) {
        auto *From = Find<QLineEdit>(Window, "edSrcNZOKCode"),
             *To = Find<QLineEdit>(Window, "edDestNZOKCode");
        const auto Enter = [](QLineEdit* Edit, const QString& Text) {
            Edit->setFocus();
            Edit->selectAll();
            TypeText(Edit, Text);
            QTest::keyClick(Edit, Qt::Key_Tab);
        };
        Enter(From, Tablets.BARCODE1());
        EXPECT_EQ(From->text(), "AB001");
        Enter(To, "ab001");
        EXPECT_EQ(GridRows(Window).RowCount(), 0); // an article can't be moved to itself
        Enter(To, "ab002");
        ASSERT_EQ(GridRows(Window).RowCount(), 1); // only the fund's lot
        for (const char* Step : {"acAddPack", "acAddUnit", "acConfirm"})
            RunAction(Window, Step);
    });
    EXPECT_TRUE(ExecuteNZOKArticlesTransfer(false));
    EXPECT_EQ(std::tuple(Left(FundLot), Left(FreeLot), Stock(Twin, dkNZOK)), std::tuple(14, 10, 11));
    EXPECT_EQ(RowsOf("INV_COR WHERE CUSTOMER_ID = -100"), 1);
}

TEST_F(StoreTransfer, TheStockOfDroppedCodesFollowsToTheNewOnes)
{
    MakeTwin();
    Change("UPDATE ARTICLE SET NAME = 'НАРЕЧЕНИ' WHERE ID IN (:A, :B)",
           {{"A", Tablets.ID()}, {"B", Twin.ID()}});
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F', PRESCRIPTION_TYPE_ID = 1 WHERE ID = :ID",
           {{"ID", Tablets.ID()}});
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'T', PRESCRIPTION_TYPE_ID = 1 WHERE ID = :ID",
           {{"ID", Twin.ID()}});
    Change("INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (9001, '2031-03-01', '2031-03-15')");
    // A half-month that has no list yet.
    Change("INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (9002, '2031-03-16', '2031-03-31')");
    Change("EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(9001)");
    const int Second = Receive(Tablets, 7, dkNZOK, "П2"), FreeLot = Receive(Tablets, 10);

    Answers.Do([&](TForm& Window) {
        Answers.Click("Yes");
        RunAction(Window, "acGetChangesFromNHIFPeriodHistory");
        TDataSet& Pairs = GridRows(Window);
        ASSERT_TRUE(Pairs.Locate("ARTICLE_NZOK_CODE", "AB001"));
        EXPECT_EQ(Pairs["DEST_ARTICLE_NZOK_CODE"].AsString(), "AB002");
        Answers.Click("Yes");
        RunAction(Window, "acGetChangesFromNHIFPeriodHistory"); // loads the pairs anew
        EXPECT_EQ(Pairs.RowCount(), 1);
        for (const char* Name : {"няма такава", ""}) {
            auto& Grid = *Find<TGrid>(Window, "dgrNZOKChangedCodes");
            Grid.Filter().SetText("ARTICLE_NAME", Name);
            Grid.Filter().Apply();
            if (Pairs.IsEmpty()) { // there is no pair to link, and none to open
                RunAction(Window, "acLinkArticles");
                Window.activateWindow();
                ASSERT_TRUE(QTest::qWaitForWindowActive(&Window));
                Grid.setFocus();
                QTest::keyClick(&Grid, Qt::Key_Return);
            }
        }
        WriteEnvVar("NZOKLastUpdateDrugs", N18Now().addDays(3));
        GeneralOptions->ReloadNZOKUpdateDates();
        Answers.Click("No", "прехвърлите още сега?"); // the new codes can't be prescribed yet
        RunAction(Window, "acOk");
        EXPECT_GT(Left(FundLot), 0);
        WriteEnvVar("NZOKLastUpdateDrugs", N18Now());
        GeneralOptions->ReloadNZOKUpdateDates();
        Answers.Click("Yes");
        Answers.Click("OK");
        RunAction(Window, "acOk");
    });
    EXPECT_TRUE(ExecuteNZOKChangedCodes());
    EXPECT_EQ(std::tuple(Left(FundLot), Left(Second), Left(FreeLot)), std::tuple(0, 0, 10));
    EXPECT_EQ(Stock(Twin, dkNZOK), 32);
}
