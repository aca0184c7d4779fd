// A simulated cash register: prints the path of its pseudo-terminal, then its paper.
//
//     CashRegister [family] [--link PATH]
//
// SIGUSR1 takes its paper away and brings it back, SIGUSR2 makes its printer slow and fast again, SIGSTOP and SIGCONT
// keep it silent.

#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFile>
#include <QTextStream>

#include <atomic>
#include <csignal>

namespace {

std::atomic<bool> IsPaperOut = false, IsSlow = false;

} // namespace

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addPositionalArgument("family", "One of: " + SimulatedFamilies().join(", "), "[family]");
    Parser.addOption({"link", "Also make the register reachable as <path>.", "path"});
    Parser.process(Application);

    QTextStream Out(stdout);
    const auto Device = MakeSimulatedDevice(Parser.positionalArguments().value(0, "datecs"));
    if (!Device)
        Parser.showHelp(1);
    TPseudoTerminal Terminal;
    if (const QString Link = Parser.value("link"); !Link.isEmpty()) {
        if (QFileInfo(Link).isSymLink())
            QFile::remove(Link);
        if (!QFile::link(Terminal.Path(), Link)) {
            Out << "Can't make the link " << Link << Qt::endl;
            return 1;
        }
    }
    Out << Terminal.Path() << Qt::endl;
    std::signal(SIGUSR1, [](int) { IsPaperOut = !IsPaperOut; });
    std::signal(SIGUSR2, [](int) { IsSlow = !IsSlow; });
    Terminal.BeforeAnswer = [&] {
        Device->IsPaperOut = IsPaperOut;
        Terminal.PrintingTime = std::chrono::milliseconds(IsSlow ? 400 : 0);
    };
    Device->Till.OnPaper = [&](const QString& Line) { Out << Line << Qt::endl; };
    Terminal.Serve(*Device);
}
