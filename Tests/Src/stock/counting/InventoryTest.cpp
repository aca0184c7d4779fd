#include "Src/stock/inventory/Inventory.h"

#include "Src/core/documents/InvCor.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/stock/inventory/InventorizationStartForm.h"
#include "Src/stock/inventory/InventoryArticles.h"
#include "Src/stock/inventory/InvProtocolForm.h"
#include "Src/stock/old-protocols/ProtocolInfo.h"
#include "Src/stock/Stock.h"
#include "Tests/Src/stock/counting/Counting.h"
#include "Tests/Support/Keys.h"

#include <QTemporaryDir>

class FullInventory : public TCountingTest {
protected:
    void Start(TCountedStore Store = csAll)
    {
        ASSERT_TRUE(StartInventory({Tablets.ID(), Syrup.ID()}, Store));
    }

    void Found(const QString& ParcelNo, int Quantity)
    {
        TInventorisationItem Count(Tablets.ID());
        Parcel(Count, ParcelNo).Found = Quantity;
        Count.Save();
    }
};

TEST_F(FullInventory, KeepsWhatTwoPeopleCountOfOneArticle)
{
    const int First = Receive(Tablets, 30, dkFreeSale, "А"), Second = Receive(Tablets, 20, dkNZOK, "Б");
    const int Shelf = GetMaxValue("ID", "SHELF");
    Start();
    EXPECT_TRUE(Tablets.IsBlockedByInventory(dkFreeSale));
    EXPECT_FALSE(StartInventory({Funded.ID()}, csFund));

    TInventorisationItem Here(Tablets.ID()), Elsewhere(Tablets.ID());
    Parcel(Here, "А").Found = 27;
    Parcel(Elsewhere, "Б").Found = 25;
    Parcel(Elsewhere, "Б").ShelfID = Shelf;
    Here.Save();
    Elsewhere.Save();
    EXPECT_EQ(Left(First), 30);
    TInventorisationItem OtherPart(Tablets.ID());
    Found("А", 27);
    Parcel(OtherPart, "А").Found = 3;
    Found("А", 26);
    try {
        OtherPart.Save();
        ADD_FAILURE() << "the second count wiped out the first";
    } catch (const EError& Refusal) {
        EXPECT_TRUE(Refusal.Message().contains("там е 2/6, а тук 0/3")) << qPrintable(Refusal.Message());
    }
    Found("А", 27);
    SetInventoryRemark("Годишна");
    FinishInventory();

    EXPECT_EQ(Differences(), "-3 5");
    EXPECT_EQ(Left(First), 27);
    EXPECT_EQ(Left(Second), 25);
    EXPECT_EQ(Lot(Second).SHELF_ID, Shelf);
    EXPECT_FALSE(Tablets.IsBlockedByInventory(dkFreeSale));
    EXPECT_EQ(RowsOf("INVENTORY_TEMP") + RowsOf("INVENTORY_CHECK"), 0);
    EXPECT_REFUSAL(Here.Save(), "Инвентаризацията е приключена от някои");
    EXPECT_REFUSAL(FinishInventory(), "Инвентаризацията вече е приключена");

    TInvOldProtocolInfo Protocol(LastProtocol());
    const std::string Paper = Printed("Инвентаризационен протокол", &Protocol);
    for (const char* Words : {"12,00 15,00 -3,60 -4,50", "липси): 2,40 3,00", "Забележка: Годишна"})
        EXPECT_NE(Paper.find(Words), Paper.npos) << Paper;
}

