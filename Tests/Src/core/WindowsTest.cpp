#include "Platform/forms/Layout.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/users/LoginStatsDialog.h"
#include "Src/core/users/Session.h"
#include "Src/core/windows/ControlEnabling.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/core/windows/FormMessage.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/windows/SplashForm.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/SettingsFolder.h"

#include <QDateTimeEdit>
#include <QLineEdit>
#include <QTest>

namespace {

class TSaleForm : public TForm {
public:
    TSaleForm() : TForm("Продажба") { Lay({{Panel}, {Toolbar({acSave})}}); }

    int Saved = 0, Heard = 0;
    QLineEdit* const edName = new QLineEdit;
    TAction* const acSave = MakeAction("acSave", "&Запиши:", "F2", [this] { ++Saved; });
    QWidget* const Panel = ::Panel({{"Име:", edName}, {acSave}});

protected:
    bool event(QEvent* Event) override
    {
        if (Event->type() == TFormMessage::Type)
            Heard += static_cast<TFormMessage*>(Event)->Message;
        return TForm::event(Event);
    }
};

class Dates : public testing::Test {
protected:
    TSettingsFolder Settings;
    TAnswers Answers;
    const QDate First{2024, 3, 1}, Last{2024, 3, 31};
    QDate Start = First, End = Last;
};

} // namespace

TEST(Controls, SwitchTheirActionsWithThem)
{
    TSaleForm Form;
    Form.show();
    SetControlsEnabled(*Form.Panel, false);
    EXPECT_FALSE(Form.edName->isEnabled());
    Form.acSave->Execute(); // from the toolbar or by its key
    EXPECT_EQ(Form.Saved, 0);
    SetControlsEnabled(*Form.Panel, true);
    EXPECT_TRUE(Form.edName->isEnabled());
    Form.acSave->Execute();
    EXPECT_EQ(Form.Saved, 1);
}

TEST(Controls, HaveCaptions)
{
    TSaleForm Form;
    Form.edName->setText("Иван");
    EXPECT_EQ(CleanCaption(GetObjectCaption(*Form.acSave)), "Запиши");
    EXPECT_EQ(GetObjectCaption(*Form.edName), "");
    EXPECT_EQ(GetObjectCaption(Form), "Продажба");
}

TEST(FormMessages, ReachEveryWindow)
{
    TSaleForm One, Two;
    BroadcastMessageToForms(3);
    EXPECT_EQ(One.Heard + Two.Heard, 6);

    One.Heard = Two.Heard = 0;
    PostDatabaseEventToForms();
    PostDatabaseEventToForms();
    QCoreApplication::processEvents();
    EXPECT_EQ(One.Heard, DatabaseEventMessage) << "one reading shows both changes";
    EXPECT_EQ(Two.Heard, DatabaseEventMessage);
}

TEST_F(Dates, EnterLeadsThroughThePeriod)
{
    Answers.Do([&](TForm& Form) {
        auto* From = Find<QDateTimeEdit>(Form, "dtpStartDate");
        auto* To = Find<QDateTimeEdit>(Form, "dtpEndDate");
        From->setDate(First.addDays(1));
        QTest::keyClick(From, Qt::Key_Return);
        EXPECT_TRUE(To->hasFocus());
        QTest::keyClick(To, Qt::Key_Return);
        EXPECT_FALSE(Form.isVisible());
    });
    EXPECT_TRUE(SelectDatePeriod(Start, End));
    EXPECT_EQ(Start, First.addDays(1));
    EXPECT_EQ(End, Last);
}

TEST_F(Dates, StayWhenTheUserGivesUp)
{
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Form.windowTitle(), "Изберете дата");
        auto* Date = Find<QDateTimeEdit>(Form, "dtpDocDate");
        Date->setDate(Last);
        QTest::keyClick(Date, Qt::Key_Escape);
    });
    EXPECT_FALSE(AskDate("", "Рождена дата :", Start));
    EXPECT_EQ(Start, First);
    EXPECT_TRUE(Answers.Seen().last().contains("Рождена дата :"));
}

TEST_F(TPharmacyTest, ShortcutsOpenForWhoIsLoggedIn)
{
    TSaleForm Form;
    AddShortcutsAction(Form);
    int Opened = 0;
    ExecuteShortcutsForm = [&] { return ++Opened > 0; };
    auto* Action = Form.findChild<TAction*>("acShowShortcutsForm");
    Action->Execute();
    EXPECT_EQ(Opened, 0);
    SetCurrentUser(11);
    Action->Execute();
    EXPECT_EQ(Opened, 1);
    SetCurrentUser(-1);
    ExecuteShortcutsForm = {};
}

TEST_F(TPharmacyTest, LoginStatisticsBeginAtThisWorkstation)
{
    const TSettingsFolder Settings;
    for (const char* Serial : {"ED100", "ED200", "ED300"})
        Change("INSERT INTO LOGIN_STATS VALUES (:RN, CURRENT_TIMESTAMP, NULL)", {{"RN", Serial}});
    AppOptions->SetCashRegisterSN1("ED200");
    TLoginStatsDialog Dialog;
    Dialog.show();
    auto* Grid = Find<TGrid>(Dialog, "dgrStats");
    EXPECT_EQ(Grid->DataSet()->Row(), 1);
    EXPECT_EQ(Grid->Cell(1, 0).Background, QColor(210, 255, 210));
    Grid->SortBy("RN desc");
    EXPECT_EQ(Grid->DataSet()->Value(0, "RN"), "ED300");
}

TEST(Splash, StaysWhileTheProgramStartsAndClosesAsAboutBox)
{
    TSplashForm Splash;
    Splash.show();
    Splash.SetStatus("Проверка на сигурността...");
    QTest::mouseClick(&Splash, Qt::LeftButton);
    EXPECT_TRUE(Splash.isVisible());
    EXPECT_EQ(Splash.GetStatus(), "Проверка на сигурността...");
    Splash.hide();
    TAnswers Answers;
    Answers.Do([](TForm& Form) { QTest::mouseClick(&Form, Qt::LeftButton); });
    EXPECT_EQ(Splash.ShowModal(), mrOk);
}
