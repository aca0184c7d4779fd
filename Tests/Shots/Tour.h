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

// A visitor who presses every button in every window that he sees for the first time. He chooses the first
// row of each lookup and the last document of each kind, and agrees to nothing. He takes pictures into
// build/shots, to be looked at after a change. A window that no longer opens fails the test.
class Shots : public TMainWindowTest, public QObject, protected TAtTheKeyboard {
protected:
    void SetUp() override;
    void TearDown() override;

    // Runs an action of the menu. Nothing may fail until the first window is shown. After that, refusals are
    // normal, but faults of the program aren't.
    void Run(const QString& Action);
    void VisitChildren();
    void Keep(QWidget& Window);
    void ListTwoPacks(TForm& Window); // scans two packs in a window for packs at hand

    void WillEnter(const QStringList& Texts) { FEntries = Texts; } // in the next window, before its picture
    QHash<QString, std::function<void(TForm& Window)>> Steps;      // by the window's name, before its picture
    QHash<QString, int> Choices; // the IDs to take in lookups, by the action of the menu
    QString FileToChoose;
    QString AlsoConfirms; // the name of a further window to be confirmed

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
    QString FPackToScan; // to be scanned in the next window
    bool FIsInWindow = false;
    QSet<QString> FVisited, FPassed;
};
