// A simulated gateway with the national services behind it; prints its port. If its port is free, the
// simulated tool server for the fund's checks runs, too.
//
//     Gateway [--port PORT] [--fault NAME]
//
// While it runs, GET /fault/NAME changes the fault.

#include "Tests/Peers/gateway/SimulatedGateway.h"
#include "Tests/Peers/gateway/ToolServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addOption({"port", "Listen on <port>; 0 takes any free one.", "port", "8090"});
    Parser.addOption({"fault", "One of: " + TSimulatedGateway::FaultNames.join(", "), "name", "none"});
    Parser.process(Application);

    const qsizetype Fault = TSimulatedGateway::FaultNames.indexOf(Parser.value("fault"));
    if (Fault < 0)
        Parser.showHelp(1);
    TSimulatedGateway Gateway(Parser.value("port").toInt());
    if (Gateway.Port() == 0) {
        QTextStream(stderr) << "The gateway's port is taken: " << Parser.value("port") << Qt::endl;
        return 1;
    }
    Gateway.Fault = TSimulatedGateway::EFault(Fault);
    const TSimulatedToolServer ToolServer(3060);
    QTextStream(stdout) << Gateway.Port() << Qt::endl;
    return Application.exec();
}
