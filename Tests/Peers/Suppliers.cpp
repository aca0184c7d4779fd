// The simulated order server of the distributor, and an ordering service of each dialect, for trying orders
// by hand; prints their ports, that of the order server first.
//
//     Suppliers [--port PORT] [--services PORT] [--catalogue FOLDER] [--goods FILE]
//
// The order server listens at 127.0.0.1 and 127.0.0.2. It knows the pharmacy 4711 with the password "parola",
// and its sites 4712 and 4713 with "parola2" and "parola3".
//
// The services have ports in a row: that of the distributor, of a supplier with the sticker SA, and of any
// other one. Their address is http://127.0.0.1:PORT/orders. The user is "apteka" with the password "парола",
// for 4712 "apteka2" with "парола2".

#include "Platform/files/Files.h"
#include "Tests/Peers/orders/OrderingService.h"
#include "Tests/Peers/orders/OrderServer.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>
#include <QTextStream>

#include <algorithm>

int main(int Count, char** Words)
{
    QCoreApplication Application(Count, Words);
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addOption({"port", "The order server's <port>.", "port", "3051"});
    Parser.addOption({"services", "The <port> of the first ordering service.", "port", "8120"});
    Parser.addOption({"catalogue",
                      "The distributor's catalogue, as Database/sample/chain/make puts it into a <folder>.",
                      "folder"});
    Parser.addOption({"goods",
                      "What the suppliers sell: a <file> of lines code;code of the fund;price;fund's price;discount;name.",
                      "file"});
    Parser.process(Application);

    using enum TOrderingService::EDialect;
    const int First = Parser.value("services").toInt();
    TOrderServer Server(Parser.value("port").toInt());
    Server.Passwords.insert({{4712, "parola2"}, {4713, "parola3"}});
    if (Parser.isSet("catalogue"))
        for (const QFileInfo& File : QDir(Parser.value("catalogue")).entryInfoList({"*.XML"}))
            Server.Files[File.fileName()] = ReadFile(File.filePath());
    QMap<QString, TOrderingService::TGoods> Known;
    if (Parser.isSet("goods"))
        for (const QString& Line : QString::fromUtf8(ReadFile(Parser.value("goods"))).split('\n'))
            if (const QStringList Words = Line.trimmed().split(';'); Words.size() == 6) {
                TOrderingService::TGoods& Goods = Known[Words[0]];
                Goods.Code = Words[0];
                Goods.Name = Words[5];
                Goods.FundCode = Words[1];
                Goods.Price = Currency(Words[2].toDouble());
                Goods.FundPrice = Currency(Words[3].toDouble());
                Goods.Discount = int(Words[4].toDouble());
                Server.Prices[Words[0]] = Words[2].toDouble();
            }
    TOrderingService Services[] = {TOrderingService(Distributor, First),
                                   TOrderingService(Resource, First + 1), TOrderingService(Plain, First + 2)};
    QTextStream(stdout) << Server.Port() << Qt::endl;
    const auto CodeOf = [&](const TOrderingService& Service, int ID) { // as the sample pharmacy knows them
        return &Service == &Services[0]   ? QString::number(100000 + ID)
               : &Service == &Services[1] ? QString("M%1").arg(ID, 5, 10, QChar('0'))
                                          : QString("L-%1").arg(ID);
    };
    for (TOrderingService& Service : Services) {
        Service.Sites = {{"apteka2", "парола2", "4712"}};
        for (int ID = 1; ID < 200; ++ID) // all other goods that the pharmacy orders
            if (const QString Code = CodeOf(Service, ID);
                std::ranges::count(Service.Goods, Code, &TOrderingService::TGoods::Code) == 0) {
                TOrderingService::TGoods Unknown;
                Unknown.Code = Code;
                Unknown.Name = "Стока " + Code;
                Unknown.Price = 5;
                Unknown.FundPrice = 4;
                Service.Goods.push_back(Known.value(Code, Unknown));
            }
        QTextStream(stdout) << Service.Port() << Qt::endl;
        if (Service.Port() == 0)
            return 1;
    }
    return Server.Port() == 0 ? 1 : Application.exec();
}
