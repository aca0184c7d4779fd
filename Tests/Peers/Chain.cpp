// A simulated central server of a chain; prints its port. Users: loyalty / l0yal and store / st0re.
//
//     Chain [--port PORT]
//
// While it runs, GET /fault/NAME changes how it fails:
// none, dead, silent, lost, noxml, empty, cut or encoded.

#include "Tests/Peers/chain/ChainServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addOption({"port", "Listen on <port>; 0 takes any free one.", "port", "8080"});
    Parser.process(Application);
    TSimulatedChain Server(Parser.value("port").toInt());
    Server.Look([](TSimulatedChain& Chain) {
        for (int ID = 6; ID < 200; ++ID) // further articles of the sample pharmacy
            Chain.Stock[ID] = ID % 4 * 30;
        Chain.Orders.insert(700, {900, 1, "Спешно", {{1, 2}, {2, 1}}}); // from another pharmacy
    });
    if (Server.Port() == 0) {
        QTextStream(stderr) << "The port is taken: " << Parser.value("port") << Qt::endl;
        return 1;
    }
    QTextStream(stdout) << Server.Port() << Qt::endl;
    return Application.exec();
}
