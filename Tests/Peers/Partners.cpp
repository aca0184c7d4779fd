// Simulated services of the pharmacy's partners, for trying the program by hand; prints their ports.
//
//     Partners [--port PORT]
//
// The robot has the first port. It hands out whatever it is asked for, and prints
// that. The shared product list has the second port, and the card programmes of
// Pfizer and Merz have the next two: user "apteka", password "parola". The card
// 1234567 buys the sample pharmacy's products at a discount, 7654321 isn't active.

#include "Tests/Peers/partners/CardProgrammeServer.h"
#include "Tests/Peers/partners/RobotServer.h"
#include "Tests/Peers/partners/SharedListServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

namespace {

// Adds a few products that the sample pharmacy doesn't know yet.
void Publish(TSharedListServer& List)
{
    List.Lists["getProducts"].Entries =
        "<product><upc>TV90002</upc><keys><key name=\"Barcode1\" data=\"3809990900023\"/></keys>"
        "<name>ЛАЗАРЕНДА 5 МГ ТАБЛ. Х 30</name><manufacturer_id>303</manufacturer_id>"
        "<qty_in_package>30</qty_in_package><is_active>1</is_active></product>";
    List.Lists["getCodeChanges"].Entries =
        "<code_change><prev_upc>TV00002</prev_upc><new_upc>TV90001</new_upc></code_change>";
}

void Fill(TCardProgrammeServer& Programme, const std::vector<TCardProgrammeServer::TProduct>& Products)
{
    Programme.Products = Products;
    TCardProgrammeServer::TCard Card;
    for (const auto& Product : Products)
        Card.Left[Product.ID] = 3;
    Programme.Cards = {{"1234567", Card}, {"7654321", {false, {}, {}}}};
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
    TCardProgrammeServer Pfizer(TCardProgrammeServer::EDialect::Pfizer, First ? First + 2 : 0);
    TCardProgrammeServer Merz(TCardProgrammeServer::EDialect::Merz, First ? First + 3 : 0);
    Fill(Pfizer, {{"PF-103", "ИБРЕЛАН 400 МГ ТАБЛ. Х 20"},
                  {"PF-105", "МИГРЕНЕЛАН ТАБЛ. Х 10"},
                  {"PF-113", "ЛОПЕРВЕНА 2 МГ КАПС. Х 10"},
                  {"CF110", "ЕНАЛВИСТА 10 МГ ТАБЛ. Х 28"},
                  {"PF-900", "НОВАТОРЕНДА 20 МГ ТАБЛ. Х 30"}});
    Fill(Merz, {{"3809990000048", "ИБРЕЛАН КИДС СУСПЕНЗИЯ 100 МЛ"},
                {"3809990000116", "ГЪРЛЕВИТА ТАБЛ. ЗА СМУЧЕНЕ Х 24"}});
    QTextStream Out(stdout);
    for (const QString& Address : {Robot.Address(), SharedList.Address(), Pfizer.Address(), Merz.Address()})
        Out << Address << Qt::endl;
    const bool AllListen = Robot.Port() && SharedList.Port() && Pfizer.Port() && Merz.Port();
    return AllListen ? Application.exec() : 1;
}
