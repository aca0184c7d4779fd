#include "Platform/db/DatabaseService.h"
#include "Platform/forms/Application.h"
#include "Platform/tables/SheetReader.h"
#include "Tests/Folders.h"

#include <QLocale>
#include <QNetworkProxyFactory>
#include <QTemporaryDir>

#include <gtest/gtest.h>

// Every test program runs its windows without a screen. It speaks Bulgarian and keeps Bulgarian time, like
// the program itself.
int main(int Count, char** Words)
{
    if (const std::optional<int> Ended = RunAsRestorer(Count, Words))
        return *Ended;
    if (const std::optional<int> Ended = RunAsXlsReader(Count, Words))
        return *Ended;
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("FIREBIRD", SourcePath("Database/firebird").toUtf8());
    qputenv("TZ", "Europe/Sofia");
    qputenv("TAVORIN_TEST", "1");
    const QTemporaryDir Temporary; // deleted at the end, with all files that the program has left there
    qputenv("TMPDIR", Temporary.path().toUtf8());
    const QTemporaryDir Settings;
    qputenv("TAVORIN_SETTINGS", Settings.path().toUtf8());
    qputenv("XDG_DATA_HOME", Settings.path().toUtf8());
    QNetworkProxyFactory::setUseSystemConfiguration(false); // the tests' servers run on this computer
    testing::InitGoogleTest(&Count, Words);
    TApplication Application(Count, Words);
    Application.setApplicationVersion(TAVORIN_VERSION);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    return RUN_ALL_TESTS();
}