TEST_F(FullInventory, FollowsACorrectedBatchWhereItKnowsWhoseCountItIs)
{
    const int First = Receive(Tablets, 30, dkFreeSale, "А");
    const auto Correct = [](int LotID, const char* ParcelNo) {
        TDeliveryItem Line = Lot(LotID);
        Line.PARCEL_NO = ParcelNo;
        ChangeDatabase({lkStock, lkArticles}, [&] { Line.Update(); });
    };
    Start();
    EXPECT_THROW(Receive(Tablets, 5), EError); // otherwise the goods would be counted twice
    Found("А", 27);
    Correct(First, "Б");
    FinishInventory();
    EXPECT_EQ(Left(First), 27);

    const int Second = Receive(Tablets, 10, dkFreeSale, "Б");
    Start();
    Found("Б", 35);
    Answers.Click("OK");
    Correct(Second, "В");
    EXPECT_THAT(Answers.Last(), testing::HasSubstr(Tablets.CYR_NAME().toStdString()));
    EXPECT_EQ(RowsOf("INVENTORY_TEMP") + RowsOf("INVENTORY_CHECK"), 0);
}

TEST_F(FullInventory, TakesShortagesFromTheOldestOfAlikeLotsAndGivesSurplusToTheNewest)
{
    const int Old = Receive(Tablets, 10), New = Receive(Tablets, 20);
    Change("UPDATE DELIVERY_ITEM SET PARCEL_ID = :PARCEL WHERE ID = :ID",
           {{"PARCEL", Lot(Old).PARCEL_ID}, {"ID", New}});
    for (const auto& [Counted, Expected] : {std::pair(34, "4"), {21, "-10 -3"}, {0, "-21"}}) {
        Start();
        Found("П1", Counted);
        FinishInventory();
        EXPECT_EQ(Differences(), Expected);
        EXPECT_EQ(Left(Old) + Left(New), Counted);
    }
}

TEST_F(FullInventory, ValuesAlikeLotsByTheirMeanPrice)
{
    const int Lots[] = {Receive(Tablets, 10), Receive(Tablets, 10), Receive(Tablets, 20)};
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
        const int ID = InsertInvCor({1, N18Now(), -1}).ID;
        for (const int Alike : Lots) {
            ExecSQL("UPDATE DELIVERY_ITEM SET PARCEL_ID = :PARCEL WHERE ID = :ID",
                    {{"PARCEL", Lot(Lots[0]).PARCEL_ID}, {"ID", Alike}});
            EXPECT_TRUE(TakeWithInvCor(ID, Alike, 0));
        }
        ExecSQL("UPDATE INV_COR_ITEM SET DELTA_PRICE = -2.4 WHERE INV_COR_ID = :ID", {{"ID", ID}});
    });
    Start();
    Found("П1", 10);
    FinishInventory();
    TInvOldProtocolInfo Protocol(LastProtocol());
    EXPECT_THAT(Printed("Инвентаризационен протокол", &Protocol), testing::HasSubstr("-28,80"));
    EXPECT_EQ(GetQueryValue("SELECT DELTA_PRICE FROM SP_INVENTORY_GROUPS(:ID, 1) WHERE DELTA_PRICE <> 0",
                            {{"ID", Tablets.ID()}})
                  .value<Currency>(),
              Currency(-2.4));
}

TEST_F(FullInventory, RunsOnWhenFinishingFailsAndSurvivesAChangeOfPrice)
{
    const int Counted = Receive(Tablets, 30);
    Start();
    Found("П1", 25);
    {
        TTransaction Rival(Pharmacy.Database());
        Execute(Rival, "UPDATE ARTICLE SET VAT = VAT WHERE ID = :ID", {{"ID", Syrup.ID()}});
        EXPECT_REFUSAL(FinishInventory(), "Опитайте отново след малко");
        Rival.Rollback();
    }
    EXPECT_TRUE(Inventorisation.IsActive(true));
    EXPECT_EQ(Left(Counted), 30);

    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 16 WHERE ID = :ID", {{"ID", Counted}});
    EXPECT_EQ(TInventorisationItem(Tablets.ID()).Lots[0].Found, 25);
    FinishInventory();
    EXPECT_EQ(Left(Counted), 25);

    Start();
    Found("П1", 20);
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 17 WHERE ID = :ID", {{"ID", Counted}});
    Found("П1", 25); // after a second count nothing is missing
    FinishInventory();
    EXPECT_EQ(Left(Counted), 25);
}

