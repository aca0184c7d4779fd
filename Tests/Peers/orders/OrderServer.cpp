#include "Tests/Peers/orders/OrderServer.h"

#include "Platform/values/CodePages.h"
#include "Tests/Peers/orders/ComponentWire.h"

#include <QSemaphore>
#include <QTcpServer>
#include <QTcpSocket>
#include <QtEndian>
#include <QThread>

#include <stdexcept>

namespace {

constexpr int Patience = 5000, MostBytes = 64 * 1024 * 1024;

bool ReadMore(QTcpSocket& Socket, QByteArray& Bytes)
{
    if (!Socket.waitForReadyRead(Patience))
        return false;
    Bytes += Socket.readAll();
    return true;
}

// The unpacked length, then the packed bytes.
QByteArray Packed(const QByteArray& File)
{
    const QByteArray Zipped = qCompress(File); // begins with the length in the other order of bytes
    QByteArray Length(4, '\0');
    qToLittleEndian<qint32>(qint32(File.size()), Length.data());
    return Length + Zipped.mid(4);
}

// The fields that follow a record's number in the order's file.
QStringList FieldsOf(const QStringList& Lines, const QString& Record)
{
    for (const QString& Line : Lines)
        if (Line.startsWith(Record + '\t'))
            return Line.mid(4).split('\t');
    return {};
}

struct TOrderedLine {
    QString Code, FundCode, Name;
    int Quantity;
};

std::vector<TOrderedLine> Ordered(const QStringList& Lines)
{
    std::vector<TOrderedLine> Goods;
    for (const QString& Line : Lines) {
        const QStringList Fields = Line.split('\t');
        if (Fields.first() != "011")
            continue;
        bool IsNumber = false;
        const int Quantity = Fields.value(4).toInt(&IsNumber);
        if (!IsNumber || Quantity <= 0 || Fields.value(1).toInt() <= 0 ||
            (Fields.size() != 5 && Fields.size() != 8))
            throw std::runtime_error("a line of the order can't be read: " + Line.toStdString());
        Goods.push_back({Fields[1], Fields[2], Fields[3], Quantity});
    }
    return Goods;
}

} // namespace

TOrderServer::TOrderServer(int Port)
{
    QSemaphore Listening;
    FThread.reset(QThread::create([&, Port] {
        auto First = std::make_unique<QTcpServer>();
        QTcpServer Second;
        for (int Try = 0; Try < 20 && !Second.isListening();
             ++Try) { // the other address may have this port in use
            First->close();
            if (!First->listen(QHostAddress(FirstAddress), quint16(Port)))
                break;
            Second.listen(QHostAddress(SecondAddress), First->serverPort());
        }
        FPort = Second.isListening() ? Second.serverPort() : 0;
        const quint16 Known = quint16(FPort);
        Listening.release();
        while (!FStopped) {
            if (FFirstDead)
                First->close();
            else if (!First->isListening())
                First->listen(QHostAddress(FirstAddress), Known);
            for (QTcpServer* Server : {First.get(), &Second})
                if (Server->isListening() && // two connections may come at once
                    (Server->hasPendingConnections() || Server->waitForNewConnection(10))) {
                    FWasFirstAsked = Server == First.get();
                    Serve(*std::unique_ptr<QTcpSocket>(Server->nextPendingConnection()));
                }
        }
    }));
    FThread->start();
    Listening.acquire();
}

TOrderServer::~TOrderServer()
{
    FStopped = true;
    FThread->wait();
}

void TOrderServer::Fail(EFault Fault, int Times)
{
    const QMutexLocker Lock(&FMutex);
    FFault = Fault;
    FFaults = Times;
}

void TOrderServer::AnswerStatus(const QList<int>& Codes)
{
    const QMutexLocker Lock(&FMutex);
    FStatusCodes = Codes;
}

QMap<QString, TOrderServer::TOrder> TOrderServer::Orders() const
{
    const QMutexLocker Lock(&FMutex);
    return FOrders;
}

