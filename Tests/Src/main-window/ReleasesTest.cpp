#include "Platform/db/SqlText.h"
#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Src/core/database/ScriptCheck.h"
#include "Src/maker/patches/AutoPatcher.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Folders.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Src/main-window/MainWindow.h"

#include <QProcess>
#include <QRegularExpression>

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
    // Where a sequence once began says nothing, and whoever let it begin anew would give numbers out twice.
    Lines.replaceInStrings(QRegularExpression("^(CREATE GENERATOR .*) START WITH -?\\d+"), "\\1");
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

// All changes that lead from one text to the other, each below the name of its table or procedure.
std::string Changes(const QStringList& From, const QStringList& To)
{
    const QTemporaryDir Folder;
    QStringList Files;
    for (const QStringList* Lines : {&From, &To}) {
        Files += Folder.filePath(Lines == &From ? "is" : "shall-be");
        WriteFile(Files.last(), [&](QIODevice& File) { WriteAll(File, Lines->join('\n').toUtf8()); });
    }
    QProcess Comparing;
    Comparing.start("diff", QStringList{"-U1", "-F^\\(CREATE\\|ALTER\\)"} + Files);
    Comparing.waitForFinished(-1);
    return Comparing.readAllStandardOutput().toStdString();
}

void ExpectSameSchema(const QString& Upgraded, const QString& Today)
{
    const QStringList Is = SchemaOf(Upgraded), ShallBe = SchemaOf(Today);
    ASSERT_GT(ShallBe.size(), 5000);
    EXPECT_TRUE(Is == ShallBe) << Changes(Is, ShallBe);
}

// The rows of all tables, without the moments at which they were made. Where pharmacies add some of their
// own, it doesn't matter which number a row has.
QStringList RowsOf(const QString& File)
{
    TDatabase Database;
    Database.Connect(File);
    TTransaction Reading(Database);
    QStringList Rows;
    const auto Add = [&](const QString& Table, bool HasOwnNumbers) {
        ForEachRow(Reading, "SELECT * FROM " + Table, {}, [&](const TStatement& Row) {
            QStringList Values{Table};
            for (int At = 0; const TColumn& Column : Row.Columns()) {
                const QVariant Value = Row.Value(At++);
                const bool IsNumber = Column.Field.Name == "ID" || Column.Field.Name == "SEC";
                if (Value.typeId() != QMetaType::QDateTime && !(HasOwnNumbers && IsNumber))
                    Values += Value.toString();
            }
            Rows += Values.join('|');
        });
    };
    ForEachRow(Reading, R"(SELECT TRIM(RDB$RELATION_NAME),
                                  EXISTS (SELECT 1 FROM RDB$GENERATORS WHERE RDB$GENERATOR_NAME = TRIM(RDB$RELATION_NAME) || '_ID')
                           FROM RDB$RELATIONS
                           WHERE RDB$SYSTEM_FLAG = 0 AND RDB$VIEW_BLR IS NULL)",
               {}, [&](const TStatement& Table) { Add(Table.Value(0).toString(), Table.Value(1).toBool()); });
    Rows.sort();
    return Rows;
}

std::string Lacking(const QStringList& Rows, const QStringList& Others)
{
    QStringList Lacking;
    std::ranges::set_difference(Others, Rows, std::back_inserter(Lacking));
    return Lacking.join('\n').toStdString();
}

// Whoever gives a new row a number of his own choice in changes/ meets one that a pharmacy has added.
void AddOwnReport(const QString& File)
{
    TDatabase Database;
    Database.Connect(File);
    TTransaction Writing(Database);
    Execute(Writing, "INSERT INTO REPORT (ID, REPORT_NAME) VALUES (NEXT VALUE FOR REPORT_ID, 'Своя')");
    Writing.Commit();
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
    ~Releases() override { qunsetenv("CHANGES"); }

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
    GetQueryValue("SELECT COUNT(*) FROM DELIVERY_ITEM");    // from now on the connection knows its triggers
    TAutoPatcher().ApplyUpdates({Name});
    EXPECT_EQ(GetQueryValue("SELECT ERROR FROM TVN_AUTO_PATCHER"), "");
    Main.reset();
    Module.reset();
    ExpectTodays();
}

