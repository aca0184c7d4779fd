#include "Platform/files/Files.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/backup/BackupTask.h"
#include "Src/back-office/backup/OldBackups.h"
#include "Src/core/database/BackupTasks.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/files/Archives.h"
#include "Src/core/ProgramClock.h"
#include "Src/shared-ui/messages/VersionCheck.h"
#include "Tests/Folders.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/Refusals.h"
#include "Tests/Support/SmallDisk.h"
#include "Tests/Support/TestServer.h"

#include <QProcess>
#include <QTest>

#include <gmock/gmock-matchers.h>
#include <sys/file.h>

namespace {

class Backups : public TPharmacyTest {
protected:
    Backups()
    {
        AppOptions->SetDatabaseFolder(Home.path());
        AppOptions->SetUseLocalIfServer(true);
        AppOptions->SetBackupDir(Folder.path());
        Folder.mkpath(".");
    }
    ~Backups() override
    {
        if (!Pharmacy.Database().IsConnected())
            Pharmacy.Database().Connect(Pharmacy.Path());
        Upgrades.remove("0.9.0.sql"); // others may have theirs beside it
    }

    void Put(const QString& Name, const QByteArray& Bytes = "стар")
    {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { WriteAll(File, Bytes); });
    }
    void MakeOlder(const QString& Name) // by a day
    {
        QFile File(Folder.filePath(Name));
        const QDateTime Written = QFileInfo(File).lastModified();
        ASSERT_TRUE(File.open(QIODevice::Append) &&
                    File.setFileTime(Written.addDays(-1), QFileDevice::FileModificationTime));
    }
    QStringList Files() const { return Folder.entryList(QDir::Files, QDir::Name); }
    bool IsOpenToOthers(const QString& Mask) const
    {
        const QFileInfoList Found = Folder.entryInfoList({Mask}, QDir::Files);
        return std::ranges::any_of(Found,
                                   [](const QFileInfo& File) { return File.permission(QFile::ReadOther); });
    }

    QString Saved(const QString& Name)
    {
        BackupDatabase(Folder.filePath(Name));
        return Folder.filePath(Name);
    }
    std::string RestoreFailure(const QString& File, bool MayReplaceWhole = true)
    {
        try {
            RestoreDatabase({File, MayReplaceWhole});
            return {};
        } catch (const EError& Error) {
            return Error.Message().toStdString();
        }
    }
    static QVariant Restored(const QString& Sql)
    {
        TDatabase Database;
        Database.Connect(AppOptions->GetDatabasePath(), AppOptions->DatabaseUser(),
                         AppOptions->DatabasePassword().Reveal());
        TTransaction Reading(Database);
        return FirstValue(Reading, Sql);
    }
    static QVariant ShelfName() { return Restored("SELECT NAME FROM SHELF WHERE ID = 1"); }

    // Makes a backup of an older release. That release never existed; its database then is the pharmacy's.
    QString SavedByOlderRelease()
    {
        Module.MainDatabase.Disconnect();
        Pharmacy.Database().Disconnect();
        const QString Back = SourcePath("Tests/Src/main-window/older-release/back.sql");
        EXPECT_EQ(QProcess::execute("isql-fb", {"-q", "-bail", "-ch", "UTF8", "-user", "SYSDBA", "-i", Back,
                                                Pharmacy.Path()}),
                  0);
        DatabaseServices().SetForcedWrites(Pharmacy.Path(), false); // a busy disk would take minutes
        TDatabase Older;
        Older.Connect(Pharmacy.Path());
        TTransaction Writing(Older);
        Execute(Writing, "UPDATE COMPANY_DATA SET VER_MAJOR = 0, VER_MINOR = 9");
        Writing.Commit();
        return Saved("older.gbk");
    }
    // The script that the program's installer brings for such databases.
    static QByteArray UpgradeScript()
    {
        QProcess Printing;
        Printing.setProcessEnvironment([] {
            auto Environment = QProcessEnvironment::systemEnvironment();
            Environment.insert("CHANGES", SourcePath("Tests/Src/main-window/older-release/changes"));
            return Environment;
        }());
        Printing.start(SourcePath("Database/upgrade"), {"--print", "0.9.0"});
        EXPECT_TRUE(Printing.waitForFinished(-1));
        return Printing.readAllStandardOutput();
    }
    void Install(const QByteArray& Script)
    {
        Upgrades.mkpath(".");
        WriteFile(Upgrades.filePath("0.9.0.sql"), [&](QIODevice& File) { WriteAll(File, Script); });
    }

