#include <QApplication>

#include <benchmark/benchmark.h>

// Like the tests, the benchmarks run windows without a screen.
int main(int Count, char** Words)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication Application(Count, Words);
    benchmark::Initialize(&Count, Words);
    benchmark::RunSpecifiedBenchmarks();
}
