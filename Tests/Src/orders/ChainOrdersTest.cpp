#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/chain/CentralStoreGoods.h"
#include "Src/orders/chain/ChainAddOns.h"
#include "Src/orders/chain/OrderForSite.h"
#include "Src/orders/chain/SiteStock.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Src/orders/NewOrder.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/Windows.h"

namespace {

TEST(ChainStock, IsSharedOutInWholePacks)
{
    struct {
        const char* Case;
        int Wanted;
        QList<double> Left;
        QList<int> Ordered, Expected;
    } Cases[] = {
        {"from the first on", 10, {4, 3, 20}, {0, 0, 0}, {4, 3, 3}},
        {"no half packs", 10, {4.9, 0.9, 3}, {0, 0, 0}, {4, 0, 3}},
        {"beside what is ordered already", 10, {4, 3, 20}, {0, 0, 5}, {4, 1, 5}},
        {"more to who has something already", 10, {4, 20}, {2, 2}, {4, 6}},
        {"enough is ordered", 5, {4, 3, 20}, {0, 0, 7}, {0, 0, 7}},
    };
    for (const auto& Case : Cases) {
        TSiteStocks Stocks;
        for (int At = 0; At < Case.Left.size(); ++At) {
            TSiteStock& Stock = Stocks.Add();
            Stock.Left = Case.Left[At];
            Stock.Order(Case.Ordered[At]);
        }
        Stocks.Distribute(Case.Wanted);
        for (int At = 0; At < Case.Left.size(); ++At)
            EXPECT_EQ(Stocks[At].Ordered, Case.Expected[At]) << Case.Case << ' ' << At;
    }
    TSiteStocks Typed;
    Typed.Add().Left = 5.5;
    for (const auto& [Packs, Expected] : {std::pair(2.7, 2), {9, 5}, {-1, 0}}) {
        Typed.SetValue(0, "QUANTITY_ORDERED_PACKS", Packs);
        EXPECT_EQ(Typed[0].Ordered, Expected) << Packs;
    }
}

TEST(ChainStock, TheCentralStoreGivesWhatItHas)
{
    struct {
        int Ordered, FromStore, MeasuresInPack;
        double InStore;
        int Left, Moved;
    } Cases[] = {{10, 2, 1, 6.7, 6, 6},
                 {10, 2, 1, 2, 10, 2},
                 {3, 0, 1, 6, 0, 3},
                 {5, 0, 2, 9, 1, 2},
                 {5, 0, 1, 0.9, 5, 0}};
    for (const auto& Case : Cases) {
        TOrderLine Line;
        Line.Ordered = Case.Ordered;
        Line.FromStore = Case.FromStore;
        Line.Article.MeasuresInPack = Case.MeasuresInPack;
        MoveToStore(Line, Case.InStore);
        EXPECT_EQ(std::pair(Line.Ordered, Line.FromStore), std::pair(Case.Left, Case.Moved)) << Case.InStore;
    }
}

// A supplier's order in a pharmacy whose chain has a central store (17) and another site (18).
class ChainOrders : public TOpenPharmacyTest {
protected:
    ChainOrders()
    {
        AppOptions->SetBackupDir(Folder.path());
        GeneralOptions->SetEnableCentralStoreQuantityInOrders(true);
        GeneralOptions->SetEnableCentralStoreOrderClient(true);
        GeneralOptions->SetCentralStorePharmID(17);
        OrderAddOns = ChainOrderAddOns();
    }
    ~ChainOrders() override
    {
        OrderAddOns.clear();
        EXPECT_EQ(Remembered.Told.join('\n'), "");
    }

    std::unique_ptr<TOrderForm> Open()
    {
        auto Form = OpenNewOrder(Answers);
        Form->Add({{.ArticleID = 2, .Quantity = 3}, {.ArticleID = Tablets, .Quantity = 10}},
                  ERepeated::Refuse);
        return Form;
    }
    void SetStock(const QMap<int, int>& Stock)
    {
        Chain.Look([&](TSimulatedChain& Server) { Server.Stock = Stock; });
    }
    QList<TSimulatedChain::TOrder> Received()
    {
        return Chain.Look([](TSimulatedChain& Server) { return Server.Orders.values(); });
    }
    int Stored(int ArticleID)
    {
        return There(QString("SELECT SUM(QUANTITY_ORDERED) FROM DELIVERY_ORDER_ITEM WHERE ARTICLE_ID = %1 "
                             "AND DELIVERY_ORDER_ID = (SELECT MAX(ID) FROM DELIVERY_ORDER)")
                         .arg(ArticleID))
            .toInt();
    }
    void GiveRemark(const QString& Text)
    {
        Answers.Do([=](TForm& Remark) {
            Find<QLineEdit>(Remark, "edValue")->setText(Text);
            QTest::keyClick(Find<QLineEdit>(Remark, "edValue"), Qt::Key_Return);
        });
    }
    static void GiveUp(TOrderForm& Form, TAnswers& Answers)
    {
        Answers.Click("Yes");
        RunAction(Form, "acCancel");
    }

