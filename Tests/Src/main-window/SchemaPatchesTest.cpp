#include "Platform/db/SqlText.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/main-window/Services.h"
#include "Src/maker/Maker.h"
#include "Src/maker/patches/AutoPatcher.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/VersionCheck.h"
#include "Tests/Folders.h"
#include "Tests/Peers/updates/PatchPacking.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Refusals.h"

#include <QProgressBar>
#include <QStatusBar>

// Patches that change tables, and how they are taken back.
class SchemaPatches : public TMainWindowTest {
protected:
    void SetUp() override
    {
        ASSERT_NO_FATAL_FAILURE(StartAs("Мария Петрова", "maria"));
        GeneralOptions->SetcAutoPatcherUpdatesUrl(Server.Address());
        GeneralOptions->Save();
        Suppliers = NamesOfSuppliers();
        Pharmacy.Database().Disconnect();
    }

    void Publish(const char* Name, const QByteArray& Sql)
    {
        Server.Put(QString('/') + Name,
                   PackPatch("<sql-script><file>%UPDATE_TEMP_DIR%script.sql</file></sql-script>", Sql));
    }
    // Leaves what a program does that is killed while it applies the patch.
    static void BreakOff(const QString& Patch)
    {
        QDir().mkpath(AppOptions->BackupFolder());
        WriteBackupWithProgress(AppOptions->BackupFolder() + "/before " + Patch + ".gbk");
        ChangeDatabase({}, [&] {
            ExecSQL("INSERT INTO TVN_AUTO_PATCHER VALUES (:NAME, 'F', NULL, 'MARKED_STARTED')",
                    {{"NAME", Patch}});
            ExecSQL("UPDATE SUPPLIER SET NAME = 'x'");
        });
    }
    void StartAgain()
    {
        Main.reset();
        Module.reset();
        StartAs("Мария Петрова", "maria");
    }
    static QString NamesOfSuppliers() { return GetQueryValue("SELECT LIST(NAME) FROM SUPPLIER").toString(); }
    static QString Outcome(const char* Patch)
    {
        return GetQueryValue("SELECT APPLIED || ' ' || ERROR FROM TVN_AUTO_PATCHER WHERE PATCH_NAME = :NAME",
                             {{"NAME", Patch}})
            .toString();
    }
    static bool HasColumn(const char* Name)
    {
        return QueryHasRows("SELECT 1 FROM RDB$RELATION_FIELDS WHERE RDB$FIELD_NAME = :NAME",
                            {{"NAME", Name}});
    }

    TUpdateServer Server;
    QString Suppliers;
};

TEST_F(SchemaPatches, MayUseWhatTheyAddAndAFailedOneLeavesTheOldDatabase)
{
    Publish("good", "ALTER TABLE SUPPLIER ADD PATCHED VARCHAR(10); UPDATE SUPPLIER SET PATCHED = 'a';");
    Publish("bad", ReadFile(SourcePath("Database/remove-code.sql")) +
                       R"(UPDATE SUPPLIER SET NAME = 'x'; ALTER TABLE SUPPLIER ADD HALF VARCHAR(10);
                          UPDATE SUPPLIER SET HALF = 'a'; INSERT INTO NOWHERE VALUES (1);)");
    Answers.Click("OK"); // says that the database was restored
    EXPECT_THROW(TAutoPatcher().ApplyUpdates({"good", "bad"}), EError);
    EXPECT_EQ(GetQueryValue("SELECT MIN(PATCHED) FROM SUPPLIER"), "a");
    EXPECT_EQ(NamesOfSuppliers(), Suppliers);
    EXPECT_FALSE(HasColumn("HALF"));
    EXPECT_EQ(GetQueryValue("SELECT COALESCE(ARE_NUMBERS_LOST, 'F') FROM COMPANY_DATA"), "F")
        << "it could still tell them";
    EXPECT_EQ(Outcome("good"), "T ");
    EXPECT_TRUE(Outcome("bad").startsWith("F ") && Outcome("bad").contains("NOWHERE"));
    EXPECT_EQ(TAutoPatcher().GetPendingUpdates({"good", "bad"}), QStringList("bad"));
    EXPECT_EQ(GetCurrentUserID(), 11);
}

