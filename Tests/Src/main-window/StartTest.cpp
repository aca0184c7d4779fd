#include "Library/Controls/DVEdit.h"
#include "Platform/files/Files.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/Services.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/main-window/Backdrop.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

#include <QScopedValueRollback>
#include <QTest>

using MainWindowStart = TMainWindowTest;

TEST_F(MainWindowStart, LogsInByTheCommandLineAndNotesIt)
{
    StartAs("Мария Петрова", "maria");
    EXPECT_EQ(GetCurrentUserID(), 11);
    EXPECT_EQ(Panel("panUser"), "Мария Петрова");
    EXPECT_EQ(AppOptions->LastLoginName(), "Мария Петрова");
    EXPECT_EQ(There("SELECT COUNT(LOGIN_TIME) || COUNT(LOGOUT_TIME) FROM LOGIN_STATS WHERE RN = 'ED1'"),
              "10");
    EXPECT_EQ(There("SELECT COUNT(*) FROM N18_SESSION WHERE USER_ID = 11 AND LOGOUT_TIME IS NULL"), 1);
    EXPECT_FALSE(There("SELECT COMPANY_BARCODE FROM COMPANY_DATA").isNull());
}

TEST_F(MainWindowStart, HearsOfOthersWhileItTellsOfAFaultySetting)
{
    Execute(
        Pharmacy.Transaction(),
        "UPDATE OR INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE) VALUES (99999, 'BarcodeMinLength', 'седем') "
        "MATCHING (VAR_NAME)");
    Pharmacy.Transaction().Commit();
    Answers.Do([this](TForm& Message) {
        Main->HandleDatabaseEvent("LAST_UPD_DRUGS");
        Message.close();
    });
    StartAs("Мария Петрова", "maria");
    EXPECT_EQ(GeneralOptions->BarcodeMinLength(), 7);
}

TEST_F(MainWindowStart, EndsAtADatabaseThatHasLostDocumentsUnlessTheUserInsists)
{
    QFile Note(DocumentCountsFile());
    ASSERT_TRUE(QDir().mkpath(QFileInfo(Note).path()) && Note.open(QFile::WriteOnly));
    Note.write("SALE;99999;01.01.2099;99999\r\n");
    Note.close();
    for (const char* Second : {"No", "Yes"}) {
        Answers.Do([&](TForm& Warning) {
            EXPECT_FALSE(Find<TAction>(Warning, "acIgnore")->isVisible());
            RunAction(Warning, "acShowIgnore");
            Answers.Click("Yes");
            Answers.Click(Second);
            RunAction(Warning, "acIgnore");
            Warning.close();
        });
        Main.emplace(QStringList{"Tavorin", "-user", "Мария Петрова", "-password", "maria"});
        Module.emplace();
        EXPECT_EQ(Main->Start(), qstrcmp(Second, "Yes") == 0);
        Main.reset();
        Module.reset();
    }

    // Without a warning if the database was restored by the program itself.
    ASSERT_TRUE(Note.open(QFile::WriteOnly));
    Note.write("SALE;99999;01.01.2099;99999\r\n");
    Note.close();
    Execute(
        Pharmacy.Transaction(),
        "INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE) VALUES (99998, 'DatabaseReplacedAt', '2098-01-01T00:00:00')");
    Pharmacy.Transaction().Commit();
    Answers.Click("OK");
    StartAs("Мария Петрова", "maria");
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("Последната продажба в нея е от"));
    Note.remove();
}

TEST_F(MainWindowStart, StaysWithoutAUserWhenNobodyMayWork)
{
    Answers.Click("OK"); // the password is wrong
    Answers.Click("acCancel");
    StartAs("Мария Петрова", "x");
    EXPECT_EQ(GetCurrentUserID(), -1);
    EXPECT_TRUE(Main->isVisible());
    EXPECT_TRUE(Main->Actions().Find("acSOptions")->isEnabled());
    EXPECT_FALSE(Main->Actions().Find("acSGeneralOptions")->isEnabled());

    Execute(Pharmacy.Transaction(), "DELETE FROM LICENCE WHERE USER_ID = 4 AND OBJECT_ID = 200");
    Pharmacy.Transaction().Commit();
    Main.reset();
    Module.reset();
    Answers.Click("OK");
    StartAs("Стефан Колев", "stefan");
    EXPECT_EQ(GetCurrentUserID(), -1);
    EXPECT_EQ(Answers.Seen().last(), "Този потребител няма право да ползва Таворин.");
}

