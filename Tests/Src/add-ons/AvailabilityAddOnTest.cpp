#include "Src/add-ons/AvailabilityAddOn.h"
#include "Platform/grid/Grid.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Src/sale/counter/Counter.h"

#include <QLabel>

class AvailabilityAtTheCounter : public TCounterTest {
protected:
    AvailabilityAtTheCounter()
    {
        SaleAddOns = {MakeAvailabilityAddOn};
        General.SetUseCentralAvailableArticlesInfo(true);
        General.SetCentralStorePharmID(900);
        Chain.Look([this](TSimulatedChain& Server) { Server.Stock = {{Syrup, 7}}; });
    }
    ~AvailabilityAtTheCounter() override { SaleAddOns.clear(); }

    TTestChain Chain;
};

TEST_F(AvailabilityAtTheCounter, TheLineTellsWhatTheStoreAndTheOthersHave)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        EXPECT_THAT(Told([&] { RunAction(Editor, "acCentralAvailableQuantitiesUpdate"); }),
                    Says("успешно актуализирани"));
        const QLabel* Mark = Find<QLabel>(Editor, "lblCentralStore");
        Scan(SyrupCode);
        EXPECT_TRUE(Mark->isVisible());

        // The mark doesn't cover another window that has come in front.
        QString Title;
        Return(Editor);
        RunAction(Editor, "acCheckAvailability");
        Answers.Do([&](TForm& Form) {
            Title = Form.windowTitle();
            Form.CloseWith(mrOk);
        });
        {
            TForm Payment("Плащане");
            Payment.show();
            Return(Payment);
            Rest();
            EXPECT_TRUE(Title.isEmpty());
        }
        Return(Editor);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !Title.isEmpty(); }));
        EXPECT_THAT(Title.toStdString(), testing::HasSubstr("Наличности - СИРОП"));

        Return(Editor);
        Type("1");
        Press(Qt::Key_Return);
        Scan(AspirinCode);
        EXPECT_FALSE(Mark->isVisible());

        // With an empty row, the question is about the selected line.
        Type("1");
        Press(Qt::Key_Return);
        auto* Ask = Find<TAction>(Editor, "acCheckAvailability");
        Ask->Renew();
        EXPECT_TRUE(Ask->isEnabled());
    });
}

TEST_F(AvailabilityAtTheCounter, WhoMayNotAskTheOthersStillSeesTheStore)
{
    Change("DELETE FROM LICENCE WHERE OBJECT_ID = :RIGHT_ID", {{"RIGHT_ID", raSeeChainStock}});
    LoadRightsCache(GetCurrentUserID());
    Sell([](TSaleEditDlgForm& Editor) {
        EXPECT_FALSE(Editor.findChild<TAction*>("acCheckAvailability"));
        EXPECT_TRUE(Editor.findChild<TAction*>("acCentralAvailableQuantitiesUpdate"));
    });
}

TEST_F(AvailabilityAtTheCounter, NobodyIsAskedOutsideAChain)
{
    General.WorkingMode.SetUseVirelan(false);
    Sell([](TSaleEditDlgForm& Editor) {
        EXPECT_FALSE(Editor.findChild<TAction*>("acCheckAvailability"));
        EXPECT_FALSE(Editor.findChild<TAction*>("acCentralAvailableQuantitiesUpdate"));
    });
}