    const QDir Home = QFileInfo(Pharmacy.Path()).dir(), Folder{Home.filePath("backup")};
    QDir Upgrades{TAppOptions::ProgramFolder() + "/upgrades"};
};

} // namespace

TEST_F(Backups, ARestoreThatFailsLeavesTheDatabaseAsItWas)
{
    const QString Good = Saved("good.gbk");
    Change("UPDATE COMPANY_DATA SET VER_MAJOR = VER_MAJOR + 1, VER_RELEASE = 0");
    const QString Newer = Saved("newer.gbk");
    Change("UPDATE SHELF SET NAME = 'днешен' WHERE ID = 1");
    const QByteArray Whole = ReadFile(Good);
    Put("half.gbk", Whole.left(Whole.size() / 2));
    Put("nearly.gbk", Whole.left(Whole.size() * 99 / 100));
    Put("empty.gbk", {});
    Put("text.gbk", QByteArray(5000, 'x'));
    Module.MainDatabase.Disconnect();
    EXPECT_THAT(RestoreFailure(Good), testing::HasSubstr("работят и други програми"));
    Pharmacy.Database().Disconnect();
    {
        QFile Kept(Pharmacy.Path()); // another engine has the file for itself alone
        ASSERT_TRUE(Kept.open(QIODevice::ReadWrite) && flock(Kept.handle(), LOCK_EX) == 0);
        EXPECT_THAT(RestoreFailure(Good), testing::HasSubstr("само за себе си"));
    }

    for (const auto& [Name, Why] : {std::pair("half.gbk", "непълен"),
                                    {"nearly.gbk", "непълен"},
                                    {"empty.gbk", "остава каквато беше"},
                                    {"text.gbk", "не е архив"},
                                    {"none.gbk", "не може да бъде прочетен"},
                                    {"newer.gbk", "с версия 2.0.0"}}) {
        EXPECT_THAT(RestoreFailure(Folder.filePath(Name)), testing::HasSubstr(Why));
        EXPECT_EQ(ShelfName(), "днешен") << Name;
        EXPECT_FALSE(Home.exists("TAVORIN.GDB.new")) << Name;
    }
    {
        const TSmallDisk Disk(10 << 20);
        EXPECT_THAT(RestoreFailure(Good), testing::HasSubstr("свободното място"));
        EXPECT_EQ(ShelfName(), "днешен");
        EXPECT_FALSE(Home.exists("TAVORIN.GDB.new"));
    }
    EXPECT_EQ(RestoreFailure(Good), "");
    EXPECT_EQ(ShelfName(), "Общ");
}

// It takes minutes on a large database, and another till may come and go.
TEST_F(Backups, AnUpgradeLosesNothingThatWasStoredMeanwhile)
{
    const QString Before = Saved("before.gbk");
    ChangeDatabase({}, [] { ExecSQL("UPDATE SHELF SET NAME = 'днешен' WHERE ID = 1"); });
    Module.MainDatabase.Disconnect();
    Pharmacy.Database().Disconnect();
    EXPECT_REFUSAL(RestoreDatabase({.BackupFile = Before, .IsUpgrade = true}), "някой е работил с нея");
    EXPECT_EQ(ShelfName(), "днешен");
}