// On Windows a program that shows no life for some seconds looks as if it had to be ended.
TEST_F(SchemaPatches, ShowHowFarTheyAre)
{
    Publish("long", "ALTER TABLE SUPPLIER ADD PATCHED VARCHAR(10);" +
                        QByteArray("ALTER TABLE SUPPLIER ALTER PATCHED POSITION 2;").repeated(100));
    QStringList Shown;
    const auto* Gauge = Main->statusBar()->findChild<QProgressBar*>();
    QObject::connect(Gauge, &QProgressBar::valueChanged, Gauge,
                     [&] { Shown += Main->statusBar()->currentMessage(); });
    TAutoPatcher().ApplyUpdates({"long"});
    EXPECT_TRUE(Shown.contains("Обновяване на базата данни ...")) << Shown.join('|').toStdString();
    EXPECT_TRUE(HasColumn("PATCHED"));
}

TEST_F(SchemaPatches, ThatFindNoWayBackTellWhereTheBackupIs)
{
    Publish("bad", "ALTER TABLE SUPPLIER ADD HALF VARCHAR(10); INSERT INTO NOWHERE VALUES (1);");
    ReturnToBackup = [](const QString&) { // the disk is full, and the user has no database to work with
        DM->MainDatabase.Disconnect();
    };
    EXPECT_REFUSAL(TAutoPatcher().ApplyUpdates({"bad"}), "before bad.gbk");
}

// Whoever installs a new version by hand may put off the upgrade of his database. The next version brings it
// along; the patch that leads there from this one would leave out what this one has brought.
TEST_F(SchemaPatches, AreNotForTheDatabaseOfAnOlderVersion)
{
    const QByteArray Name = "database-" + VersionOfDatabase(DM->MainTransaction).toLatin1() + "-to-99.0.0";
    Server.Put("/updates.upd",
               TUpdateServer::Pack({{"updates.xml", "<updates><update name=\"" + Name + "\"/></updates>"}}));
    Publish(Name, "ALTER TABLE SUPPLIER ADD PATCHED VARCHAR(10);");
    ChangeDatabase({}, [] { ExecSQL("UPDATE COMPANY_DATA SET VER_MAJOR = 0"); });
    ApplyAllPatches();
    EXPECT_FALSE(HasColumn("PATCHED"));

    DM->MainDatabase.Disconnect(); // as when the program can't read its settings
    EXPECT_NO_THROW(ApplyAllPatches());
}

TEST_F(SchemaPatches, WaitUntilNobodyElseWorks)
{
    Publish("good", "ALTER TABLE SUPPLIER ADD PATCHED VARCHAR(10);");
    TDatabase Another;
    Another.ConnectLike(DM->MainDatabase);
    EXPECT_THROW(TAutoPatcher().ApplyUpdates({"good"}), EError);
    EXPECT_EQ(Outcome("good"), "");
    EXPECT_FALSE(HasColumn("PATCHED"));
}

// The backup takes minutes, and tills are switched on meanwhile: what they sell behind it would get lost.
TEST_F(SchemaPatches, WaitForWhoeverComesWhileTheirBackupIsMade)
{
    Publish("good", "ALTER TABLE SUPPLIER ADD PATCHED VARCHAR(10);");
    TDatabase Another;
    const auto* Gauge = Main->statusBar()->findChild<QProgressBar*>();
    QObject::connect(Gauge, &QProgressBar::valueChanged, Gauge, [&] {
        if (!Another.IsConnected())
            Another.ConnectLike(DM->MainDatabase);
    });
    EXPECT_REFUSAL(TAutoPatcher().ApplyUpdates({"good"}), "работят и други програми");
    EXPECT_TRUE(Another.IsConnected());
    EXPECT_EQ(Outcome("good"), "");
    EXPECT_FALSE(HasColumn("PATCHED"));
}

