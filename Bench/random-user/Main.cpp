// Users without a plan work in the program by chance, while the services around it fail now and then. Several
// share a pharmacy, and the power of their workstations fails, too. What nobody should ever see is reported:
// crashes, steps that take longer than anybody waits, errors of the database or of a programmer, windows that
// can't be left, books that don't balance. README tells how to use it; --help lists the options. The exit
// code is 0 when nothing was found.

#include "Bench/random-user/Pharmacy.h"
#include "Platform/db/DatabaseService.h"
#include "Platform/forms/Application.h"
#include "Platform/tables/SheetReader.h"
#include "Tests/Folders.h"

#include <QCommandLineParser>
#include <QDir>
#include <QLocale>
#include <QTemporaryDir>

int main(int Count, char** Words)
try {
    if (const std::optional<int> Ended = RunAsRestorer(Count, Words))
        return *Ended;
    if (const std::optional<int> Ended = RunAsXlsReader(Count, Words))
        return *Ended;
    constexpr char AtWork[] = "RANDOM_USER_AT_WORK";
    const bool IsWorkstation = Count > 1 && !qstrcmp(Words[1], "--workstation");
    if (!IsWorkstation &&
        qEnvironmentVariableIsSet(AtWork)) // the program starts itself again to send the distributor's orders
        return 0;
    qputenv("QT_QPA_PLATFORM", SmallestScreen());
    qputenv("QT_LOGGING_RULES", "default.warning=false"); // hides warnings of the platform
    qputenv("QT_HASH_SEED", "0");
    qputenv("FIREBIRD", SourcePath("Database/firebird").toUtf8());
    qputenv("TZ", "Europe/Sofia");
    qputenv("LC_ALL", "C.UTF-8"); // folders of the program have Bulgarian names
    TApplication Application(Count, Words);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    QCoreApplication::setApplicationName("Таворин");
    QCoreApplication::setApplicationVersion(TAVORIN_VERSION);
    if (IsWorkstation) {
        qputenv(AtWork, "1");
        return RunWorkstation(TShift::Read(Application.arguments().mid(2)));
    }

    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addPositionalArgument("folder",
                                 "A new one, in which the run leaves its logs, its steps and the database. "
                                 "Without it nothing stays.");
    Parser.addOptions({
        {"seed",
         "What chance begins with; chooses the services and every fifth time a user with few rights (1).",
         "number", "1"},
        {"steps", "Of each user (1500).", "number", "1500"},
        {"users", "On one pharmacy (1).", "number", "1"},
        {"only", "The menu lines to open, by the names of their actions.", "expression"},
        {"tasks",
         "That many everyday tasks, begun and finished, instead of what chance wants. The seed also changes "
         "settings and rights; with 4, 8, 12 ... they stay, and everybody must come through.",
         "number", "0"},
        {"script", "Repeats the steps of this file.", "file"},
        {"pharmacy", "Works on a copy of this database instead of the sample pharmacy.", "file"},
    });
    Parser.process(Application);
    const QStringList Named = Parser.positionalArguments();
    if (Named.size() > 1)
        Parser.showHelp(2);
    if (!TTestServer::IsAvailable()) {
        puts(
            "There is no database server: TAVORIN_SERVER names the folder that ./test unpacks, build/server.");
        return 77;
    }
    const QTemporaryDir Passing;
    const QString Folder = Named.isEmpty() ? Passing.filePath("run") : QDir(Named.first()).absolutePath();
    if (QDir(Folder).exists()) {
        puts("The folder exists already.");
        return 2;
    }
    QDir().mkpath(Folder);
    const QString Script = Parser.value("script");
    const QString Database = Parser.isSet("pharmacy") ? Parser.value("pharmacy") : BuildPath("sample.fdb");
    TPharmacyAtRandom Pharmacy(Folder, Database,
                               {.Folder = {},
                                .Seed = Parser.value("seed").toUInt(),
                                .Steps = Parser.value("steps").toInt(),
                                .Users = std::max(Parser.value("users").toInt(), 1),
                                .Only = Parser.value("only"),
                                .Script = Script.isEmpty() ? Script : QFileInfo(Script).absoluteFilePath(),
                                .Tasks = Parser.value("tasks").toInt()});
    return Pharmacy.Work() ? 0 : 1;
} catch (const EError& Error) {
    puts(qUtf8Printable("FAULT: " + Error.Message()));
    return 1;
}