TEST_F(Backups, OfAnOlderReleaseAreBroughtToThisOne)
{
    const QString Good = Saved("good.gbk"), Older = SavedByOlderRelease();
    ASSERT_EQ(RestoreFailure(Good), "");
    EXPECT_THAT(RestoreFailure(Older), testing::HasSubstr("с версия 0.9.0"));

    const QByteArray Script = UpgradeScript();
    Install(Script + "DELETE FROM NOWHERE;");
    EXPECT_THAT(RestoreFailure(Older), testing::HasSubstr("остава каквато беше"));
    EXPECT_EQ(Restored("SELECT COUNT(*) FROM REPORT WHERE IS_MODIFIED = 'T'"), 0);

    Install(Script);
    EXPECT_EQ(RestoreFailure(Older), "");
    EXPECT_EQ(Restored("SELECT REPORT_NAME FROM REPORT WHERE IS_MODIFIED = 'T'"), "Ценоразпис");
    EXPECT_GT(Restored("SELECT COUNT(DESCRIPTION) FROM SHELF").toInt(), 0);
    EXPECT_GT(Restored("SELECT COUNT(*) FROM STOCK_MOVE").toInt(), 0);
    TDatabase Database;
    Database.Connect(Pharmacy.Path());
    TTransaction Reading(Database);
    EXPECT_FALSE(IsOfAnotherVersion(Reading));
}

// Nobody has logged in at this workstation.
TEST_F(Backups, OpenOnlyADamagedDatabaseToWhoeverSitsThere)
{
    const QString Good = Saved("good.gbk");
    Module.MainDatabase.Disconnect();
    const auto Refusal = [] {
        try {
            return PrepareRestore().BackupFile.toStdString();
        } catch (const EError& Error) {
            return Error.Message().toStdString();
        }
    };
    Pharmacy.Database().Disconnect();
    EXPECT_THAT(Refusal(), testing::HasSubstr("е в ред"));
    EXPECT_THAT(RestoreFailure(Good, false), testing::HasSubstr("е в ред")) << "it was away for a moment";
    AppOptions->SetDatabaseUser("NOBODY");
    EXPECT_NE(Refusal(), "");
    AppOptions->SetDatabaseUser("SYSDBA");
    AppOptions->SetUseLocalIfServer(false);
    AppOptions->SetDatabaseHostName("127.0.0.1/1"); // no server listens at this address
    EXPECT_THAT(Refusal(), testing::HasSubstr("Няма връзка"));
    AppOptions->SetDatabaseHostName({});
    AppOptions->SetUseLocalIfServer(true);

    const QByteArray Whole = ReadFile(Pharmacy.Path());
    for (const QByteArray& Damaged : {Whole.left(Whole.size() / 3), QByteArray(50000, 'x'), QByteArray()}) {
        Put("../TAVORIN.GDB", Damaged);
        Answers.Choose({Good});
        Answers.Click("Yes"); // agrees to a backup first
        Answers.Choose({Good + '2'});
        Answers.Click("No", "грешка по време на архивиране"); // goes on, though that backup has failed
        EXPECT_EQ(Refusal(), Good.toStdString());
    }
    QFile::remove(Pharmacy.Path());
    const QString Packed = Folder.filePath("daily.zip");
    ASSERT_TRUE(PackArchive(Good, Packed));
    Answers.Choose({Packed});
    const TRestore Daily = PrepareRestore(); // asks for no backup, since there is no database
    RestoreDatabase(Daily);
    EXPECT_EQ(ShelfName(), "Общ");
}

