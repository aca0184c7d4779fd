// A simulated cash register: prints the path of its pseudo-terminal, then its paper.
//
//     CashRegister [family] [--link PATH]
//
// While it runs, the file PATH.fault names what is wrong with it.

#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFile>
#include <QTextStream>

namespace {

const QStringList Faults{"none",    // no fault
                         "paper",   // the paper has run out
                         "clock",   // the clock isn't set
                         "journal", // the journal is nearly full
                         "memory",  // the fiscal memory can't be written
                         "day",     // yesterday's report is due
                         "slow",    // prints for a while after each command
                         "busy",    // obeys each command, but says for ever that it is busy
                         "silent",  // obeys each command, but never answers
                         "late",    // each answer comes only when the next one is due
                         "twice",   // each answer comes twice
                         "cut",     // only half of each answer comes
                         "noise"};  // now and then a byte arrives wrong

QByteArray Spoilt(const QString& Fault, const QByteArray& Answer)
{
    static QByteArray Late;
    static int Count = 0;
    if (Fault == "busy")
        return QByteArray(1, '\x16');
    if (Fault == "silent")
        return {};
    if (Fault == "late")
        return std::exchange(Late, Answer);
    if (Fault == "twice")
        return Answer + Answer;
    if (Fault == "cut")
        return Answer.left(Answer.size() / 2);
    QByteArray Changed = Answer;
    if (Fault == "noise" && ++Count % 5 == 0)
        Changed[Count % Changed.size()] = 'x';
    return Changed;
}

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
    QString Fault;
    Terminal.BeforeAnswer = [&] {
        QFile File(Parser.value("link") + ".fault");
        const QString Named = File.open(QFile::ReadOnly) ? File.readAll().trimmed() : "none";
        if (std::exchange(Fault, Named) == Named)
            return;
        if (!Faults.contains(Fault))
            Out << "Unknown fault: " << Fault << Qt::endl;
        Device->IsPaperOut = Fault == "paper";
        Device->IsClockSet = Fault != "clock";
        Device->IsJournalEnding = Fault == "journal";
        Device->IsMemoryFaulty = Fault == "memory";
        Device->Till.IsReportDue = Fault == "day";
        Terminal.PrintingTime = std::chrono::milliseconds(Fault == "slow" ? 400 : 0);
    };
    Terminal.Spoil = [&](const QByteArray& Answer) { return Spoilt(Fault, Answer); };
    Device->Till.OnPaper = [&](const QString& Line) { Out << Line << Qt::endl; };
    Terminal.Serve(*Device);
}