TEST_F(MainWindowStart, WithoutAConnectionAsksNobodyToLogIn)
{
    AppOptions->SetDatabaseFolder("/no/such/folder");
    Answers.Click("OK");
    StartAs("Мария Петрова", "maria");
    EXPECT_TRUE(Answers.Seen().last().contains("Път до БД: /no/such/folder/TAVORIN.GDB"));
    EXPECT_TRUE(Main->isVisible());
    EXPECT_TRUE(Main->Actions().Find("acSOptions")->isEnabled());

    Main.reset();
    Module.reset();
    AppOptions->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
    AppOptions->SetDatabaseUser("NOBODY"); // may connect, but read nothing
    Answers.Click("OK");
    StartAs("Мария Петрова", "maria");
    EXPECT_TRUE(Main->Actions().Find("acSOptions")->isEnabled());

    AppOptions->SetDatabaseUser("SYSDBA"); // as if the user had corrected the settings
    Main->Actions().Find("acLogin")->Execute();
    EXPECT_EQ(Panel("panUser"), "Мария Петрова");
}

TEST_F(MainWindowStart, StaysWithoutADatabaseWhoseVersionItCannotRead)
{
    Execute(Pharmacy.Transaction(), "UPDATE COMPANY_DATA SET VER_MAJOR = 0, VER_MINOR = 7, VER_RELEASE = 0");
    Pharmacy.Transaction().Commit();
    Execute(Pharmacy.Transaction(), "ALTER TABLE COMPANY_DATA DROP IBAN_BANK_CODE");
    Pharmacy.Transaction().Commit();
    Answers.Click("OK");
    Answers.Click("OK");
    StartAs("Мария Петрова", "maria");
    EXPECT_TRUE(Answers.Seen()[0].contains("на компютъра с базата данни"));
    EXPECT_FALSE(Module->MainDatabase.IsConnected());
    EXPECT_TRUE(Main->Actions().Find("acSOptions")->isEnabled());
}

// Whoever installs a new version by hand has no old program that would apply the patch.
TEST_F(MainWindowStart, BringsAnOlderDatabaseAlongBeforeAnybodyLogsIn)
{
    const QString Version = "SELECT VER_MAJOR || ', VER_MINOR = ' || VER_MINOR || ', VER_RELEASE = ' || "
                            "VER_RELEASE FROM COMPANY_DATA";
    const QString Today = There(Version).toString();
    QDir Upgrades(TAppOptions::ProgramFolder() + "/upgrades");
    const auto Remove = qScopeGuard([&] { Upgrades.remove("0.8.0.sql"); });
    Upgrades.mkpath(".");
    WriteFile(Upgrades.filePath("0.8.0.sql"), [&](QIODevice& File) {
        WriteAll(File, "ALTER TABLE COMPANY_DATA ADD IBAN_BANK_CODE VARCHAR(20); "
                       "UPDATE COMPANY_DATA SET VER_MAJOR = " +
                           Today.toUtf8() + ';');
    });
    Execute(Pharmacy.Transaction(), "UPDATE COMPANY_DATA SET VER_MAJOR = 0, VER_MINOR = 8, VER_RELEASE = 0");
    Pharmacy.Transaction().Commit();
    Execute(Pharmacy.Transaction(), "ALTER TABLE COMPANY_DATA DROP IBAN_BANK_CODE");
    Pharmacy.Transaction().Commit();
    Answers.Click("Yes", "от по-стара версия на програмата (0.8.0)");
    Answers.Do([this](TForm& Refusal) { // the other till is closed now
        Pharmacy.Database().Disconnect();
        Refusal.close();
    });
    Answers.Click("Yes", "от по-стара версия на програмата (0.8.0)");
    StartAs("Мария Петрова", "maria");
    EXPECT_THAT(Answers.Seen().value(1).toStdString(), testing::HasSubstr("работят и други програми"));
    EXPECT_EQ(Answers.Seen().size(), 3);
    EXPECT_EQ(GetCurrentUserID(), 11);
    EXPECT_EQ(GetQueryValue(Version), Today);
}

