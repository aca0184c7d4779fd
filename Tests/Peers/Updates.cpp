// A simulated update server of the program's maker, over a folder on this computer; prints its address.
//
//     Updates FOLDER [--port PORT]
//
// While it runs, GET /fault/NAME changes how it fails: none, missing, silent, cut or changed.

#include "Tests/Peers/updates/UpdateServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addPositionalArgument("folder", "What it serves.");
    Parser.addOption({"port", "Listen on <port>; 0 takes any free one.", "port", "8070"});
    Parser.process(Application);
    if (Parser.positionalArguments().size() != 1)
        Parser.showHelp(1);
    TUpdateServer Server(Parser.value("port").toInt());
    if (Server.Port() == 0) {
        QTextStream(stderr) << "The port is taken: " << Parser.value("port") << Qt::endl;
        return 1;
    }
    Server.PutFolder(Parser.positionalArguments().front());
    QTextStream(stdout) << Server.Address() << Qt::endl;
    return Application.exec();
}