// No program starts on a database that has one, so nobody could take the interrupted upgrade back.
TEST_F(Releases, AtNoMomentOfAnUpgradeHasARightNoCheckValue)
{
    QProcess Printing;
    Printing.start(SourcePath("Database/upgrade"), {"--print", "1.0.0"});
    ASSERT_TRUE(Printing.waitForFinished(-1));
    const QString Script = QString::fromUtf8(Printing.readAllStandardOutput());
    Pharmacy.Database().Connect(Pharmacy.Path());
    for (const QStringList& Unit :
         CommittedAtOnce(SplitScript(Script.first(Script.indexOf("CREATE VIEW"))))) {
        for (const QString& Statement : Unit)
            Execute(Pharmacy.Transaction(), Statement);
        Pharmacy.Transaction().Commit();
        EXPECT_EQ(There("SELECT COUNT(*) FROM LICENCE L, OBJECT O WHERE L.SEC IS NULL OR O.SEC IS NULL"), 0);
        Pharmacy.Transaction().Commit();
    }
    EXPECT_EQ(There("SELECT COUNT(*) FROM OBJECT WHERE ID = 2653"), 1);
}

TEST(Release, EachSinceTheFirstBecomesTodays)
{
    const QDir Released(SourcePath("Database/released"));
    if (!Released.exists())
        GTEST_SKIP() << "There is no release yet.";
    const QTemporaryDir Folder;
    const QString Today = Folder.filePath("today.fdb"), Old = Folder.filePath("old.fdb");
    ASSERT_EQ(ResultOf("Database/create", {Today, "--for-anybody"}), 0);
    AddOwnReport(Today);
    const QStringList Expected = RowsOf(Today);
    for (const QString& Release : Released.entryList({"*.sql"})) {
        SCOPED_TRACE(Release.toStdString());
        QFile::remove(Old);
        ASSERT_EQ(ResultOf("Database/create", {Old, "--release", Release.chopped(4)}), 0);
        AddOwnReport(Old);
        ASSERT_EQ(ResultOf("Database/upgrade", {Old}), 0);
        ExpectSameSchema(Old, Today);
        const QStringList Rows = RowsOf(Old);
        EXPECT_EQ(Lacking(Rows, Expected), "") << "rows that only a new pharmacy has";
        EXPECT_EQ(Lacking(Expected, Rows), "") << "rows that only an older one has";
    }
}

// When a signal comes between two statements, isql leaves out the others and calls that a success.
TEST(Release, APharmacyThatWasOnlyHalfMadeOrUpgradedIsNotCalledReady)
{
    TTestDatabase Pharmacy;
    Pharmacy.Database().Disconnect();
    const QTemporaryDir Folder;
    const QString Half = Folder.filePath("half.fdb"), Stopped = Folder.filePath("isql-fb");
    WriteFile(Stopped, [](QIODevice& File) {
        WriteAll(File, R"(#!/bin/sh
case "$*" in *" -i "*) exit 0 ;; esac
PATH=${PATH#*:}
exec isql-fb "$@")");
    });
    QFile::setPermissions(Stopped, QFile::ReadOwner | QFile::ExeOwner);
    const auto Back = qScopeGuard([Before = qgetenv("PATH")] { qputenv("PATH", Before); });
    qputenv("PATH", Folder.path().toUtf8() + ':' + qgetenv("PATH"));
    EXPECT_NE(ResultOf("Database/upgrade", {Pharmacy.Path()}), 0);
    EXPECT_NE(ResultOf("Database/create", {Half, "--for-anybody"}), 0);
    EXPECT_FALSE(QFile::exists(Half));
}
