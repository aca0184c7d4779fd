#include "Src/add-ons/RobotAddOn.h"
#include "Tests/Peers/partners/RobotServer.h"
#include "Tests/Src/sale/counter/Counter.h"

// The robot is shelf 2, with aspirin of the first lot and syrup. Shelf 1 is an ordinary one.
class RobotAtTheCounter : public TCounterTest {
protected:
    RobotAtTheCounter()
    {
        SaleAddOns = {MakeRobotAddOn};
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        AppOptions->SetGollmannDefaultDestNumber(3);
        General.SetGollmannLinkActive(true);
        General.SetGollmannLinkBaseURL(Robot.Address());
        General.SetGollmannLinkShelfs("2");
        PutIntoRobot({FirstLot, SyrupLot});
    }
    ~RobotAtTheCounter() override { SaleAddOns.clear(); }

    static void PutIntoRobot(const QList<int>& Lots)
    {
        for (const int Lot : Lots)
            Change("UPDATE DELIVERY_ITEM SET SHELF_ID = 2 WHERE ID = :ID", {{"ID", Lot}});
    }
    static void Enter(const QString& Code, const QString& Quantity)
    {
        Scan(Code);
        Scan(Quantity);
    }
    QList<TRobotServer::TOutput> Packs(std::initializer_list<std::pair<int, int>> Expected) const
    {
        QList<TRobotServer::TOutput> Outputs;
        for (const auto& [Article, Count] : Expected)
            Outputs.append({QByteArray::number(Article), Count, 3});
        return Outputs;
    }

    TRobotServer Robot;
};

TEST_F(RobotAtTheCounter, HandsOutTheWholePacksOfItsShelvesOnce)
{
    PutIntoRobot({SecondLot});
    General.SetGollmannLinkShelfs(" 2, A1,");
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Enter(SyrupCode, "2");
        Enter(AspirinCode, "3/10"); // ten tablets from the second lot
        Answers.CloseWith(mrOk);    // says that shelf A1 doesn't exist
        Answers.CloseWith(mrYes);
        Press(Qt::Key_F3);
        EXPECT_THAT(Answers.Seen().last(), Says(Format("%d, АСПИРИН ЗА ПРОБА, бр. позиции: 1", {Aspirin})));
        EXPECT_TRUE(Editor.isVisible() && Robot.Outputs().isEmpty());
        Return(Editor);
        Answers.CloseWith(mrNo);
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Robot.Outputs(), Packs({{Aspirin, 3}, {Syrup, 2}}));
    EXPECT_FALSE(Sell([](TSaleEditDlgForm&) { Press(Qt::Key_Escape); }, LastSale()));
    EXPECT_EQ(Robot.Outputs().size(), 2);
}

TEST_F(RobotAtTheCounter, TellsOfGoodsThatChangeAfterItHasServedThem)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Enter(SyrupCode, "2");
        const auto AddOn = MakeRobotAddOn(Editor);
        const auto Save = [&] { EXPECT_TRUE(AddOn->AfterSave()); };
        Save();
        Save();
        Enter(AspirinCode, "1");
        EXPECT_THAT(Told(Save), Says("Вземете добавените от него ръчно"));
        EXPECT_EQ(Robot.Outputs(), Packs({{Syrup, 2}}));
        RunAction(Editor, "acFinishWithTicket");
    }));
}

TEST_F(RobotAtTheCounter, WhatItMayHaveHandedOutIsNotOrderedAgainInSilence)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Enter(SyrupCode, "2");
        for (std::atomic<bool>* Fault : {&Robot.IsLosingAnswers, &Robot.IsMumbling}) {
            const auto AddOn = MakeRobotAddOn(Editor);
            const auto OrderAgain = [&] { return Told([&] { EXPECT_TRUE(AddOn->AfterSave()); }, mrNo); };
            const qsizetype Before = Robot.Outputs().size();
            Robot.IsEmpty = true;
            EXPECT_THAT(OrderAgain(), Says("Няма такива опаковки."));
            Robot.IsEmpty = false;
            *Fault = true;
            EXPECT_THAT(OrderAgain(), Says("Вземете опаковките от автомата ръчно."));
            *Fault = false;
            Robot.IsEmpty = true; // this doesn't tell whether it had carried out the first order
            Answers.CloseWith(mrYes);
            EXPECT_THAT(OrderAgain(), Says("Не е известно"));
            Robot.IsEmpty = false;
            EXPECT_THAT(OrderAgain(), Says("Не е известно"));
            EXPECT_EQ(Robot.Outputs().size(), Before + 1);
        }
        RunAction(Editor, "acFinishWithTicket");
    }));
}
