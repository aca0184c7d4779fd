#include "Tests/Peers/partners/SharedListServer.h"

#include "Platform/values/Errors.h"
#include "Platform/xml/XMLDocument.h"

namespace {

QString Status(const QString& Code, const QString& Message = {})
{
    return "<error_code>" + Code + "</error_code><message>" + Message.toHtmlEscaped() + "</message>";
}

void TakeEntries(const TXMLNode& Node, QMap<QString, QStringList>& Entries)
{
    const bool IsEntry = !Node.Name().endsWith('s') && Node.Name() != "partner_info";
    if (!IsEntry) {
        for (const TXMLNode& Child : Node.ChildNodes())
            if (Child.IsElement())
                TakeEntries(Child, Entries);
        return;
    }
    QStringList Values;
    for (const TXMLNode& Child : Node.ChildNodes())
        Values += Child.Text();
    Entries[Node.Name()] += Values.join('|');
}

} // namespace

TSharedListServer::TSharedListServer(int Port)
    : Lists{{"getProducts", {"products", 1, {}}},
            {"getManufacturers", {"manufacturers", 1, {}}},
            {"getSuppliers", {"suppliers", 1, {}}},
            {"getMappings", {"mappings", 1, {}}},
            {"getCodeChanges", {"code_changes", 1, {}}}},
      FServer([this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }, Port)
{}

void TSharedListServer::Answer(const THTTPRequest& Request, QTcpSocket& Socket)
{
    while (IsSilent && Socket.state() == QAbstractSocket::ConnectedState)
        Socket.waitForReadyRead(20);
    const QByteArray Whole = Serve(Request);
    Socket.write(THTTPServer::Reply(CutsLists ? Whole.first(Whole.size() * 2 / 3) : Whole));
}

QByteArray TSharedListServer::Serve(const THTTPRequest& Request)
{
    const QMutexLocker Locked(&FMutex);
    const QStringList Path = QString(Request.Path).section('/', 2).split('/');
    Asked += Path.join('/');
    try {
        if (!FGuard.Accepts(Request))
            throw EError("UNAUTHORIZED");
        if (Unavailable > 0 && Unavailable--)
            throw EError("Опитайте по-късно");
        const QString Answer =
            Request.Verb == "GET" ? ListNews(Path[0], Path.value(1)) : TakeDocument(Path[0], Request.Body);
        return (Status("ok") + Answer).toUtf8();
    } catch (const EError& Error) {
        return Status("E1", Error.Message()).toUtf8();
    }
}

QString TSharedListServer::ListNews(const QString& Operation, const QString& Known) const
{
    if (!Lists.contains(Operation))
        throw EError("UNKNOWN " + Operation);
    const TList& List = Lists[Operation];
    const QString Version = QString::number(List.Version);
    return "<response version=\"" + Version + "\"><" + List.Name +
           (Known == Version ? "/>" : '>' + List.Entries + "</" + List.Name + '>') + "</response>";
}

QString TSharedListServer::TakeDocument(const QString& Operation, const QByteArray& Body)
{
    if (!QStringList{"registerPartnerProducts", "registerPartnerMappings", "requestProducts"}.contains(
            Operation))
        throw EError("UNKNOWN " + Operation);
    const TXMLDocument Document = TXMLDocument::FromBytes(Body); // raises when the bytes are no document
    QMap<QString, QStringList> Entries;
    TakeEntries(*Document.Root(), Entries);
    for (auto Kind = Entries.cbegin(); Kind != Entries.cend(); ++Kind)
        Received[Operation == "requestProducts" ? "request" : Kind.key()] += Kind.value();
    if (Operation != "requestProducts")
        return {};
    QString Results;
    for (const QString& Product : Entries["product"])
        Results += QString("<request_result><product_id>%1</product_id><request_id>%2</request_id>"
                           "<message>%3</message></request_result>")
                       .arg(Product.section('|', 0, 0))
                       .arg(Refusal.isEmpty() ? ++LastRequest : -1)
                       .arg(Refusal);
    return "<request_results>" + Results + "</request_results>";
}