QStringList TOrderServer::Complaints() const
{
    const QMutexLocker Lock(&FMutex);
    return FComplaints;
}

void TOrderServer::Refuse(const QString& Reason)
{
    const QMutexLocker Lock(&FMutex);
    FComplaints += Reason;
}

void TOrderServer::StaySilent(QTcpSocket& Socket) const
{
    while (!FStopped && !FHangsUp && Socket.state() == QAbstractSocket::ConnectedState)
        Socket.waitForReadyRead(20);
}

void TOrderServer::Serve(QTcpSocket& Socket)
{
    QByteArray Bytes;
    while (Bytes.size() < 4)
        if (!ReadMore(Socket, Bytes))
            return;
    const auto Length = qFromBigEndian<qint32>(Bytes.constData());
    if (Length < 8 || Length > MostBytes)
        return Refuse(QString("a length of %1").arg(Length));
    while (Bytes.size() < 4 + Length)
        if (!ReadMore(Socket, Bytes))
            return Refuse("the command is shorter than its length");
    const std::optional<TWireMessage> Command = ReadMessage(Bytes.mid(4, Length));
    if (!Command || Bytes.size() > 4 + Length)
        return Refuse("a command that is written wrongly: " +
                      QString::fromLatin1(Bytes.mid(9, 30).toPercentEncoding(" ")));

    EFault Fault = EFault::None;
    if (Command->Class == "TSubmitCommandEx" || Command->Class == "TGetDeliveriesCommand") {
        const QMutexLocker Lock(&FMutex);
        if (FFaults > 0 && FFaults--)
            Fault = FFault;
    }
    if (Fault == EFault::SilentBefore)
        return StaySilent(Socket);
    QByteArray Reply;
    try {
        const TWireMessage Refusal{"TSubmitResultEx",
                                   {{"CustomerAuthorized", true},
                                    {"ErrorCode", 5},
                                    {"ErrorMessage", "Надвишен е кредитният лимит."}}};
        Reply = WriteMessage(Fault == EFault::Refusing ? Refusal : Answer(*Command));
    } catch (const std::runtime_error& Error) {
        return Refuse(Error.what());
    }
    if (Fault == EFault::SilentAfter)
        return StaySilent(Socket);
    QByteArray Size(4, '\0');
    qToBigEndian<qint32>(qint32(Reply.size()), Size.data());
    Socket.write(Size + Reply);
    while (Socket.bytesToWrite() > 0 && Socket.waitForBytesWritten(Patience)) {
    }
    if (Socket.waitForReadyRead(200))
        Refuse("a second command in one connection");
    Socket.disconnectFromHost();
}

