#include "Src/core/windows/Shortcuts.h"
#include "Src/core/users/Session.h"
#include "Src/shared-ui/forms/ShortcutsForm.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/SettingsFolder.h"

#include <QMainWindow>
#include <QMenuBar>
#include <QTest>

using Shortcuts = TPharmacyTest;

TEST_F(Shortcuts, OfferWhatTheMainWindowCanDoWithFavouritesFirst)
{
    TSettingsFolder Settings;
    QMainWindow Main;
    QMenu& Sales = *Main.menuBar()->addMenu("&Продажби");
    QStringList Done;
    for (const char* Caption : {"&Нова продажба", "&Списък", "&Рецепта..."})
        Sales.addAction(new TAction(
            Caption, Caption, "", [&, Caption] { Done += Caption; }, &Main));
    static_cast<TAction*>(Sales.actions()[1])->OnUpdate = [&] { Sales.actions()[1]->setEnabled(false); };
    InstallShortcuts(Main);

    SetCurrentUser(-1);
    EXPECT_FALSE(ShowShortcutsForm());
    SetCurrentUser(1);
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Find<TGrid>(Form, "dgrRecords")->DataSet()->RowCount(), 2)
            << "what is disabled isn't offered";
        TypeText(Form.focusWidget(), "продажби рец");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
    });
    EXPECT_TRUE(ShowShortcutsForm());
    Answers.Do([](TForm& Form) {
        QTest::keyClick(Form.focusWidget(), Qt::Key_Down);
        QTest::keyClick(Form.focusWidget(), Qt::Key_F5);
        QTest::keyClick(Form.focusWidget(), Qt::Key_Escape);
    });
    EXPECT_FALSE(ShowShortcutsForm());
    Answers.Click("acConfirm"); // the favourite is the first one now
    EXPECT_TRUE(ShowShortcutsForm());
    EXPECT_EQ(Done, (QStringList{"&Рецепта...", "&Рецепта..."}));
    ExecuteShortcutsForm = {};
}
