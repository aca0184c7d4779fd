#include "Platform/db/DatabaseError.h"
#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Src/main-window/Services.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Windows.h"

#include <QTest>

#include <ibase.h>

class MainWindowClose : public TMainWindowTest, protected TAtTheKeyboard {};

TEST_F(MainWindowClose, AsksWhetherToStayAndNotesTheEndOfTheWork)
{
    const QString Stats = "SELECT COUNT(LOGOUT_TIME) FROM LOGIN_STATS WHERE RN = 'ED1'";
    StartAs("Мария Петрова", "maria");
    Main->Actions().Find("acNomArticleGroups")->Execute();
    for (const char* Stay : {"Yes", ""}) {
        *Stay ? Answers.Click(Stay) : Answers.Do([](TForm& Box) { Box.close(); });
        EXPECT_FALSE(Main->close());
    }
    EXPECT_EQ(Answers.Seen().last(), "Желаете ли да останете и продължите работата си с Таворин ?");
    EXPECT_EQ(Main->Children().size(), 1);
    EXPECT_EQ(There(Stats), 0);

    Answers.Click("No");
    EXPECT_TRUE(Main->close());
    EXPECT_EQ(There(Stats), 1);
    EXPECT_EQ(There("SELECT LIST(USER_ID) FROM LOGIN_INFO"), "11");
    EXPECT_EQ(There("SELECT COUNT(*) FROM N18_SESSION WHERE LOGOUT_TIME IS NULL"), 0);
}

TEST_F(MainWindowClose, WithTheSystemMakesTheBackupAndAsksNothing)
{
    StartAs("Мария Петрова", "maria");
    AppOptions->SetLastAutoBackupDate(QDate::currentDate().addDays(-1));
    const auto IsOpen = [&] { return Main->isVisible(); };
    TForm Question("Въпрос"), Window("Прозорец");
    for (TForm* InFront : {&Window, &Question}) {
        InFront->setWindowModality(Qt::ApplicationModal);
        InFront->show();
    }
    Question.IsMessage = true;
    Answers.Click("OK", "Първо затворете прозореца \"Въпрос\"");
    Main->LeaveWithSystem();
    Main->LeaveWithSystem(); // he tries again
    EXPECT_FALSE(QTest::qWaitFor([&] { return !IsOpen(); }, 500));
    Question.close();
    Main->LeaveWithSystem();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !IsOpen(); }, 30000));
    EXPECT_EQ(QDir(AppOptions->BackupFolder()).entryList({"AutoBackup*.gbk"}).size(), 1);
    EXPECT_EQ(There("SELECT COUNT(LOGOUT_TIME) FROM LOGIN_STATS WHERE RN = 'ED1'"), 1);
}

TEST_F(MainWindowClose, AnOrderThatIsOpenAtTheEndIsThereAgain)
{
    ConnectServices();
    StartAs("Мария Петрова", "maria");
    Answers.Click("acConfirm");
    Answers.Do([](TForm&) {
        Press(Qt::Key_Tab);
        Press(Qt::Key_Down);
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    Main->Actions().Find("acOrder")->Execute();
    ASSERT_EQ(Main->Children().size(), 1);
    Module.reset();
    Main.reset();
    EXPECT_TRUE(QFile::exists(AppOptions->BackupFolder() + "/DeliveryOrderAutoRecover.rci"));
}

TEST_F(MainWindowClose, WithoutAUserNothingIsNoted)
{
    Answers.Click("acCancel");
    Answers.Click("No", "Желаете ли да останете");
    StartAs("", "");
    EXPECT_TRUE(Main->close());
    EXPECT_EQ(There("SELECT COUNT(LOGOUT_TIME) FROM LOGIN_STATS"), 0);
    EXPECT_EQ(There("SELECT COUNT(*) FROM LOGIN_INFO"), 0);
}

TEST_F(MainWindowClose, ALostConnectionEndsTheProgramOnlyWhenTheUserGivesUp)
{
    const auto End = EndProcess;
    QList<int> Ends;
    EndProcess = [&](int Code) { Ends += Code; };
    for (const auto& [Code, VersionsDiffer, Text] :
         {std::tuple(
              int(isc_net_read_err), false,
              "Връзката към базата данни е прекъсната. Проверете мрежата и сървъра.\r\n\r\n"
              "Въведеното остава на екрана. Натиснете „Отново“, когато сървърът работи; „Отказ“ затваря "
              "програмата."),
          {int(isc_deadlock), false, "Грешка 1"},
          {int(isc_deadlock), true,
           "Възникна грешка по време на работа на програмата!\r"
           "Вероятно е поради разлика във версията на Exe - то и базата данни!\rГрешка: Грешка 1"}}) {
        InstallFailureHandler(VersionsDiffer);
        const bool IsLost = Code == isc_net_read_err;
        Answers.Click(IsLost ? "Cancel" : "OK");
        if (IsLost)
            Answers.Click("Yes"); // confirms that the program shall end
        Guarded([Code = Code] { throw EDatabaseError("Грешка 1", "server", Code, -902); });
        EXPECT_EQ(Answers.Seen().at(Answers.Seen().size() - (IsLost ? 2 : 1)).simplified(),
                  QString(Text).simplified());
    }
    EXPECT_EQ(Ends, QList<int>{1});
    EndProcess = End;
}

// Others go on working while the connection is lost, and their events don't arrive here.
TEST_F(MainWindowClose, ALostConnectionComesBackWithAllThatStoodOnIt)
{
    StartAs("Мария Петрова", "maria");
    Main->Actions().Find("acNomArticleGroups")->Execute();
    TDataSet* Groups = Find<TGrid>(*Main->Children().first(), "dgrGroups")->DataSet();
    const int Rows = Groups->RowCount();
    for (const char* Sql :
         {"UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = (SELECT MIN(ID) FROM ARTICLE)",
          "UPDATE COMPANY_DATA SET SALE_STANDARD_DISCOUNT = 3",
          "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID <> CURRENT_CONNECTION"})
        Execute(Pharmacy.Transaction(), Sql);
    Pharmacy.Transaction().Commit();

    Answers.Do([](TForm& Box) {
        Guarded([] { GetServerTime(); }); // a timer notices the loss, too
        DM->MainDatabase.Disconnect();    // as after a failed attempt to connect
        Guarded([] { GetServerTime(); });
        Find<QAbstractButton>(Box, "Retry")->click();
    });
    Guarded([&] { Groups->Refresh(); });
    EXPECT_EQ(Groups->RowCount(), Rows);
    EXPECT_TRUE(QTest::qWaitFor([] { return GeneralOptions->SALE_STANDARD_DISCOUNT() == 3; }));
    EXPECT_EQ(Panel("panInventory"), "Инвентаризация");
    Answers.Click("No", "Желаете ли да останете");
    EXPECT_TRUE(Main->close());
    EXPECT_EQ(There("SELECT FIRST 1 LOGOUT_TIME IS NULL FROM N18_SESSION ORDER BY ID DESC"), false);
}