TEST_F(FullInventory, KeepsAShortageWhereASoldOutLotHasTheOldPriceAndAsksAgainAfterAReturn)
{
    const int Empty = Receive(Tablets, 10), Counted = Receive(Tablets, 30);
    Sell(Empty, 10);
    Change("UPDATE DELIVERY_ITEM SET PARCEL_ID = :PARCEL WHERE ID = :ID",
           {{"PARCEL", Lot(Empty).PARCEL_ID}, {"ID", Counted}});
    Start();
    Found("П1", 25);
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 16 WHERE ID = :ID",
           {{"ID", Counted}}); // the empty lot keeps the old price
    FinishInventory();
    EXPECT_EQ(Left(Counted), 25);

    Sell(Counted, 5);
    Start();
    TInventorisationItem Count(Tablets.ID());
    TakeBack(Counted, 5);
    TCountedLots* Row = nullptr;
    for (TCountedLots& Each : Count.Lots)
        if (Each.Left > 0)
            Row = &Each;
    ASSERT_TRUE(Row);
    Row->Found = 25; // includes those that have just come back
    EXPECT_REFUSAL(Count.Save(), "Междувременно количеството е променено");
    Count.Save();
    FinishInventory();
    EXPECT_EQ(Left(Counted), 25);
}

TEST_F(FullInventory, FromZeroCountsOnlyItsStoreAndListsAllInTheFullProtocol)
{
    const int Seen = Receive(Tablets, 30, dkFreeSale, "Видяна"),
              Lost = Receive(Tablets, 8, dkConsignment, "Б");
    const int Held = Receive(Tablets, 5, dkFreeSale, "В"), OfFund = Receive(Tablets, 7, dkNZOK, "Г");
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", Held}});
    General.SetLetDefaultInvFoundQuantityBeZero(true);
    IsGenFullInvInfoProtocolOn.Write(true);
    Start(csFreeSale);
    EXPECT_FALSE(Tablets.IsBlockedByInventory(dkNZOK));
    EXPECT_TRUE(Tablets.IsBlockedByInventory(dkConsignment));
    Found("Видяна", 30);
    FinishInventory();

    EXPECT_EQ((QList{Left(Seen), Left(Lost), Left(Held), Left(OfFund)}), (QList{30, 0, 5, 7}));
    for (bool IsFull : {false, true}) {
        TInvOldProtocolInfo Protocol(LastProtocol(), IsFull);
        EXPECT_EQ(Printed("Инвентаризационен протокол", &Protocol).find("Видяна") != std::string::npos,
                  IsFull);
    }
}

TEST_F(FullInventory, AsksBeforeFinishingWithoutItsBackup)
{
    const QTemporaryDir Folder;
    QFile InTheWay(Folder.filePath("file"));
    ASSERT_TRUE(InTheWay.open(QIODevice::WriteOnly));
    AppOptions->SetUseLocalIfServer(true);
    AppOptions->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
    AppOptions->SetBackupDir(InTheWay.fileName());
    Start();
    Answers.Click("Yes");
    Answers.Click("No", "грешка по време на архивиране");
    EndInventory();
    EXPECT_TRUE(Inventorisation.IsActive(true));

    AppOptions->SetBackupDir(Folder.path());
    Answers.Click("Yes");
    EndInventory();
    EXPECT_FALSE(Inventorisation.IsActive(true));
    EXPECT_EQ(QDir(Folder.path()).entryList({"inv_finish_??????????????.gbk"}).size(), 1);
}

