#include "Library/messages/WaitForm.h"
#include "Platform/grid/Grid.h"
#include "Src/main-window/Notices.h"
#include "Src/settings/SettingsNews.h"
#include "Src/shared-ui/messages/PopupMessage.h"
#include "Tests/Src/main-window/MainWindow.h"

#include <QMenu>
#include <QTest>
#include <QTimer>
#include <QToolButton>

using MainWindowEvents = TMainWindowTest;

TEST_F(MainWindowEvents, OfAnotherWorkstationMarkThePanelAndRefreshTheWindows)
{
    StartAs("Мария Петрова", "maria");
    Main->Actions().Find("acNomArticleGroups")->Execute();
    TDataSet* Groups = Find<TGrid>(*Main->Children().first(), "dgrGroups")->DataSet();
    const int Rows = Groups->RowCount();
    Execute(Pharmacy.Transaction(),
            "INSERT INTO ARTICLE_GROUP (ID, NAME) VALUES (NEXT VALUE FOR ARTICLE_GROUP_ID, 'Я')");
    Post("INV_START");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Groups->RowCount() == Rows + 1; }));
    EXPECT_EQ(Panel("panInventory"), "Инвентаризация");
    Post("INV_END");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Panel("panInventory").isEmpty(); }));
}

TEST_F(MainWindowEvents, BringNewSettingsAndTheEndOfADismissedUser)
{
    StartAs("Елена Димитрова", "elena");
    Execute(Pharmacy.Transaction(), "UPDATE COMPANY_DATA SET SALE_STANDARD_DISCOUNT = 3");
    Post("SETTINGS");
    EXPECT_TRUE(QTest::qWaitFor([] { return GeneralOptions->SALE_STANDARD_DISCOUNT() == 3; }));

    Execute(Pharmacy.Transaction(), "UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID = 200");
    Answers.Click("OK");
    Answers.Click("acCancel"); // closes the login
    Post("SETTINGS");
    EXPECT_TRUE(QTest::qWaitFor([] { return GetCurrentUserID() < 0; }));
}

TEST_F(MainWindowEvents, ATakenRightClosesTheWindowsThatItHasOpened)
{
    StartAs("Елена Димитрова", "elena");
    const QStringList Names = {"OrderForm", "WSAutomaticOrderForm3", "ShelfNomForm", "ChangeSalePricesForm"};
    for (const QString& Name : Names) {
        auto* Window = new TForm(Name);
        Window->setObjectName(Name);
        Main->ShowMDIChild(Window);
    }
    Execute(Pharmacy.Transaction(), "UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID IN (2130, 2190)");
    Post("SETTINGS");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Main->Children().size() == 2; }));
    EXPECT_TRUE(Main->FindMDIChildByName("ChangeSalePricesForm"))
        << "she never had its line: it came by another road";
}

TEST_F(MainWindowEvents, ARightThatEndsByItsPeriodNeedsNone)
{
    StartAs("Елена Димитрова", "elena");
    Execute(Pharmacy.Transaction(),
            "UPDATE LICENCE SET PERIOD_END = DATEADD(2 SECOND TO LOCALTIMESTAMP) WHERE OBJECT_ID = 200");
    Post("SETTINGS");
    Answers.Click("OK");
    Answers.Click("acCancel"); // closes the login
    EXPECT_TRUE(QTest::qWaitFor([] { return GetCurrentUserID() < 0; }, 20000));
}

TEST_F(MainWindowEvents, ALostConnectionIsNoDismissal)
{
    StartAs("Елена Димитрова", "elena");
    Main->ShowMDIChild(new TForm("Списък"));
    Execute(Pharmacy.Transaction(),
            "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID <> CURRENT_CONNECTION");
    Pharmacy.Transaction().Commit();
    Answers.Click("Retry");
    Guarded([this] { Main->HandleDatabaseEvent(SettingsEvent); });
    EXPECT_GT(GetCurrentUserID(), 0);
    EXPECT_EQ(Main->Children().size(), 1);

    Execute(Pharmacy.Transaction(), "UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID = 200");
    Pharmacy.Transaction().Commit();
    Answers.Click("OK");
    Answers.Click("acCancel"); // closes the login
    EXPECT_TRUE(QTest::qWaitFor([] { return GetCurrentUserID() < 0; }))
        << "what was missed counts when it is back";
}

TEST_F(MainWindowEvents, CloseWhatIsForbiddenNowWhenNoActionNeedsItThoughASaleHasReadThemFirst)
{
    StartAs("Мария Петрова", "maria");
    Main->Actions().Find("acNomArticleGroups")->Execute();
    Execute(Pharmacy.Transaction(),
            "UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID IN (205, 2500, 2502)");
    const auto SellOneAfterTheOther = [this] {
        Post("SETTINGS");
        EXPECT_TRUE(QTest::qWaitFor([] { return TakeNewSettings(); }));
        QTest::qWait(1200);
        EXPECT_EQ(Main->Children().size(), 1);
    };
    TAction("acSell", "", "", SellOneAfterTheOther, &*Main).Execute();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Main->Children().isEmpty(); }));
}

TEST_F(MainWindowEvents, AreOfNoInterestBeforeTheLogin)
{
    StartAs("Мария Петрова", "maria");
    SetCurrentUser(-1);
    Main->HandleDatabaseEvent("IMED_INV_START");
    Main->HandleDatabaseEvent("VERMAK_START");
    EXPECT_EQ(Panel("panInventory") + Panel("panChainFeed"), "");
}

