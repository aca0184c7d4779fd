#include "Src/core/Inventorisation.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Tests/Src/main-window/MainWindow.h"

#include <QMenuBar>
#include <QTest>
#include <QToolBar>
#include <QToolButton>

#include <set>

namespace {

using TNames = std::set<std::string>; // unlike QSet, a failing test can print it

TNames operator+(TNames Some, TNames Others)
{
    Some.merge(Others);
    return Some;
}

// The actions that the user's rights allow, even those
// without a window yet. Notices are off until there is one.
TNames Allowed(const TMainForm& Main)
{
    TNames Names;
    for (TAction* Action : Main.findChildren<TAction*>(Qt::FindDirectChildrenOnly)) {
        Action->OnUpdate();
        if (Action->isEnabled())
            Names.insert(Action->objectName().toStdString());
        Action->Renew();
    }
    return Names;
}

const TNames ForEverybody = {"acHUserManual",     "acHWhatsNew",          "acHowto", "acNews",
                             "acHAbout",          "acCheckNewVersion",    "acLogin", "acRemoteSupport",
                             "acExitApplication", "acOnlineSupportCenter"};
const TNames ForEveryUser = {
    "acArticleDescription",   "acClearSaleTotalDialog",  "acIALSespaInitialReport",
    "acIALSespaNomenclature", "acIALSespaReport",        "acIALSespaSettings",
    "acLastNZOKUpdateInfo",   "acNHISEPrescription",     "acNHISLogs",
    "acNHISNomenclatures",    "acOnlineClaims",          "acSQLEditor",
    "acSaleTotalDialog",      "acShowShortcutsForm",     "acEMVSMethodsForm",
    "acTvncAppUserSettings",  "acShowSupplierPriceList", "acPartnerOrder",
};

} // namespace

using MainActions = TMainWindowTest;

TEST_F(MainActions, EachHaveALetterInTheirMenu)
{
    StartAs("Мария Петрова", "maria");
    for (QMenu* Menu : Main->menuBar()->findChildren<QMenu*>(Qt::FindDirectChildrenOnly)) {
        emit Menu->aboutToShow();
        QString Letters;
        size_t Lines = 0;
        for (const QAction* Line : Menu->actions())
            if (!Line->isSeparator() && ++Lines)
                Letters += Line->text().section('&', 1).left(1).toLower();
        EXPECT_EQ(std::set(Letters.begin(), Letters.end()).size(), Lines) << qPrintable(Menu->title());
    }
}

TEST_F(MainActions, AreThoseThatTheUserMayUse)
{
    StartAs("Стефан Колев", "stefan"); // he sells, and looks up the stock
    const TNames HisOwn = {"acDirectSale", "acDirectSales", "acDrugSale", "acVeteranSale",
                           "acArticleAvailability"};
    EXPECT_EQ(Allowed(*Main), ForEverybody + ForEveryUser + HisOwn);
    SetCurrentUser(-1);
    EXPECT_EQ(Allowed(*Main), ForEverybody + TNames({"acSOptions"}));
}

// A line of the menu with a wrong number would be off for everybody.
TEST_F(MainActions, AskForRightsThatExist)
{
    StartAs("Мария Петрова", "maria");
    const std::function<void(const std::vector<TMainItem>&)> Look = [&](const std::vector<TMainItem>& Items) {
        for (const TMainItem& Item : Items) {
            for (const int Right : Item.Rights)
                EXPECT_TRUE(Right == Always || RecordExistsByKey("OBJECT", "ID", Right))
                    << qPrintable(Item.Name) << " asks for " << Right;
            Look(Item.Items);
        }
    };
    Look(MainMenu());
}

TEST_F(MainActions, FollowTheInventory)
{
    StartAs("Мария Петрова", "maria");
    for (const auto& [Event, Expected] : {std::pair("INV_END", TNames{"acStartInv", "acStartFastInv"}),
                                          {"INV_START", {"acStartInv", "acEndInv"}},
                                          {"IMED_INV_START", {"acEndInv", "acEditQuinto", "acEndFastInv"}},
                                          {"INV_END", {"acEditQuinto", "acEndFastInv"}}}) {
        Main->HandleDatabaseEvent(Event);
        TNames Names = Allowed(*Main);
        std::erase_if(Names, [](const std::string& Name) {
            return !TNames{"acStartInv", "acEndInv", "acStartFastInv", "acEditQuinto", "acEndFastInv"}
                        .contains(Name);
        });
        EXPECT_EQ(Names, Expected) << Event;
    }
    Main->HandleDatabaseEvent("IMED_INV_END");
}

