// The services of the pharmacy's partners, for trying them by hand; prints where each listens.
//
//     Partners [--port PORT]
//
// The robot takes the first port. It hands out whatever it is asked for.

#include "Tests/Peers/partners/RobotServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addOption({"port", "The first <port>; 0 takes any free ones.", "port", "8130"});
    Parser.process(Application);
    const TRobotServer Robot(Parser.value("port").toInt());
    QTextStream(stdout) << Robot.Address() << Qt::endl;
    return Robot.Port() == 0 ? 1 : Application.exec();
}