    TTestChain Chain;
    TSettingsFolder Remembered;
    const QTemporaryDir Folder;
    const int Tablets =
        There("SELECT FIRST 1 ARTICLE_ID FROM MEASURE WHERE IS_ATOMIC = 'T' AND FACTOR = 20").toInt();
};

TEST_F(ChainOrders, GoToTheCentralStoreOnce)
{
    SetStock({{2, 8}, {Tablets, 4}}); // in packs; Tablets have half a pack more
    const auto Form = Open();
    RunAction(*Form, "acCheckCentralStoreQuantities");
    EXPECT_EQ(Form->Lines()[1].More["CENTRAL_STORE_PACK_QUANTITY"].toDouble(), 4.5);
    RunAction(*Form, "acTransferToCentralStoreOrdered");
    EXPECT_EQ(Form->Lines()[0].Ordered, 0);
    EXPECT_EQ(Form->Lines()[1].Ordered, 6);

    // The order can't be stored while some of it is for the
    // central store. The user can get the quantities back.
    Answers.Click("No");
    RunAction(*Form, "acOk");
    EXPECT_EQ(Form->Lines()[0].Ordered, 3);
    EXPECT_EQ(Form->Lines()[1].Ordered, 10);
    RunAction(*Form, "acTransferToCentralStoreOrdered");

    GiveRemark("");
    Chain.OnAsked = [this] {
        const bool IsOrder = Chain.Asked.last().startsWith("order/");
        Chain.Fault = IsOrder ? TSimulatedChain::EFault::Lost : TSimulatedChain::EFault::None;
    };
    RunAction(*Form, "acSendCentralStoreOrder");
    EXPECT_THAT(Remembered.Told.takeLast().toStdString(), testing::HasSubstr("са получени:\r\n№ "));
    EXPECT_EQ(Form->Lines()[1].FromStore, 4);
    Chain.OnAsked = {};
    Chain.Fault = TSimulatedChain::EFault::None;
    Chain.Look([](TSimulatedChain& Server) { Server.Orders.clear(); });

    GiveRemark("бързо");
    Answers.Click("OK");
    RunAction(*Form, "acSendCentralStoreOrder");
    ASSERT_EQ(Received().size(), 1);
    EXPECT_EQ(Received()[0].Store, 17);
    EXPECT_EQ(Received()[0].Remark, "бързо");
    EXPECT_EQ(Received()[0].Quantities, (QMap<int, int>{{2, 3}, {Tablets, 4}}));
    EXPECT_EQ(Stored(Tablets), 4 * 20);
    ASSERT_EQ(Form->Lines().Count(), 1);
    EXPECT_EQ(Form->Lines()[0].Wanted(), 6);
    RunAction(*Form, "acSendCentralStoreOrder");
    EXPECT_EQ(Remembered.Told.takeLast(), "Няма указани позиции за заявяване към Централен склад!");
    RunAction(*Form, "acOk");
    EXPECT_EQ(Stored(Tablets), 6 * 20);
}

TEST_F(ChainOrders, AnUnfinishedOneKeepsWhatTheStoreShallGive)
{
    SetStock({{2, 8}, {Tablets, 4}});
    auto Form = Open();
    RunAction(*Form, "acCheckCentralStoreQuantities");
    RunAction(*Form, "acTransferToCentralStoreOrdered");
    Answers.Click("Yes");
    RunAction(*Form, "acClose");
    Form.reset();
    Answers.Click("Yes");
    TOrderForm Again;
    ASSERT_TRUE(Again.OpenOrder());
    EXPECT_EQ(Again.Lines()[0].Ordered, 3);
    EXPECT_EQ(Again.Lines()[1].Ordered, 10);
    GiveUp(Again, Answers);
}

TEST_F(ChainOrders, AreSharedOutToTheOtherSites)
{
    SetStock({{2, 0}, {Tablets, 7 * 20 + 1}}); // at each site
    auto Form = Open();
    Form->GoTo(Form->Lines()[1]);
    RunAction(*Form, "acRefreshAllChainOrderData");
    const int Asked = Chain.Look([](TSimulatedChain& Server) { return Server.Asked.size(); });
    RunAction(*Form, "acRefreshAllChainOrderData"); // asks nothing, since all lines have their data
    EXPECT_EQ(Chain.Look([](TSimulatedChain& Server) { return Server.Asked.size(); }), Asked);
    RunAction(*Form, "acAutoDistributeAllChainOrderQuantities");
    EXPECT_EQ(Form->Lines()[1].More["CHAIN_ORDER_QNT_ORDERED"].toDouble(), 10);
    EXPECT_EQ(Form->Lines()[0].More["CHAIN_ORDER_QNT_ORDERED"].toDouble(), 0);

    Answers.Do([this](TForm& Sites) {
        EXPECT_EQ(Find<QComboBox>(Sites, "cbxPharmacies")->count(), 2);
        GiveRemark("");
        Answers.Click("OK");
        RunAction(Sites, "acSend");
        EXPECT_EQ(Find<QComboBox>(Sites, "cbxPharmacies")->currentText(), "Аптека 18");
        RunAction(Sites, "acClose");
    });
    RunAction(*Form, "acSendChainOrders");
    ASSERT_EQ(Received().size(), 1);
    EXPECT_EQ(Received()[0].Quantities, (QMap<int, int>{{Tablets, 7}}));
    EXPECT_EQ(Stored(Tablets), 7 * 20);
    EXPECT_EQ(Form->Lines()[1].Ordered, 3);
    EXPECT_EQ(Form->Lines()[1].More["CHAIN_ORDER_QNT_ORDERED"].toDouble(), 3);

    Answers.Do([this](TForm& Sites) {
        GiveRemark("");
        Answers.Click("OK");
        RunAction(Sites, "acSend"); // the window closes with the last order
    });
    RunAction(*Form, "acSendChainOrders");
    EXPECT_EQ(Received().size(), 2);
    EXPECT_EQ(Form->Lines().Count(), 1);
    GiveUp(*Form, Answers);
    Form.reset();
    EXPECT_EQ(RowsOf("ORDER_CHAIN_INFO"), 0);
}

} // namespace