TWireMessage TOrderServer::Answer(const TWireMessage& Command)
{
    const QByteArray& Class = Command.Class;
    const int Customer = Command["Customer.CustomerCode"].toInt();
    const bool IsKnown =
        Passwords.contains(Customer) && Passwords[Customer] == Command["Customer.Password"].toString();
    const auto Known = [&](const char* Result, QVariantMap Values = {}) {
        Values["CustomerAuthorized"] = IsKnown;
        return TWireMessage{Result, Values};
    };
    const auto File = [&](const char* Result, const QByteArray& Data) {
        return Known(Result, {{"IsSuccessful", true},
                              {"FileSize", int(Data.size())},
                              {"Data", IsKnown ? Data : QByteArray()}});
    };
    const QMutexLocker Lock(&FMutex);
    if (Class == "TLoginCommand") {
        if (IsKnown)
            FLoggedIn += Customer;
        return Known("TLoginResult");
    }
    if (Class == "TReDirectOrderSettingsCommand")
        return Known(
            "TReDirectOrderSettingsResult",
            {{"Data", QString("<ROW><VAR_NAME>InternetAddress</VAR_NAME><VAR_VALUE>%1</VAR_VALUE></ROW>\r\n"
                              "<ROW><VAR_NAME>CustomerCode</VAR_NAME><VAR_VALUE>%2</VAR_VALUE></ROW>\r\n")
                          .arg(MovedTo)
                          .arg(Customer)
                          .toLatin1()}});
    if (Class == "TPriceListCommand")
        return File("TPriceListResult", Packed(Files["VERMAKCust.XML"]));
    if (Class == "TActionSaleListCommand")
        return File("TActionSaleListResult", Packed(Files["VERMAKASale.XML"]));
    if (Class == "TProducerListCommand")
        return File("TProducerListResult", Packed(Files["OrvelProducer.XML"]));
    if (Class == "TTargetActionListCommand") {
        QByteArray Sections;
        for (const char* Name : {"TargetAction.XML", "TargetActionItem.XML", "TargetActionRabat.XML"}) {
            const QByteArray Section = Packed(Files[Name]);
            QByteArray Length(4, '\0');
            qToLittleEndian<qint32>(qint32(Section.size()), Length.data());
            Sections += Length + Section;
        }
        return File("TTargetActionListResult", Sections);
    }
    if (Class == "TArticleTargetActionListCommand")
        return Known("TArticleTargetActionListResult",
                     {{"ArticleList",
                       FromWin1251(Files["ArticleTargetAction.XML"]).split("\r\n", Qt::SkipEmptyParts)}});
    if (Class == "TRoutesCommand2")
        return Known(
            "TRoutesResult2",
            {{"Routes", Routes}, {"DaysOfPayment", 30}, {"DiscountMethod", 1}, {"NZOKDaysOfPayment", 60}});
    if (Class == "TGetRabatCommandEx")
        return Known("TGetRabatResultEx", {{"DueRabatValue", Rebate},
                                           {"DueRabatValuePharmacyGroup", GroupRebate},
                                           {"isAllowed", IsRebateAllowed}});
    if (Class == "TAutoOrderReportCommand")
        return Known("TAutoOrderReportResult", {{"TotalTurnOver", 12500.4}, {"ETotalTurnOver", 9800.0}});
    if (!IsKnown) // a stranger isn't told what a pharmacy has ordered
        return {Class == "TAvailableCommand"          ? "TAvailableResult"
                : Class == "TGetDeliveriesCommand"    ? "TGetDeliveriesResult"
                : Class == "TTodayDeliveryCommand"    ? "TTodayDeliveryResponse"
                : Class == "TStatusCommand"           ? "TStatusResult"
                : Class == "TSubmitProformaCommandEx" ? "TSubmitProformaResultEx"
                                                      : "TSubmitResultEx",
                {}};
    if (Class == "TAvailableCommand") {
        QStringList There = Command["Articles"].toString().section('|', 0, 0).split(',');
        There.removeIf([this](const QString& Code) { return SoldOut.contains(Code); });
        return Known("TAvailableResult", {{"Articles", There.join(',')}});
    }
    if (Class == "TGetDeliveriesCommand") {
        QVariantList Items;
        for (const auto& [Name, Lines] : std::exchange(FDeliveries, {}))
            Items += QVariantMap{{"AutoDeliveryFileName", Name}, {"AutoDeliveryFile", Lines}};
        return Known("TGetDeliveriesResult", {{"Deliveries", Items}});
    }
    if (Class == "TTodayDeliveryCommand")
        return Known("TTodayDeliveryResponse",
                     {{"ArticleIDs", QStringList(SoldOut.begin(), SoldOut.end()).join(',')}});
    if (Class == "TStatusCommand") {
        const QString Name = Command["OrderName"].toString();
        const auto Found = FOrders.find(Name);
        int Code = Found == FOrders.end() ? -1 : 1;
        if (!FStatusCodes.isEmpty())
            Code = FStatusCodes.takeFirst();
        QVariantMap Status{{"StatusCode", Code},
                           {"StatusDescription", Code < 0    ? "Няма такава заявка"
                                                 : Code == 0 ? "Обработва се"
                                                             : "Приета"}};
        if (Code > 0 && Found != FOrders.end() && Command["ReturnRefusals"].toBool())
            if (const QStringList Refusals = RefusalsOf(*Found); !Refusals.isEmpty()) {
                Status["RefuseFileName"] = Name.chopped(4) + "_OTKAZI.TXT";
                Status["RefuseFile"] = Refusals;
            }
        return Known("TStatusResult", Status);
    }
    return Submit(Command, Customer);
}