TEST_F(SchemaPatches, DoNotWaitForTheSearchInAnOpenList)
{
    Publish("good", "ALTER TABLE SUPPLIER ADD PATCHED VARCHAR(10);");
    TQuery List(DM->MainTransaction, "SELECT ID, NAME FROM SUPPLIER");
    QObject::connect(&List, &TDataSet::Opened, [] {}); // somebody looks at it
    List.Open();
    List.SetFilterSoon({{{"NAME"}, EIs::Containing, "а"}});
    ASSERT_TRUE(QTest::qWaitFor([&] { return !List.IsFiltering(); }));
    TAutoPatcher().ApplyUpdates({"good"});
    EXPECT_TRUE(HasColumn("PATCHED"));
    EXPECT_TRUE(List.IsOpen());
}

TEST_F(SchemaPatches, ThatBrokeOffCanBeTakenBackAtTheNextStart)
{
    BreakOff("half");
    Answers.Click("Yes", "Желаете ли да бъде възстановена");
    StartAgain();
    EXPECT_EQ(NamesOfSuppliers(), Suppliers);
    EXPECT_EQ(TAutoPatcher().GetPendingUpdates({"half"}), QStringList("half")) << "it can be tried again";
    EXPECT_TRUE(QFile::exists(AppOptions->BackupFolder() + "/after half.gbk"));

    // Then the old backup is no longer offered.
    Publish("half", "UPDATE SUPPLIER SET NAME = 'y';");
    TAutoPatcher().ApplyUpdates({"half"});
    EXPECT_FALSE(QFile::exists(AppOptions->BackupFolder() + "/before half.gbk"));
}

// Without the procedures of its version the database serves nobody, and without its triggers it loses goods.
TEST_F(SchemaPatches, ThatBrokeOffOnTheWayToANewVersionLetNobodyLogInUntilTheyAreTakenBack)
{
    const QString Name = QString("database-%1-to-99.0.0").arg(VersionOfDatabase(DM->MainTransaction));
    {
        const TLastingLock Held(lkPatches); // as the program does that is killed
        BreakOff(Name);
    }
    Main.reset();
    Module.reset();
    Pharmacy.Database().Connect(Pharmacy.Path());
    for (const QString& Statement : SplitScript(ReadFile(SourcePath("Database/remove-code.sql"))))
        Execute(Pharmacy.Transaction(), Statement);
    Pharmacy.Transaction().Commit();
    Pharmacy.Database().Disconnect();

    Answers.Click("No", "Желаете ли да бъде възстановена");
    Answers.Click("OK", "Изход > Смяна на потребителя");
    StartAgain();
    EXPECT_FALSE(DM->MainDatabase.IsConnected());

    Answers.Click("Yes", "Желаете ли да бъде възстановена");
    Main->Actions().Find("acLogin")->Execute();
    EXPECT_EQ(GetCurrentUserID(), 11);
    EXPECT_EQ(NamesOfSuppliers(), Suppliers);
    EXPECT_EQ(TAutoPatcher().GetPendingUpdates({Name}), QStringList(Name));
}

TEST_F(SchemaPatches, ThatBrokeOffAndHaveLostTheirBackupLeaveTheChoiceOfAnotherOne)
{
    const QString Name = QString("database-%1-to-99.0.0").arg(VersionOfDatabase(DM->MainTransaction));
    BreakOff(Name);
    QFile::remove(AppOptions->BackupFolder() + "/before " + Name + ".gbk");
    Answers.Click("OK", "Настройки > Локални настройки");
    StartAgain();
    EXPECT_EQ(GetCurrentUserID(), 11);
    EXPECT_THROW(TAutoPatcher().GetPendingUpdates({Name}), EError) << "nothing new is installed over it";
}