TEST_F(Backups, GiveNoNumberOutAgainThatOthersKnow)
{
    const QString Good = Saved("good.gbk");
    const QString NextLine = "SELECT GEN_ID(SALE_ITEM_ID, 1) FROM RDB$DATABASE",
                  NextSale = "SELECT MAX(SALE_NO) FROM N18_FISCAL_DEVICE",
                  NextInvoice = "SELECT NEXT_INVOICE_NO FROM COMPANY_DATA",
                  LastForFund = "SELECT LAST_FUND_DOCUMENT_NO FROM COMPANY_DATA";
    int Line = 0;
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE N18_FISCAL_DEVICE SET SALE_NO = 7000");
        ExecSQL("UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = 8000000000, ISSUE_INVOICES_FROM_PROGRAM = 'T'");
        ExecSQL("INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, IS_INVOICE) VALUES (901, 9000, 'F')");
        for (int Sold = 0; Sold < 10; ++Sold)
            Line = NextID("SALE_ITEM_ID");
    });
    Module.MainDatabase.Disconnect();
    Pharmacy.Database().Disconnect();
    ASSERT_EQ(RestoreFailure(Good), "");
    EXPECT_GT(Restored(NextLine).toInt(), Line);
    EXPECT_EQ(Restored(NextSale), 7000);
    EXPECT_EQ(Restored(NextInvoice).toLongLong(), 8000000000);
    EXPECT_EQ(Restored(LastForFund), 9000);

    const QString AreLost = R"(SELECT ISSUE_INVOICES_FROM_PROGRAM || ARE_NUMBERS_LOST || MIN(IS_COUNT_LOST)
                               FROM COMPANY_DATA, N18_FISCAL_DEVICE
                               GROUP BY ISSUE_INVOICES_FROM_PROGRAM, ARE_NUMBERS_LOST)";
    {
        TDatabase Other;
        Other.Connect(Pharmacy.Path());
        TTransaction Writing(Other);
        Execute(Writing, "UPDATE COMPANY_DATA SET BULSTAT = '999900299', NEXT_INVOICE_NO = 9000000000");
        Writing.Commit();
    }
    ASSERT_EQ(RestoreFailure(Good), "");
    EXPECT_LT(Restored(NextInvoice).toLongLong(), 8000000000) << "those were another pharmacy's";
    EXPECT_EQ(Restored(NextSale), 7000) << "the cash register is the same";
    EXPECT_EQ(Restored("SELECT ISSUE_INVOICES_FROM_PROGRAM || ARE_NUMBERS_LOST FROM COMPANY_DATA"), "FT");

    // The numbers are unknown when the old database is gone, and when a new pharmacy is in its place.
    QFile::remove(Pharmacy.Path());
    ASSERT_EQ(RestoreFailure(Good), "");
    EXPECT_EQ(Restored(AreLost), "FTT");
    ASSERT_EQ(RestoreFailure(Good), "");
    EXPECT_EQ(Restored(AreLost), "FTT") << "until somebody has told them";
    EXPECT_GT(Restored(NextLine).toInt(), Line);
}

TEST_F(Backups, WithoutASaleAreANewPharmacysOnlyWhereNoCashRegisterIsKnown)
{
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles, lkSaleCorrections, lkInventories,
                    lkDenials, lkMoves},
                   [] { ExecStoredProc("SP_CLEANUP_DB"); });
    const QString InUse = Saved("in use.gbk");
    Change("DELETE FROM N18_FISCAL_DEVICE");
    const QString New = Saved("new.gbk");
    Module.MainDatabase.Disconnect();
    Pharmacy.Database().Disconnect();

    const QString CountsLost = R"(SELECT (SELECT COUNT(*) FROM COMPANY_DATA WHERE ARE_NUMBERS_LOST = 'T')
                                         + (SELECT COUNT(*) FROM N18_FISCAL_DEVICE WHERE IS_COUNT_LOST = 'T')
                                  FROM RDB$DATABASE)";
    QFile::remove(Pharmacy.Path());
    ASSERT_EQ(RestoreFailure(New), "");
    EXPECT_EQ(Restored(CountsLost), 0);
    ASSERT_EQ(RestoreFailure(InUse), "");
    EXPECT_EQ(Restored(CountsLost), 2) << "it moves to a computer that has a new one";
    QFile::remove(Pharmacy.Path());
    ASSERT_EQ(RestoreFailure(InUse), "");
    EXPECT_EQ(Restored(CountsLost), 2);
}

TEST_F(Backups, ThatAreBrokenOffLeaveNothingRunning)
{
    const QString Good = Saved("good.gbk");
    QFile FullDisk("/dev/full");
    ASSERT_TRUE(FullDisk.open(QIODevice::WriteOnly));
    EXPECT_THROW(DatabaseServices().Backup(DatabaseFile(), FullDisk), EError);
    Module.MainDatabase.Disconnect();
    Pharmacy.Database().Disconnect();
    EXPECT_EQ(RestoreFailure(Good), "");
}