TWireMessage TOrderServer::Submit(const TWireMessage& Command, int Customer)
{
    const QString Name = Command["AutoOrderFileName"].toString();
    const bool IsProforma = Command.Class == "TSubmitProformaCommandEx";
    TOrder Order{Customer, Command["AutoOrderFile"].toStringList(), IsProforma};
    if (!FLoggedIn.contains(Customer))
        throw std::runtime_error("an order without a login before it");
    if (FieldsOf(Order.Lines, "012").value(0).toInt() != Customer)
        throw std::runtime_error("an order in another pharmacy's name");
    if (!Name.endsWith(".lib") || Name.contains('/') || Name.contains('\\'))
        throw std::runtime_error("no name of an order: " + Name.toStdString());
    const auto Goods = Ordered(Order.Lines);
    QVariantMap Result{{"CustomerAuthorized", true}, {"isOrderAccepted", true}, {"ContentType", "text"}};
    const char* Class = IsProforma ? "TSubmitProformaResultEx" : "TSubmitResultEx";
    const auto Known = FOrders.find(Name);
    if (Goods.empty() || (Known != FOrders.end() && Known->Lines != Order.Lines)) {
        Result["isOrderAccepted"] = false;
        Result["ErrorCode"] = 2;
        Result["ErrorMessage"] = Goods.empty() ? "Заявката е празна." : "Вече има друга заявка с това име.";
        return {Class, Result};
    }
    if (IsProforma) {
        QStringList Paper{"ПРОФОРМА ФАКТУРА", {}};
        for (const TOrderedLine& Line : Goods)
            Paper += QString("%1  %2 x %3").arg(Line.Name).arg(Line.Quantity).arg(Line.Code);
        Result["RefuseFileName"] = Name.chopped(4) + "_PROFORMA.TXT";
        Result["RefuseFile"] = Paper;
        return {Class, Result};
    }
    if (Known != FOrders.end()) {
        ++Known->Times;
    } else {
        FOrders[Name] = Order;
        if (DeliversOrders)
            Deliver(Name, Order);
    }
    if (const QStringList Refusals = RefusalsOf(Order); !Refusals.isEmpty()) {
        Result["RefuseFileName"] = Name.chopped(4) + "_OTKAZI.TXT";
        Result["RefuseFile"] = Refusals;
    }
    return {Class, Result};
}

QStringList TOrderServer::RefusalsOf(const TOrder& Order) const
{
    QStringList Refusals;
    for (const TOrderedLine& Line : Ordered(Order.Lines))
        if (SoldOut.contains(Line.Code))
            Refusals += QString("%1\t%2\t%3 оп.").arg(Line.Code, Line.Name).arg(Line.Quantity);
    return Refusals;
}

// Makes a delivery file from an order, in the form of an invoice that the program takes over by itself.
void TOrderServer::Deliver(const QString& Name, const TOrder& Order)
{
    QStringList Lines;
    for (const TOrderedLine& Line : Ordered(Order.Lines)) {
        const double Price = Prices.value(Line.Code, 4.2);
        const auto Share = [Price](double Part) { return QString::number(Price * Part, 'f', 2); };
        if (!SoldOut.contains(Line.Code))
            Lines += QStringList{
                Line.Code + 'S',
                Line.Name,
                QString::number(Line.Quantity),
                "ОП",
                Share(1),
                Share(0.95),
                "20351231",
                "LA" + Line.Code,
                {},
                Share(1.5),
                {}}.join('\t');
    }
    const bool IsFund = FieldsOf(Order.Lines, "010").value(0) == "2";
    if (!Lines.isEmpty())
        FDeliveries.append(
            {QString("%1%2").arg(++FInvoiceNo, 10, 10, QChar('0')).arg(IsFund ? ".K$$" : ".S$$"), Lines});
}