// Backups are made of the database that the settings name, so the program must work with the same one.
TEST_F(MainWindowStart, GoesOnInAnotherDatabaseAsSoonAsTheSettingsNameIt)
{
    StartAs("Мария Петрова", "maria");
    const TTestDatabase Other;
    const auto Choose = [this](const QString& File) {
        Answers.Do([=](TForm& Settings) {
            Settings.findChild<TSettingsPages*>()->Enter("DatabaseFolder", QFileInfo(File).path());
            Find<TAction>(Settings, "acConfirm")->Execute();
        });
        Main->ShowLocalSettings();
    };
    Main->Actions().Find("acNomArticleGroups")->Execute();
    Choose(Other.Path());
    EXPECT_EQ(Module->MainDatabase.Path(), Other.Path());
    EXPECT_EQ(Main->Children().size(), 0);
    EXPECT_EQ(GetCurrentUserID(), 11);
}

TEST_F(MainWindowStart, MissesTheBackupThatThePharmacyMustHave)
{
    Execute(Pharmacy.Transaction(),
            R"(UPDATE OR INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE)
               VALUES (GEN_ID(TVN_ENV_VARS_ID, 1), 'RequireDatabaseArchive', 'T') MATCHING (VAR_NAME))");
    Pharmacy.Transaction().Commit();
    Answers.Click("OK");
    StartAs("Мария Петрова", "maria");
    EXPECT_TRUE(Answers.Seen().last().startsWith("Задължителният архив на Базата Данни не е открит."));
    EXPECT_TRUE(BackupDatabase(Pharmacy.Path() + ".gbk"));
    Main.reset();
    Module.reset();
    StartAs("Мария Петрова", "maria");
}

TEST_F(MainWindowStart, RefusesRightsThatWereChangedBehindItsBack)
{
    Execute(Pharmacy.Transaction(), "UPDATE LICENCE SET SEC = SEC + 1 WHERE USER_ID = 1 AND OBJECT_ID = 200");
    Pharmacy.Transaction().Commit();
    Main.emplace(QStringList{"Tavorin"});
    Module.emplace();
    Answers.Click("OK");
    EXPECT_FALSE(Main->Start());
    EXPECT_FALSE(Main->isVisible());
}

TEST_F(MainWindowStart, ChangeOfUserEndsThePeriodOfTheOneBeforeAndReadsTheReports)
{
    StartAs("Мария Петрова", "maria");
    const auto LogIn = [this](const QString& User, const QString& Password) {
        Answers.Do([=](TForm& Form) {
            auto* Users = Find<QComboBox>(Form, "cbUser");
            Users->setFocus();
            TypeText(Users, User);
            ASSERT_EQ(Users->currentText(), User);
            EnterText(Find<QLineEdit>(Form, "edPassword"), Password);
            Form.findChild<TAction*>("acConfirm")->Execute();
        });
    };
    const QString Periods = "SELECT LIST(USER_ID) FROM LOGIN_INFO";
    TAction* Change = Main->Actions().Find("acLogin");
    Main->Actions().Find("acNomArticleGroups")->Execute();
    ASSERT_EQ(Main->Children().size(), 1);
    Execute(Pharmacy.Transaction(), "UPDATE REPORT SET REPORT_NAME = 'Новост' WHERE REPORT_NAME = 'Откази'");
    Pharmacy.Transaction().Commit();
    LogIn("Стефан Колев", "stefan");
    Change->Execute();
    EXPECT_GE(ReportController->IndexOfReportName("Новост"), 0);
    EXPECT_EQ(Panel("panUser"), "Стефан Колев");
    EXPECT_EQ(Main->Children().size(), 0);
    RenewActions();
    EXPECT_FALSE(Main->Actions().Find("acNomArticleGroups")->isEnabled());
    EXPECT_EQ(There(Periods), "11");

    Execute(Pharmacy.Transaction(), "DELETE FROM LICENCE WHERE USER_ID = 1 AND OBJECT_ID = 200");
    Pharmacy.Transaction().Commit();
    LogIn("Администратор", "1234");
    Answers.Click("OK");
    Change->Execute();
    EXPECT_EQ(GetCurrentUserID(), -1);
    EXPECT_EQ(There(Periods), "11,14") << "his work isn't forgotten because the next one may not work";
}

