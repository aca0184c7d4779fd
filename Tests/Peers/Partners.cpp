// The services of the pharmacy's partners, for trying them by hand; prints where each listens.
//
//     Partners [--port PORT]
//
// The robot takes the first port. It hands out whatever it is asked for, and tells so here. The shared
// product list takes the second one: user "apteka" with the password "parola".

#include "Tests/Peers/partners/RobotServer.h"
#include "Tests/Peers/partners/SharedListServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

namespace {

// What is new since the sample pharmacy last asked.
void Publish(TSharedListServer& List)
{
    List.Lists["getProducts"].Entries =
        "<product><upc>TV90002</upc><keys><key name=\"Barcode1\" data=\"3809990900023\"/></keys>"
        "<name>ЛАЗАРЕНДА 5 МГ ТАБЛ. Х 30</name><manufacturer_id>303</manufacturer_id>"
        "<qty_in_package>30</qty_in_package><is_active>1</is_active></product>";
    List.Lists["getCodeChanges"].Entries =
        "<code_change><prev_upc>TV00002</prev_upc><new_upc>TV90001</new_upc></code_change>";
}

} // namespace

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addOption({"port", "The first <port>; 0 takes any free ones.", "port", "8130"});
    Parser.process(Application);
    const int First = Parser.value("port").toInt();
    TRobotServer Robot(First);
    Robot.OnOutput = [](const TRobotServer::TOutput& Output) {
        QTextStream(stdout) << "Robot, output " << Output.Destination << ": " << Output.Packs << " x "
                            << Output.Article << Qt::endl;
    };
    TSharedListServer SharedList(First ? First + 1 : 0);
    SharedList.Look(Publish);
    QTextStream(stdout) << Robot.Address() << Qt::endl << SharedList.Address() << Qt::endl;
    return Robot.Port() == 0 || SharedList.Port() == 0 ? 1 : Application.exec();
}