TEST_F(FullInventory, OffersArticlesByItsConditions)
{
    const int Stocked = Receive(Tablets, 30, dkConsignment);
    const QString Shelf = QString::number(GetMaxValue("ID", "SHELF")),
                  Group = QString::number(Tablets.GROUP_ID());
    Change("UPDATE DELIVERY_ITEM SET SHELF_ID = :SHELF WHERE ID = :ID", {{"SHELF", Shelf}, {"ID", Stocked}});
    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    const std::pair<TInventoryCriteria, bool> Cases[] = {
        {{.Store = csFreeSale, .Shelves = {"77", Shelf}, .Groups = {Group}}, true},
        {{.Store = csFund}, false},
        {{.Shelves = {Shelf + "1"}}, false},
        {{.Groups = {Group + "1"}}, false},
        {{.InactiveToo = false}, false},
    };
    for (int No = 0; const auto& [Criteria, IsOffered] : Cases)
        EXPECT_EQ(ArticlesToCount(Criteria)->Locate("ID", Tablets.ID()), IsOffered) << No++;
    EXPECT_FALSE(ArticlesToCount({})->Locate("ID", Syrup.ID()));
    EXPECT_TRUE(ArticlesToCount({.WithoutStockToo = true})->Locate("ID", Syrup.ID()));
}

TEST_F(FullInventory, OffersWhatAnOldProtocolLeftOut)
{
    Receive(Tablets, 30);
    const int Uncounted = Receive(Syrup, 3);
    Start();
    Found("П1", 29);
    FinishInventory();
    const auto DeliveredIn = [&](int Days) {
        Change(
            "UPDATE DELIVERY SET DEL_DATE = :DAY WHERE ID = (SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
            {{"DAY", N18Now().addDays(Days)}, {"ID", Uncounted}});
        return ArticlesLeftOutOf(
            GetQueryValue("SELECT MAX(DOCUMENT_NO) FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2").toInt(), csAll);
    };
    EXPECT_TRUE(DeliveredIn(-1)->Locate("ID", Syrup.ID()));
    EXPECT_FALSE(DeliveredIn(-1)->Locate("ID", Tablets.ID()));
    EXPECT_FALSE(DeliveredIn(1)->Locate("ID", Syrup.ID()));
    EXPECT_REFUSAL(ArticlesLeftOutOf(9999, csAll), "Не е открит инвентаризационен протокол с");
}

TEST_F(FullInventory, StartsWithTheArticlesThatWereListed)
{
    TInventorizationStartForm Window;
    RunAction(Window, "acExpand");
    const int All = GridRows(Window, "dgrArticles").RowCount();
    QListWidgetItem& Shelf = *Find<TKeyCheckList>(Window, "clbShelves")->item(2);
    Shelf.setCheckState(Qt::Checked);
    EXPECT_LT(GridRows(Window, "dgrArticles").RowCount(), All) << "the others go on selling";
    Shelf.setCheckState(Qt::Unchecked);
    EXPECT_EQ(GridRows(Window, "dgrArticles").RowCount(), All);
    Find<TDVCombo>(Window, "cbStore")->SetKeyValue(csFund);
    Answers.Click("OK");
    Scan(Window, "edArticle", QString::number(Syrup.ID()));
    EXPECT_TRUE(Told("за избраният склад"));

    Find<TDVCombo>(Window, "cbStore")->SetKeyValue(csFreeSale);
    RunAction(Window, "acClear");
    Answers.Click("Yes");
    RunAction(Window, "acConfirm");
    EXPECT_FALSE(Inventorisation.IsActive(true));

    Answers.Do([this](TForm& Lookup) {
        EXPECT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Tablets.ID()));
        RunAction(Lookup, "acConfirm");
    });
    RunAction(Window, "acLookup");
    EXPECT_EQ(GridRows(Window, "dgrArticles").RowCount(), 1);
    for (const QString& Text : {Tablets.BARCODE1(), QString::number(Tablets.ID()), Syrup.CYR_NAME()})
        Scan(Window, "edArticle", Text);
    EXPECT_EQ(GridRows(Window, "dgrArticles").RowCount(), 2);
    RunAction(Window, "acRemove");
    RunAction(Window, "acConfirm");
    EXPECT_EQ(Joined("SELECT ID TEXT FROM ARTICLE WHERE IS_INVENTORISED = 'T'"),
              std::to_string(Tablets.ID()));
    EXPECT_EQ(InventoryStore(), csFreeSale);
}

