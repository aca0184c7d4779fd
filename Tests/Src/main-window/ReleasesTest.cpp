#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Src/maker/patches/AutoPatcher.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Folders.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Src/main-window/MainWindow.h"

#include <QProcess>

#include <algorithm>

// Databases of older releases must become what Database/create makes today, and keep their data. From the
// first release on, this fails when somebody changes a table and forgets Database/changes.

namespace {

const QString OwnLayout = "SELECT TEMPLATE FROM REPORT WHERE REPORT_NAME = 'Ценоразпис'";

int ResultOf(const QString& Program, const QStringList& Arguments)
{
    return QProcess::execute(Program.contains('/') ? SourcePath(Program) : Program, Arguments);
}

// All tables, views, procedures and triggers as isql prints them, and the rows that the program relies on.
QStringList SchemaOf(const QString& File)
{
    QProcess Extracting;
    Extracting.start("isql-fb", {"-x", "-ch", "UTF8", "-user", "SYSDBA", File});
    Extracting.waitForFinished(-1);
    QStringList Lines = QString::fromUtf8(Extracting.readAllStandardOutput()).split('\n');
    Lines.removeIf([](const QString& Line) { return Line.startsWith("/* CREATE DATABASE"); });
    TDatabase Database;
    Database.Connect(File);
    TTransaction Reading(Database);
    for (const char* Rows : {"SELECT VER_MAJOR, VER_MINOR, VER_RELEASE FROM COMPANY_DATA",
                             "SELECT ID, PARENT_ID, NAME, SEC FROM OBJECT ORDER BY ID",
                             R"(SELECT USER_ID, OBJECT_ID, IS_GRANTED
                                FROM LICENCE
                                WHERE USER_ID < 10
                                ORDER BY USER_ID, OBJECT_ID)",
                             R"(SELECT REPORT_NAME, MENU_ITEM_NAME, DATACLASS, IS_STATIC, TEMPLATE
                                FROM REPORT
                                WHERE REPORT_NAME <> 'Ценоразпис'
                                ORDER BY REPORT_NAME)"})
        ForEachRow(Reading, Rows, {}, [&](const TStatement& Row) {
            QStringList Values;
            for (int Column = 0; Column < static_cast<int>(Row.Columns().size()); ++Column)
                Values += Row.Value(Column).toString();
            Lines += Values.join('|');
        });
    return Lines;
}

void ExpectSameSchema(const QString& Upgraded, const QString& Today)
{
    const QStringList Is = SchemaOf(Upgraded), ShallBe = SchemaOf(Today);
    ASSERT_GT(ShallBe.size(), 5000);
    const auto [Found, Expected] = std::mismatch(Is.begin(), Is.end(), ShallBe.begin(), ShallBe.end());
    EXPECT_TRUE(Found == Is.end() && Expected == ShallBe.end())
        << "it is:\n"
        << Is.mid(Found - Is.begin(), 5).join('\n').toStdString() << "\nit shall be:\n"
        << ShallBe.mid(Expected - ShallBe.begin(), 5).join('\n').toStdString();
}

class Releases : public TMainWindowTest {
protected:
    void SetUp() override
    {
        qputenv("CHANGES", SourcePath("Tests/Src/main-window/older-release/changes").toUtf8());
        Pharmacy.Database().Disconnect();
        ASSERT_EQ(ResultOf("isql-fb",
                           {"-q", "-bail", "-ch", "UTF8", "-user", "SYSDBA", "-i",
                            SourcePath("Tests/Src/main-window/older-release/back.sql"), Pharmacy.Path()}),
                  0);
    }
    ~Releases() override
    {
        qunsetenv("CHANGES");
        qunsetenv("PATCH_PASSWORD");
    }

    void ExpectTodays()
    {
        Today.Database().Disconnect();
        ExpectSameSchema(Pharmacy.Path(), Today.Path());
        Pharmacy.Database().Connect(Pharmacy.Path());
        EXPECT_EQ(There(OwnLayout).toString(), "text \"своя\"");
        Today.Database().Connect(Today.Path());
        const QString Kept = "SELECT COUNT(*) || LIST(DISTINCT S.DESCRIPTION) FROM SALE_ITEM, SHELF S";
        EXPECT_EQ(There(Kept), FirstValue(Today.Transaction(), Kept));
    }

    TTestDatabase Today;
};

} // namespace

TEST_F(Releases, AnOlderPharmacyBecomesTodaysByTheScript)
{
    ASSERT_EQ(ResultOf("Database/upgrade", {Pharmacy.Path()}), 0);
    ExpectTodays();
}

TEST_F(Releases, AnOlderPharmacyBecomesTodaysByThePatchThatItsProgramApplies)
{
    const QTemporaryDir Folder;
    qputenv("PATCH_PASSWORD", "QWENT804mk217#");
    const auto GoOn = qScopeGuard(
        [Today = QCoreApplication::applicationVersion()] { QCoreApplication::setApplicationVersion(Today); });
    QCoreApplication::setApplicationVersion("1.0.0");
    ASSERT_EQ(ResultOf("tools/patch", {"1.0.0", Folder.path()}), 0);
    TUpdateServer Server;
    const QString Name = QDir(Folder.path()).entryList({"database-1.0.0-to-*"}).value(0);
    Server.Put('/' + Name, ReadFile(Folder.filePath(Name)));

    ASSERT_NO_FATAL_FAILURE(StartAs("Мария Петрова", "maria"));
    GeneralOptions->SetcAutoPatcherUpdatesUrl(Server.Address());
    GeneralOptions->Save();
    GetQueryValue("SELECT COUNT(*) FROM CUSTOMER_CONSENT"); // must not keep the patch from changing it
    TAutoPatcher().ApplyUpdates({Name});
    EXPECT_EQ(GetQueryValue("SELECT ERROR FROM TVN_AUTO_PATCHER"), "");
    Main.reset();
    Module.reset();
    ExpectTodays();
}

TEST(Release, EachSinceTheFirstBecomesTodays)
{
    const QDir Released(SourcePath("Database/released"));
    if (!Released.exists())
        GTEST_SKIP() << "There is no release yet.";
    const QTemporaryDir Folder;
    const QString Today = Folder.filePath("today.fdb"), Old = Folder.filePath("old.fdb");
    for (const QString& Release : Released.entryList({"*.sql"})) {
        SCOPED_TRACE(Release.toStdString());
        QFile::remove(Old);
        ASSERT_TRUE(QFile::exists(Today) || ResultOf("Database/create", {Today, "--for-anybody"}) == 0);
        ASSERT_EQ(ResultOf("Database/create", {Old, "--release", Release.chopped(4)}), 0);
        ASSERT_EQ(ResultOf("Database/upgrade", {Old}), 0);
        ExpectSameSchema(Old, Today);
    }
}