TEST_F(Backups, TravelBetweenAWorkstationAndItsServerForAnOrdinaryOwner)
{
    if (!TTestServer::IsAvailable())
        GTEST_SKIP() << "There is no database server here; ./test brings one.";
    const QString Plain = Saved("plain.gbk");
    Change("UPDATE SHELF SET NAME = 'от архива' WHERE ID = 1");
    const QString Mine = Saved("mine.gbk"), Older = SavedByOlderRelease();
    const TTestServer Server(BuildPath("sample.fdb"));
    TDatabase Administrator;
    Administrator.Connect(Server.Path(), "SYSDBA", TTestServer::Password);
    {
        TTransaction Writing(Administrator);
        Execute(Writing, "CREATE USER TAVORIN PASSWORD 'own'");
        Execute(Writing, "GRANT CREATE DATABASE TO USER TAVORIN");
        Writing.Commit();
    }
    Administrator.Disconnect();
    const QDir OnServer = QFileInfo(Server.Path().section(':', 1)).dir();
    AppOptions->SetDatabaseHostName(Server.Path().section(':', 0, 0));
    AppOptions->SetDatabaseFolder(OnServer.path());
    AppOptions->SetDatabaseUser("TAVORIN");
    AppOptions->SetDatabasePassword(TSecret("own"));

    // The file that would be replaced belongs to another user of the system, and the server can't do it.
    EXPECT_THAT(RestoreFailure(Mine), testing::HasSubstr("е цяла във файла"));
    const auto ShelfIn = [&](const QString& Path) {
        Administrator.Connect(Path, "SYSDBA", TTestServer::Password);
        TTransaction Reading(Administrator);
        return FirstValue(Reading, "SELECT NAME FROM SHELF WHERE ID = 1");
    };
    EXPECT_EQ(ShelfIn(AppOptions->GetDatabasePath() + ".new"), "от архива");
    Administrator.Disconnect();
    EXPECT_EQ(ShelfIn(AppOptions->GetDatabasePath()), "Общ");
    Administrator.Drop();

    ASSERT_EQ(RestoreFailure(Mine), "") << "a pharmacy moves to its first server";
    const QString Theirs = Saved("theirs.gbk");
    const QByteArray Whole = ReadFile(Theirs);
    {
        const TSmallDisk Disk(Whole.size() / 3);
        EXPECT_THROW(Saved("theirs.gbk"), EError);
    }
    EXPECT_TRUE(ReadFile(Theirs) == Whole);
    EXPECT_EQ(Files(), QStringList({"mine.gbk", "older.gbk", "plain.gbk", "theirs.gbk"}));

    Install(UpgradeScript());
    EXPECT_EQ(RestoreFailure(Older), "");
    EXPECT_GT(Restored("SELECT COUNT(DESCRIPTION) FROM SHELF").toInt(), 0) << "as of this release";
    EXPECT_EQ(RestoreFailure(Plain), "");
    EXPECT_EQ(ShelfName(), "Общ");
    EXPECT_EQ(RestoreFailure(Theirs), "");
    EXPECT_EQ(ShelfName(), "от архива");
    EXPECT_FALSE(OnServer.exists("TAVORIN.GDB.new"));
}

TEST_F(Backups, AtExitKeepFiveAndLoseNoneToAFailure)
{
    const QString Today = N18Date().toString("'AutoBackup'dd.MM.yyyy'.gbk'");
    QStringList Old{"AutoBackup.gbk", "AutoBackup31.02.2020.gbk", "AutoBackup31.12.2019.gbk", Today};
    for (const int Day : {1, 2, 3, 4})
        Old += QString("AutoBackup0%1.01.2020.gbk").arg(Day);
    Old.sort();
    for (const QString& Name : Old)
        Put(Name);

    AppOptions->SetDatabaseFolder("/no/such/folder");
    EXPECT_THROW(AutoBackupDatabase(), EError);
    EXPECT_EQ(Files(), Old);
    EXPECT_EQ(ReadFile(Folder.filePath(Today)), "стар");

    AppOptions->SetDatabaseFolder(Home.path());
    AutoBackupDatabase();
    Old.removeOne("AutoBackup31.12.2019.gbk");
    EXPECT_EQ(Files(), Old);
    EXPECT_GT(QFileInfo(Folder.filePath(Today)).size(), 100000);

    Put(Today);
    AutoBackupDatabase();
    EXPECT_EQ(ReadFile(Folder.filePath(Today)), "стар") << "twice on one day";
}

