#include "Src/add-ons/PartnerOrderAddOn.h"
#include "Src/chain/orders/PartnerOrderSale.h"
#include "Src/special-sales/SpecialSales.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Src/sale/counter/Counter.h"

// A partner has ordered two packs of aspirin and a syrup, for a patient whom nobody here knows.
class PartnerOrderAtTheCounter : public TCounterTest {
protected:
    PartnerOrderAtTheCounter()
    {
        SaleAddOns = {MakePartnerOrderAddOn};
        Chain.Look([this](TSimulatedChain& Server) {
            Server.PartnerOrders = {{501, {{{Aspirin, 2}, {Syrup, 1}}}}};
        });
    }
    ~PartnerOrderAtTheCounter() override { SaleAddOns.clear(); }

    // Opens the order and chooses these articles, each in the ordered quantity or with that many packs.
    std::unique_ptr<TSaleSource> Choose(const QList<int>& Articles, const QString& Packs = {})
    {
        Answers.Do([=, this](TForm& Order) {
            TDataSet& Items = GridRows(Order);
            for (const int Article : Articles) {
                ASSERT_TRUE(Items.Locate("ARTICLE_ID", Article));
                EnterCell(Items, Items.Row(), "IS_MARKED", "T");
                if (!Packs.isEmpty())
                    EnterCell(Items, Items.Row(), "GIVEN_PACK_QUANTITY", Packs);
            }
            Answers.CloseWith(mrNo); // whether to add a new customer
            RunAction(Order, "acOk");
        });
        return ServePartnerOrder(501);
    }
    bool SellOrder(std::unique_ptr<TSaleSource> Source,
                   const std::function<void(TSaleEditDlgForm& Editor)>& Work)
    {
        EXPECT_TRUE(Source && CheckN18DeviceBeforeSale());
        TSaleEditDlgForm Editor;
        Editor.SetSource(std::move(Source));
        Answers.Do([&](TForm&) {
            Rest();
            Work(Editor);
        });
        return Editor.Execute();
    }
    // Opens an order that can't be sold, and answers the reason.
    QString WhyClosed()
    {
        Answers.CloseWith(mrOk);
        Answers.Do([](TForm& Order) {
            EXPECT_TRUE(QTest::qWaitFor([&] { return Rest(), !Find<TAction>(Order, "acOk")->isEnabled(); }));
            EXPECT_FALSE(Find<TAction>(Order, "acReject")->isEnabled());
            Order.CloseWith(mrCancel);
        });
        EXPECT_FALSE(ServePartnerOrder(501));
        return Answers.Seen().join('|');
    }
    TSimulatedChain::TPartnerOrder Order()
    {
        return Chain.Look([](TSimulatedChain& Server) { return Server.PartnerOrders[501]; });
    }

    TTestChain Chain;
};

TEST_F(PartnerOrderAtTheCounter, IsSoldInPartAndOnlyOnce)
{
    auto Source = Choose({Aspirin}), Same = Choose({Aspirin, Syrup});
    EXPECT_TRUE(SellOrder(std::move(Source), [&](TSaleEditDlgForm& Editor) {
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(8));
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(std::pair(Order().Status, Order().SaleID), std::pair(2, LastSale()));
    EXPECT_THAT(WhyClosed(), Says("Изпълнена частично"));

    // Another workstation has had the order open since before, and the chain has forgotten that it was sold.
    Chain.Look([](TSimulatedChain& Server) { Server.PartnerOrders[501].Status = 0; });
    EXPECT_FALSE(SellOrder(std::move(Same), [&](TSaleEditDlgForm& Editor) {
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(16.5));
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("вече е продадена"));
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acClose");
    }));
    EXPECT_EQ(NewSales(), 1);
}

TEST_F(PartnerOrderAtTheCounter, IsSoldInPartWhereFewerPacksWereGranted)
{
    for (const bool IsReportedLater : {false, true}) {
        Change("DELETE FROM PARTNER_SALE");
        Chain.Look([](TSimulatedChain& Server) { Server.PartnerOrders[501].Status = 0; });
        EXPECT_TRUE(SellOrder(Choose({Aspirin, Syrup}, "1"), [&](TSaleEditDlgForm&) {
            if (!IsReportedLater)
                return Press(Qt::Key_F3);
            Chain.Fault = TSimulatedChain::EFault::Dead;
            Told([] { Press(Qt::Key_F3); });
        }));
        Chain.Fault = TSimulatedChain::EFault::None;
        if (IsReportedLater)
            WhyClosed();
        EXPECT_EQ(Order().Status, 2);
    }
}