TEST_F(MainWindowStart, TheNameOfAPharmacyInAChainOpensWhatTheOthersHaveSent)
{
    StartAs("Мария Петрова", "maria");
    auto* Backdrop = Main->findChild<TBackdrop*>();
    const auto* Sign = Find<QLabel>(*Backdrop, "imUseCentralVirelan");
    const auto DoubleClick = [&] {
        QTest::mouseDClick(Backdrop, Qt::LeftButton, {}, {Backdrop->width() / 2, 60});
        QTest::qWait(50);
    };
    EXPECT_TRUE(Sign->isHidden());
    DoubleClick();
    GeneralOptions->WorkingMode.SetUseVirelan(true);
    Backdrop->ShowPharmacy();
    EXPECT_TRUE(Sign->isVisible());
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Form.windowTitle(), "Трансфер на стока от други обекти от веригата");
        Form.CloseWith(mrOk);
    });
    DoubleClick();
}

TEST_F(MainWindowStart, WhatIsTakenFromAUserClosesItsWindowsAndDismissalAll)
{
    StartAs("Мария Петрова", "maria");
    const auto Hear = [this](const QString& Sql) {
        Execute(Pharmacy.Transaction(), Sql);
        Pharmacy.Transaction().Commit();
        Main->HandleDatabaseEvent("SETTINGS");
    };
    Main->Actions().Find("acNomArticleGroups")->Execute();
    Main->Actions().Find("acExpenses")->Execute();
    ASSERT_EQ(Main->Children().size(), 2);
    Hear("UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID = 2155");
    EXPECT_EQ(Main->Children().size(), 1);

    Answers.Click("OK");       // he no longer works here
    Answers.Click("acCancel"); // closes the next login
    Hear("UPDATE APP_USER SET GROUP_ID = 5 WHERE ID = 11");
    EXPECT_EQ(Main->Children().size(), 0);
    EXPECT_EQ(GetCurrentUserID(), -1);
}

TEST_F(MainWindowStart, OvernightTheFundsNewPacksComeWithoutAnotherStart)
{
    int Changed = 0;
    const QScopedValueRollback Counted(Services.ChangeFundPacks, std::function<void()>([&] { ++Changed; }));
    StartAs("Мария Петрова", "maria");
    const QScopedValueRollback Clock(ProgramClock);
    ProgramClock = [] { return QDateTime::currentDateTime().addDays(1); };
    EXPECT_TRUE(QTest::qWaitFor([&] { return Changed == 1; }));
}

TEST_F(MainWindowStart, BeginsTheDayWithTheFirstUserWhoLogsIn)
{
    int Begun = 0;
    const QScopedValueRollback Counted(Services.InitVerification, std::function<void()>([&] { ++Begun; }));
    Answers.Click("OK"); // the password is wrong
    Answers.Click("acCancel");
    StartAs("Мария Петрова", "x");
    EXPECT_EQ(Begun, 0);
    AppOptions->SetLastLoginName("Мария Петрова");
    for (int Login = 0; Login < 2; ++Login) {
        Answers.Do([](TForm& Form) {
            Find<TDVObjectEdit>(Form, "edPassword")->SetValue("maria");
            Find<TAction>(Form, "acConfirm")->Execute();
        });
        Main->ChangeUser();
    }
    EXPECT_EQ(Begun, 1);
}