TEST_F(Backups, OfOthersAreLeftToThemOnADiskWhoseClockIsBehind)
{
    const QStringList Both{"09.01.2020.gbk", "10.01.2020.gbk.being-written"};
    for (const QString& Name : Both) {
        Put(Name);
        MakeOlder(Name);
    }
    DeleteOldBackups(Folder.filePath(Both[0]), "dd.MM.yyyy");
    EXPECT_EQ(Files(), Both);
}

TEST_F(Backups, ByScheduleRunOnceInTheirMinuteBesideTheWork)
{
    int ID = 0;
    ChangeDatabase({}, [&] { ID = InsertBackupTask("A", Folder.path(), QTime(3, 15)); });
    Put("чужд.zip");
    for (const int Day : {1, 2, 3, 4, 5})
        Put("TVN2_Autobackup_0" + QString::number(Day) + "012020031500.zip");
    const QString Unfinished = "TVN2_Autobackup_05012020031500.gbk.1v1a2k0",
                  Made = "TVN2_Autobackup_09012020031504";
    Put(Unfinished);
    Put(Made + ".gbk.being-written");
    MakeOlder(Unfinished);
    const auto IsTold = [] {
        return std::ranges::any_of(QApplication::topLevelWidgets(), [](const QWidget* Window) {
            return Window->isVisible() && qobject_cast<const TPopupFrm*>(Window);
        });
    };
    const auto Runs = [&](TBackupTask& Task, QTime Time) {
        Task.RunIfDue(QDateTime(QDate(2020, 1, 9), Time));
        const bool Began = Task.IsRunning();
        Change("UPDATE SHELF SET NAME = 'междувременно' WHERE ID = 1");
        EXPECT_TRUE(QTest::qWaitFor(
            [&] {
                EXPECT_FALSE(IsOpenToOthers(Made + ".zip*"));
                return !Task.IsRunning();
            },
            60000));
        return Began;
    };
    const QString Noted = "SELECT LAST_BACKUP_FILE_NAME FROM BACKUP_TASK";

    const QStringList Before = Files();
    AppOptions->SetDatabaseFolder("/no/such/folder");
    TBackupTask Failing(ID);
    EXPECT_TRUE(Runs(Failing, QTime(3, 15)));
    EXPECT_FALSE(Runs(Failing, QTime(3, 16)));
    EXPECT_FALSE(IsTold());
    EXPECT_TRUE(Runs(Failing, QTime(3, 25))) << "a failed one isn't the day's";
    EXPECT_TRUE(IsTold());
    const QRect SumOfSale = QGuiApplication::primaryScreen()->availableGeometry().adjusted(450, 400, 0, 0);
    for (const QWidget* Window : QApplication::topLevelWidgets())
        EXPECT_FALSE(qobject_cast<const TPopupFrm*>(Window) && Window->geometry().intersects(SumOfSale));
    EXPECT_EQ(Files(), Before);
    EXPECT_TRUE(There(Noted).isNull());

    AppOptions->SetDatabaseFolder(Home.path());
    TBackupTask Task(ID);
    EXPECT_FALSE(Runs(Task, QTime(3, 14, 59)));
    EXPECT_TRUE(Runs(Task, QTime(3, 15, 4)));
    EXPECT_FALSE(Runs(Task, QTime(3, 15, 9)));
    QStringList Kept = Before;
    Kept.removeFirst();
    Kept.removeOne(Unfinished);
    Kept.insert(Kept.size() - 1, Made + ".zip");
    EXPECT_EQ(Files(), Kept);
    EXPECT_EQ(There(Noted), Folder.filePath(Made + ".zip"));
    ASSERT_TRUE(ExtractArchive(Folder.filePath(Made + ".zip"), Home.path()));
    EXPECT_GT(QFileInfo(Home.filePath(Made + ".gbk")).size(), 100000);

    const QString Unpacked = Folder.filePath("TVN2_Autobackup_10012020031500");
    Folder.mkdir(Unpacked + ".zip"); // so the packed one can't be written
    Task.RunIfDue(QDateTime(QDate(2020, 1, 10), QTime(3, 15)));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Task.IsRunning(); }, 60000));
    EXPECT_EQ(There(Noted), Unpacked + ".gbk");
}