TEST_F(PartnerOrderAtTheCounter, IsReportedAgainOnlyWhereTheReportWasLost)
{
    EXPECT_TRUE(SellOrder(Choose({Aspirin, Syrup}), [&](TSaleEditDlgForm& Editor) {
        Chain.OnAsked = [this] {
            if (Chain.Asked.last().startsWith("registerPartnerOrderSale"))
                Chain.Fault = TSimulatedChain::EFault::Lost;
        };
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("Грешка при регистриране на продажба"));
        EXPECT_TRUE(Editor.isVisible());
        Chain.OnAsked = {};
        Chain.Fault = TSimulatedChain::EFault::None;
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Order().Status, 1);
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(PartnerOrderAtTheCounter, IsReportedWithItsWindowWhereTheChainWasSilent)
{
    EXPECT_TRUE(SellOrder(Choose({Aspirin, Syrup}), [&](TSaleEditDlgForm&) {
        Chain.Fault = TSimulatedChain::EFault::Dead;
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("По-късно отворете заявката"));
    }));
    EXPECT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Order().Status, 0);
    Chain.Fault = TSimulatedChain::EFault::None;
    EXPECT_THAT(WhyClosed(), Says("вече е продадена"));
    EXPECT_EQ(std::pair(Order().Status, Order().SaleID), std::pair(1, LastSale()));
}

TEST_F(PartnerOrderAtTheCounter, IsNotSoldOnceItWasRefused)
{
    EXPECT_FALSE(SellOrder(Choose({Aspirin}), [&](TSaleEditDlgForm& Editor) {
        Chain.Look([](TSimulatedChain& Server) { Server.PartnerOrders[501].Status = 3; });
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("Отказана"));
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acClose");
    }));
    EXPECT_EQ(NewSales(), 0);
}

TEST_F(PartnerOrderAtTheCounter, IsFreeAgainWhenItsSaleIsGivenUp)
{
    SellOrder(Choose({Aspirin}), [&](TSaleEditDlgForm& Editor) {
        Desk.PullOutWhen([](const TTill& Till) { return Till.IsFiscal() && Till.Items() > 0; });
        Answers.CloseWith(mrOk);
        Press(Qt::Key_F3);
        Desk.PlugIn();
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acClose");
    });
    EXPECT_GT(LastSale(), LastOldSale) << "it was stored";
    EXPECT_EQ(NewSales(), 0);
    EXPECT_EQ(Order().Status, 0);
    EXPECT_TRUE(SellOrder(Choose({Aspirin}), [&](TSaleEditDlgForm&) { Press(Qt::Key_F3); }));
    EXPECT_EQ(Order().Status, 2);
}

TEST_F(PartnerOrderAtTheCounter, OutlivesACrash)
{
    N18Mode = false;
    const QString Kept = RecoveryFile(RetailRecoveryFileName);
    SellOrder(Choose({Aspirin, Syrup}), [&](TSaleEditDlgForm& Editor) {
        TAutoRecover::SaveNow(Editor.Document());
        EXPECT_TRUE(QFile::copy(Kept, Kept + "~"));
        Answers.CloseWith(mrNo);
        RunAction(Editor, "acClose");
    });
    ASSERT_TRUE(QFile::rename(Kept + "~", Kept));
    TSaleEditDlgForm Resumed;
    Resumed.LoadAutoRecover();
    Answers.Do([](TForm&) {
        Rest();
        Press(Qt::Key_F3);
    });
    EXPECT_TRUE(Resumed.Execute());
    EXPECT_EQ(Order().SaleID, LastSale()) << "though nobody knows any more what was ordered";
    EXPECT_THAT(WhyClosed(), Says("вече е продадена"));
    EXPECT_EQ(Order().Status, 1);
}

TEST_F(PartnerOrderAtTheCounter, IsAWholesalersSaleToItsPatient)
{
    const QScopedValueRollback Hooks(SalesListHooks);
    ConnectSpecialSales();
    GeneralOptions->SetWholeSalerMode(true);
    const int Patient = There("SELECT MIN(ID) FROM PATIENT WHERE ID > 1").toInt();
    Change("UPDATE PATIENT SET EGN = '8001010008' WHERE ID = :ID", {{"ID", Patient}});
    Answers.Do([](TForm& Order) {
        RunAction(Order, "acSelectAll");
        RunAction(Order, "acOk");
    });
    std::unique_ptr<TSaleSource> Source = ServePartnerOrder(501);
    Answers.Do([](TForm& Editor) {
        EXPECT_EQ(Editor.objectName(), "WholeSaleEditDlgForm");
        Rest();
        Press(Qt::Key_F3);
    });
    Answers.CloseWith(mrOk); // the window that finishes the order
    OpenDirectSaleEditorFor(std::move(Source));
    EXPECT_EQ(There("SELECT CUSTOMER_ID FROM SALE WHERE ID = (SELECT MAX(ID) FROM SALE)"), Patient);
    EXPECT_EQ(std::pair(Order().Status, Order().SaleID), std::pair(1, LastSale()));
}
