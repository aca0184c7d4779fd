#include "Src/stock/inventory/Inventory.h"
#include "Src/stock/quick-inventory/QuickInventoryForms.h"
#include "Src/stock/Stock.h"
#include "Tests/Src/stock/counting/Counting.h"

using QuickInventory = TCountingTest;

TEST_F(QuickInventory, MovesLotsAsTheyAreCountedAndEndsAsAProtocol)
{
    const int Short = Receive(Tablets, 30, dkFreeSale, "А"), Gone = Receive(Tablets, 10, dkConsignment, "Б");
    const int OfFund = Receive(Tablets, 7, dkNZOK, "В"), Uncounted = Receive(Syrup, 2);
    Answers.Do([](TForm& Start) {
        Find<QCheckBox>(Start, "cbxAllShelves")->click();
        RunAction(Start, "acConfirm");
        Find<QCheckBox>(Start, "cbxAllShelves")->click();
        RunAction(Start, "acConfirm");
    });
    Answers.Click("OK");
    StartQuickInventory();
    EXPECT_TRUE(Told("поне един рафт"));
    EXPECT_REFUSAL(StartQuickInventory(), "Протоколът е вече започнат");
    EXPECT_FALSE(StartInventory({Syrup.ID()}, csAll));

    TQuickCountForm Counting;
    for (const QString Found : {"2/8", "2/6"}) {
        Answers.Do([&](TForm& Editor) {
            TypeFound(Editor, "А", Found);
            TypeFound(Editor, "Б", "0");
            RunAction(Editor, "acConfirm");
        });
        Scan(Counting, "edSearch", Tablets.BARCODE1());
    }
    EXPECT_EQ(GridRows(Counting, "dgrLots").RowCount(), 2);
    Sell(Short, 1);

    Answers.Do([&](TForm& End) {
        TDataSet& Lots = GridRows(End, "dgrLots");
        const auto Listed = [&](int LotID) {
            return Lots.Locate("DELIVERY_ITEM_ID", LotID)
                       ? QList{Lots["QUANTITY_FOUND"].AsInteger(), Lots["QUANTITY_DELTA"].AsInteger()}
                       : QList<int>();
        };
        EXPECT_EQ(Listed(Short), (QList{25, -4}));
        EXPECT_EQ(Listed(Gone), (QList{0, -10}));
        EXPECT_EQ(Listed(OfFund), QList<int>());
        EXPECT_EQ(Listed(Uncounted), (QList{2, 0}));
        EXPECT_EQ(Find<TGrid>(End, "dgrLots")->Cell(Lots.Row(), 0).Background, QColor(166, 202, 240));
        RunAction(End, "acConfirm");
    });
    Answers.Click("Yes");
    Answers.Click("OK");
    EndQuickInventory();
    EXPECT_EQ(Differences(), "-4 -10") << "the counts of a day have one line";
    EXPECT_FALSE(Inventorisation.IsImmediateActive());
    EXPECT_REFUSAL(EndQuickInventory(), "Няма започнат протокол за инвентаризация");
}

TEST_F(QuickInventory, AsksAgainAboutALotThatWasSoldFromMeanwhile)
{
    const int Typed = Receive(Tablets, 30, dkFreeSale, "А"),
              Untouched = Receive(Tablets, 10, dkFreeSale, "Б");
    OpenQuickInventory({.Groups = {QString::number(Tablets.GROUP_ID()) + "1"}});
    EXPECT_FALSE(IsOnCountedShelves(Tablets.ID()));
    TQuickCount Count(Tablets.ID());
    Parcel(Count, "А").Found = 20;
    Sell(Typed, 5);
    Sell(Untouched, 5);
    EXPECT_REFUSAL(Count.Save(), "Междувременно количеството е променено");
    EXPECT_EQ(Left(Typed), 25);

    Count.Save();
    EXPECT_EQ(Left(Typed), 20);
    EXPECT_EQ(Left(Untouched), 5);

    const QDateTime Counted = GetQueryValue("SELECT MAX(COUNTED_AT) FROM INV_COR_ITEM").toDateTime();
    FinishQuickInventory(QuickInventoryID());
    EXPECT_EQ(GetQueryValue("SELECT MAX(MOVED_AT) FROM STOCK_MOVE WHERE LOT_ID = :LOT AND SOURCE = 3",
                            {{"LOT", Typed}}),
              Counted)
        << "stock moves when it is counted, not when the protocol ends";
    Parcel(Count, "А").Found = 1;
    EXPECT_REFUSAL(Count.Save(), "Инвентаризацията е приключена от някои");
}

TEST_F(QuickInventory, AsksAgainWhereSomebodyElseHasCountedMeanwhile)
{
    const int Lot = Receive(Tablets, 5, dkFreeSale, "А");
    OpenQuickInventory({});
    TQuickCount Here(Tablets.ID()), Elsewhere(Tablets.ID());
    Parcel(Elsewhere, "А").Found = 3;
    Elsewhere.Save();
    EXPECT_REFUSAL(Here.Save(), "Междувременно количеството е променено")
        << "his untouched five are no three";
    EXPECT_EQ(std::pair(Parcel(Here, "А").Found, Parcel(Here, "А").Left), std::pair(5, 3));
    Here.Save();
    EXPECT_EQ(Left(Lot), 5);
}