TEST_F(MainActions, OpenAWindowOnceAndSayWhereNoneIsThere)
{
    StartAs("Мария Петрова", "maria");
    TAction* Groups = Main->Actions().Find("acNomArticleGroups");
    Groups->Execute();
    Groups->Execute();
    ASSERT_EQ(Main->Children().size(), 1);
    EXPECT_EQ(Main->Children().first()->objectName(), "GroupNomForm");

    for (TAction* Action : Main->findChildren<TAction*>(Qt::FindDirectChildrenOnly))
        EXPECT_TRUE(!Action->IsMissing() || (!Action->isEnabled() && !Action->statusTip().isEmpty()))
            << qPrintable(Action->objectName());
}

TEST_F(MainActions, AreAllThere)
{
    StartAs("Мария Петрова", "maria");
    RegisterReportCatalogue();
    Main->Actions().Find("acReportsRefresh")->Execute();
    for (const TAction* Action : Main->findChildren<TAction*>())
        EXPECT_FALSE(Action->IsMissing()) << qPrintable(Action->objectName() + ": " + Action->statusTip());
}

TEST_F(MainActions, ComeAndGoWithTheSettings)
{
    StartAs("Мария Петрова", "maria");
    const TAction* CashBook = Main->Actions().Find("acShowCashBook");
    for (const bool Shown : {false, true}) {
        Answers.Click("OK");
        Main->Actions().Find("acShowCashBookOption")->Execute();
        EXPECT_EQ(CashBook->isVisible(), Shown);
    }
    EXPECT_EQ(Answers.Seen().last(), "Опция \"Касова книга\" е добавена в меню \"Продажби\".");
}

TEST_F(MainActions, ThatRunAReportFollowTheCatalogue)
{
    StartAs("Мария Петрова", "maria");
    const TAction* Storned = Main->Actions().Find("acSprStornedArticles");
    const auto Rename = [this](const QString& From, const QString& To) {
        Execute(Pharmacy.Transaction(),
                "UPDATE REPORT SET REPORT_NAME = :TO_NAME WHERE REPORT_NAME = :FROM_NAME",
                {{"TO_NAME", To}, {"FROM_NAME", From}});
        Pharmacy.Transaction().Commit();
        Main->Actions().Find("acReportsRefresh")->Execute();
    };
    RegisterReportCatalogue();
    const QString Name = "Справка за сторнирани стоки - НЗОК";
    Rename(Name, "Друга");
    EXPECT_TRUE(Storned->IsMissing());
    Rename("Друга", Name);
    EXPECT_FALSE(Storned->IsMissing());
}

// The pictures of everyday actions keep their texts, even on the smallest screen and when a notice is shown.
TEST_F(MainActions, KeepTheirTextsWhenANoticeComesUp)
{
    StartAs("Мария Петрова", "maria");
    Main->resize(1024, 740);
    Main->show();
    Find<TAction>(*Main, "acEMVSOfflineBulkOperations")->setVisible(true);
    auto* Toolbar = Main->findChild<QToolBar*>("tbToolbar");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return Toolbar->width() <= 1024 && Toolbar->sizeHint().width() <= 1024; }));
    const auto Button = [&](const char* Action) {
        return static_cast<QToolButton*>(Toolbar->widgetForAction(Find<TAction>(*Main, Action)));
    };
    const auto *Sales = Button("acDirectSales"), *Help = Button("acRemoteSupport");
    EXPECT_EQ(Sales->toolButtonStyle(), Qt::ToolButtonTextUnderIcon);
    for (const char* OfChain : {"acPartnerOrder", "acCentralStoreOrders", "acPharmacyOrders"})
        Find<TAction>(*Main, OfChain)->setVisible(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Toolbar->sizeHint().width() <= 1024; }));
    EXPECT_EQ(Sales->toolButtonStyle(), Qt::ToolButtonTextUnderIcon);
    Main->resize(1000, 740);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Help->toolButtonStyle() == Qt::ToolButtonIconOnly; }));
    Main->resize(1400, 740);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Help->toolButtonStyle() == Qt::ToolButtonTextUnderIcon; }));
    EXPECT_TRUE(std::unique_ptr<QMenu>(Main->createPopupMenu())->isEmpty()) << "it could hide them";
}
