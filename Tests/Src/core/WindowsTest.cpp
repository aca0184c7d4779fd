#include "Platform/forms/HeldTimers.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/core/windows/FormMessage.h"
#include "Src/core/windows/IdleQuestions.h"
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
    TSaleForm() : TForm("Продажба") {}

    int Heard = 0;

protected:
    bool event(QEvent* Event) override
    {
        Heard += Event->type() == DatabaseEventMessage;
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

TEST(Controls, HaveCaptions)
{
    EXPECT_EQ(CleanCaption("&Запиши:"), "Запиши");
}

TEST(FormMessages, ReachEveryWindow)
{
    TSaleForm One, Two;
    PostDatabaseEventToForms();
    PostDatabaseEventToForms();
    {
        const THeldTimers AsInAUnitOfWork;
        QCoreApplication::processEvents();
        EXPECT_EQ(One.Heard, 0);
    }
    QCoreApplication::processEvents();
    EXPECT_EQ(One.Heard, 1) << "one reading shows both changes";
    EXPECT_EQ(Two.Heard, 1);
}

TEST(IdleQuestions, WaitForTheWorkOfTheOneBefore)
{
    QObject Owner;
    QStringList Seen;
    AskWhenIdle(&Owner, [&] {
        QTest::qWait(500); // an update is fetched
        Seen += "updated";
    });
    AskWhenIdle(&Owner, [&] { Seen += "asked"; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return Seen.size() == 2; }, 60000));
    EXPECT_EQ(Seen.value(0), "updated");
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
    EXPECT_FALSE(SelectDate("", "Рождена дата :", Start));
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
