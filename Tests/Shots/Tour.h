#pragma once

#include "Tests/Peers/chain/ChainServer.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Peers/orders/OrderServer.h"
#include "Tests/Peers/partners/CardsFixture.h"
#include "Tests/Peers/partners/SharedListFixture.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Shots/Album.h"
#include "Tests/Shots/ByKeys.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Windows.h"

// A visitor who presses every button of every window that he comes to for the first time, chooses the first
// row of every lookup and the last document of every kind, agrees to nothing, and takes pictures: to look at
// after a change, in build/shots, and to notice the window that no longer opens.
class Shots : public TMainWindowTest, public QObject, protected TAtTheKeyboard {
protected:
    void SetUp() override;
    void TearDown() override;

    // Nothing may fail until the first window shows. In the windows refusals are to be expected, but no fault
    // of the program.
    void Run(const QString& Action);
    void VisitChildren();
    void Keep(QWidget& Window);
    void ListTwoPacks(TForm& Window); // in a window for packs in hand

    void WillEnter(const QStringList& Texts) { FEntries = Texts; } // in the next window, before its picture
    QHash<QString, std::function<void(TForm& Window)>> Steps;      // by the window's name, before its picture
    QHash<QString, int> Choices; // by the action of the menu: the ID to take in its lookup
    QString FileToChoose;
    QString AlsoConfirms; // the name of a window

private:
    static void ExpectLegible(const QWidget& Window);
    void BelongToChain();
    void HearFromMaker();
    void Visit(TForm& Window);
    void LookBack(TForm& Window);
    void PressEverything(TForm& Window);
    void GoOn(TForm& Window);
    bool eventFilter(QObject* Target, QEvent* Event) override;

    TCashDesk FDesk;
    std::optional<TTestGateway> FGateway;
    TOrderServer FDistributor;
    std::optional<TTestSharedList> FSharedList;
    TUpdateServer FMaker;
    TSimulatedChain FChain;
    std::optional<TTestProgrammes> FProgrammes;
    TKeysTour FKeys;
    const TAlbum FAlbum{testing::UnitTest::GetInstance()->current_test_info()->name()};
    QString FErrand; // the action of the menu that has led here
    QStringList FEntries;
    QString FPackToScan; // in the next window
    bool FIsInWindow = false;
    QSet<QString> FVisited, FPassed;
};