TEST_F(MainWindowEvents, LongWorkLeavesTheFocusWhereItWas)
{
    StartAs("Мария Петрова", "maria");
    QApplication::setActiveWindow(&*Main);
    Main->Actions().Find("acNomArticleGroups")->Execute();
    const QWidget* Focus = QApplication::focusWidget();
    ASSERT_TRUE(Focus);
    Main->BeginProgress("Архивиране ...");
    Main->EndProgress();
    EXPECT_EQ(QApplication::focusWidget(), Focus);
}

TEST_F(MainWindowEvents, CountOrdersUntilTheyAreSeen)
{
    AppOptions->AdvancedOptions()->SetEnablePartnerOrdersNotifications(true);
    StartAs("Мария Петрова", "maria");
    TAction* Partners = Main->Actions().Find("acPartnerOrder");
    const TAction* Pharmacies = Main->Actions().Find("acPharmacyOrders");
    for (const char* Event : {"PARTNER_ORDER", "PARTNER_ORDER", "QRN_RECEIVED"})
        Main->HandleDatabaseEvent(Event);
    EXPECT_EQ(Partners->iconText(), "Партньори (2)");
    EXPECT_FALSE(Pharmacies->isVisible()) << "this pharmacy is no central store";
    GeneralOptions->SetQuantityCheckServicePort("1"); // a program of ./run may listen at the usual one
    Answers.Click("OK"); // the chain's server doesn't answer, and isn't asked again
    Partners->Execute();
    EXPECT_EQ(Partners->iconText(), "Партньори");

    auto* Notices = Main->findChild<TNotices*>();
    const TAction* News = Main->Actions().Find("acNews");
    for (const auto& [Count, Text] :
         {std::pair(150, "Новини (100+)"), {100, "Новини (100)"}, {0, "Новини"}}) {
        Notices->SetNewsInfo(Count, false, {});
        EXPECT_EQ(News->iconText(), Text);
    }
    const QImage Usual = News->icon().pixmap(24).toImage();
    Notices->SetNewsInfo(1, true, {});
    EXPECT_NE(News->icon().pixmap(24).toImage(), Usual) << "important ones have a picture of their own";
    Main->Actions().Find("acNews")->Execute();
    EXPECT_EQ(News->icon().pixmap(24).toImage(), Usual);
}

TEST_F(MainWindowEvents, AnUpdateClosesTheProgramUnlessTheUserObjects)
{
    StartAs("Мария Петрова", "maria");
    const auto Note = [] {
        TPopupFrm* Found = nullptr;
        for (QWidget* Window : QApplication::topLevelWidgets())
            if (auto* Popup = qobject_cast<TPopupFrm*>(Window); Popup && Popup->isVisible())
                Found = Popup;
        return Found;
    };
    auto* Request = Main->findChild<TUpdateRequest*>();
    EXPECT_EQ(Request->tmrCloseTVN2.interval(), 30000);
    Post("TVN2_UPDATE");
    ASSERT_TRUE(QTest::qWaitFor([&] { return Note() != nullptr; }));
    Find<QToolButton>(*Note(), "btnClose")->click();
    Request->tmrCloseTVN2.setInterval(50); // would end the program soon if it still ran
    QTest::qWait(100);
    EXPECT_TRUE(Main->isVisible());

    {
        TDVExecWaitForm Wait("Обработка...");
        Wait.Show();
        Main->HandleDatabaseEvent("TVN2_UPDATE");
        QTest::qWait(100);
        EXPECT_TRUE(Wait.isVisible() && Main->isVisible()) << "work that is under way ends first";
    }
    EXPECT_TRUE(Note()) << "it outlives the window that was in front";
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Main->isVisible(); }));
    EXPECT_EQ(There("SELECT COUNT(LOGOUT_TIME) FROM LOGIN_STATS WHERE RN = 'ED1'"), 1);
}

// Until a wait has lasted for a moment, no window tells of it.
TEST_F(MainWindowEvents, AnUpdateLeavesAWindowWhoseWorkWaitsForAServer)
{
    StartAs("Мария Петрова", "maria");
    const QPointer Window = new TForm("Списък");
    Main->ShowMDIChild(Window);
    bool IsThere = false;
    QTimer::singleShot(0, Window, [&] {
        QTimer::singleShot(0, Main->findChild<TUpdateRequest*>(), &TUpdateRequest::CloseNow);
        QTest::qWait(100);
        IsThere = Window;
    });
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Main->isVisible(); }));
    EXPECT_TRUE(IsThere);
}

TEST_F(MainWindowEvents, AMenuThatWasLeftOpenHoldsUpNoUpdate)
{
    StartAs("Мария Петрова", "maria");
    QMenu Menu;
    Menu.addAction("Обнови");
    bool IsHeldUp = false;
    QTimer::singleShot(3000, &Menu, [&] {
        IsHeldUp = true;
        Menu.close();
    });
    QTimer::singleShot(0, &Menu, [&] {
        QTimer::singleShot(0, Main->findChild<TUpdateRequest*>(), &TUpdateRequest::CloseNow);
        Menu.exec();
    });
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Main->isVisible(); }));
    EXPECT_FALSE(IsHeldUp);
}

TEST_F(MainWindowEvents, QuickAccessOffersOnlyTheTabInFront)
{
    StartAs("Мария Петрова", "maria");
    QApplication::setActiveWindow(&*Main);
    Main->Actions().Find("acNomArticles")->Execute();
    Main->Actions().Find("acNomShelf")->Execute();
    Answers.Do([](TForm& Form) {
        TDataSet& Rows = *Find<TGrid>(Form, "dgrRecords")->DataSet();
        QStringList Offered;
        for (int Row = 0; Row < Rows.RowCount(); ++Row)
            Offered += Rows.Value(Row, "NAME").toString();
        EXPECT_EQ(Offered.filter("Изтрий").join('|'), "Рафтове / Изтрий");
        Form.close();
    });
    Main->ShowShortcuts();
}