TEST_F(FullInventory, IsCountedInItsWindow)
{
    Receive(Tablets, 30);
    Receive(Syrup, 4);
    Start();
    TInvProtocolForm Window;
    TDataSet& List = GridRows(Window, "dgrArticles");
    const auto AllFound = [&] {
        return QList{List.Value(0, "QUANTITY_FOUND").toInt(), List.Value(1, "QUANTITY_FOUND").toInt()};
    };

    Answers.Do([](TForm& Editor) {
        EXPECT_REFUSAL(TypeFound(Editor, "П1", "две"), "на намереното количество");
        EXPECT_REFUSAL(TypeFound(Editor, "П1", "-1"), "Количеството не може да е отрицателно");
        TypeFound(Editor, "П1", "2/5");
        RunAction(Editor, "acConfirm");
    });
    Scan(Window, "edSearch", Tablets.BARCODE1());
    EXPECT_EQ(AllFound(), (QList{25, 4}));

    const TMisplacedScans Scans;
    Answers.Do([this](TForm& Editor) { // the label of the next pack isn't a quantity
        Editor.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Editor));
        Answers.Click("OK");
        ScanAt(Editor, "00000024");
        EXPECT_THAT(Answers.Last(), testing::HasSubstr("не е въведен"));
        RunAction(Editor, "acConfirm");
    });
    Scan(Window, "edSearch", Tablets.BARCODE1());
    EXPECT_EQ(AllFound(), (QList{25, 4}));
    EXPECT_EQ(List["QUANTITY_FOUND_VISUAL"].AsString(), "2/5");
    EXPECT_EQ(Find<TGrid>(Window, "dgrArticles")->Cell(0, 0).Background, QColor(85, 255, 255));

    Window.show();
    TAtTheKeyboard::Return(Window);
    ASSERT_TRUE(List.Locate("ARTICLE_ID", Syrup.ID()));
    Answers.Do([](TForm& Editor) {
        TypeFound(Editor, "П1", "2");
        RunAction(Editor, "acConfirm");
    });
    auto* Grid = Find<TGrid>(Window, "dgrArticles");
    Grid->setFocus();
    TypeText(Grid, Tablets.BARCODE1());
    QTest::keyClick(Grid, Qt::Key_Return);
    EXPECT_EQ(AllFound(), (QList{20, 4})) << "a scan into the list counts its article, not the current one";

    RunAction(Window, "acRestore");
    EXPECT_EQ(AllFound(), (QList{30, 4}));
    EXPECT_EQ(Find<TGrid>(Window, "dgrArticles")->Cell(0, 0).Background, QColor(224, 224, 224));

    Find<TGrid>(Window, "dgrArticles")->selectAll();
    RunAction(Window, "acZeroSelected");
    EXPECT_EQ(AllFound(), (QList{0, 0}));
    Find<TGrid>(Window, "dgrArticles")->selectAll();
    RunAction(Window, "acRestoreSelected");
    EXPECT_EQ(AllFound(), (QList{30, 4}));

    Answers.Click("Yes");
    Answers.Click("OK");
    RunAction(Window, "acZeroAll");
    EXPECT_EQ(AllFound(), (QList{0, 0}));

    Answers.Do([](TForm& Editor) {
        TypeFound(Editor, "П1", "3");
        FinishInventory();
        RunAction(Editor, "acConfirm");
    });
    Answers.Click("OK");
    Scan(Window, "edSearch", "тусив");
    EXPECT_TRUE(Told("приключена от някои друг"));
    EXPECT_EQ(Window.ModalResult(), mrCancel);
    EXPECT_EQ(Differences(), "-30 -4");
    EXPECT_EQ(RowsOf("INVENTORY_TEMP"), 0);
}
