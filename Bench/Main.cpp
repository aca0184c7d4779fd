#include "Platform/db/DatabaseService.h"
#include "Platform/forms/Application.h"
#include "Tests/Folders.h"

#include <QLocale>

#include <benchmark/benchmark.h>

// Like the tests, the benchmarks run windows without a screen, and in Bulgarian.
int main(int Count, char** Words)
{
    if (const std::optional<int> Ended = RunAsRestorer(Count, Words))
        return *Ended;
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("FIREBIRD", SourcePath("Database/firebird").toUtf8());
    qputenv("TZ", "Europe/Sofia"); // the sample's last day is today by Bulgarian time
    TApplication Application(Count, Words);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    benchmark::Initialize(&Count, Words);
    benchmark::RunSpecifiedBenchmarks();
}
