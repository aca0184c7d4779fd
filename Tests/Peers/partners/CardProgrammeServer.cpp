#include "Tests/Peers/partners/CardProgrammeServer.h"

#include "Platform/values/Errors.h"
#include "Platform/xml/XMLDocument.h"

#include <QUrl>

#include <algorithm>

namespace {

const QString Prefix = "/api/";
const TCardProgrammeServer::TCard Nobodys{false, {}, {}};

QString TextOf(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLNode& Child : Node.ChildNodes())
        if (Child.Name() == Name)
            return Child.Text();
    throw EError("BAD_REQUEST: " + Name);
}

const TXMLNode& ItemsOf(const TXMLDocument& Document)
{
    for (const TXMLNode& Child : Document.Root()->ChildNodes())
        if (Child.Name() == "items")
            return Child;
    throw EError("BAD_REQUEST: items");
}

double NumberOf(const TXMLNode& Node, const QString& Name)
{
    bool IsNumber = false;
    const double Number = TextOf(Node, Name).toDouble(&IsNumber);
    return IsNumber ? Number : throw EError("BAD_REQUEST: " + Name);
}

QByteArray Element(const QByteArray& Name, const QString& Text)
{
    return "<" + Name + ">" + Text.toHtmlEscaped().toUtf8() + "</" + Name + ">";
}

// The value of a form's only field.
QByteArray FieldOf(const QByteArray& Body, const QByteArray& Name)
{
    if (!Body.startsWith(Name + "="))
        throw EError("BAD_REQUEST: " + Name);
    return QByteArray::fromPercentEncoding(QByteArray(Body.mid(Name.size() + 1)).replace('+', ' '));
}

} // namespace

TCardProgrammeServer::TCardProgrammeServer(EDialect Dialect, int Port)
    : FDialect(Dialect),
      FServer([this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }, Port)
{}

void TCardProgrammeServer::Answer(const THTTPRequest& Request, QTcpSocket& Socket)
{
    while (Fault == EFault::Silent && Socket.state() == QAbstractSocket::ConnectedState)
        Socket.waitForReadyRead(20);
    const QByteArray Whole = Serve(Request);
    if (Fault == EFault::None)
        Socket.write(THTTPServer::Reply(Whole));
    else if (Fault == EFault::Page)
        Socket.write(THTTPServer::Reply("<html><body>It works!<br></body>"));
    else if (Fault == EFault::Half)
        Socket.write(THTTPServer::Reply(Whole.first(Whole.size() * 2 / 3)));
}

QByteArray TCardProgrammeServer::Serve(const THTTPRequest& Request)
{
    const QMutexLocker Locked(&FMutex);
    QStringList Path = QString(Request.Path).mid(Prefix.size()).split('/');
    Asked << Path.join('/');
    for (QString& Segment : Path)
        Segment = QUrl::fromPercentEncoding(Segment.toUtf8());
    const QString Operation = Path.takeFirst();
    try {
        if (!FGuard.Accepts(Request))
            throw EError("UNAUTHORIZED");
        return Wrapped(Operation, ReplyTo(Operation, Path, Request));
    } catch (const EError& Error) {
        return Wrapped(Operation, {"NOK", Error.Message().toUtf8()});
    }
}

TCardProgrammeServer::TReply TCardProgrammeServer::ReplyTo(const QString& Operation, const QStringList& Path,
                                                           const THTTPRequest& Request)
{
    const bool IsPfizer = FDialect == EDialect::Pfizer;
    if (Operation == (IsPfizer ? "card" : "checkCard") && Path.size() == 2)
        return Cards.value(Path[1], Nobodys).IsActive ? TReply() : TReply{"NOK", "NO_ACTIVE"};
    if (Operation == (IsPfizer ? "version" : "getProducts") && Path.size() == 2 && Path[1].isEmpty())
        return ListProducts(Path[0]);
    if (Operation == (IsPfizer ? "product" : "checkProduct") && Path.size() == 5 && Path[4].isEmpty())
        return TellLimit(Path[1], Path[2], Path[3].toInt());
    if (Operation == "order" && IsPfizer && Request.Verb == "POST")
        return TakeOrder(FieldOf(Request.Body, "order"));
    if (Operation == "registerSale" && !IsPfizer && Request.Verb == "PUT")
        return TakeOrder(Request.Body);
    if (Operation == "store" && IsPfizer && Request.Verb == "POST")
        return TakeStock(FieldOf(Request.Body, "store"));
    throw EError("BAD_REQUEST: " + Request.Path);
}

TCardProgrammeServer::TReply TCardProgrammeServer::ListProducts(const QString& Known) const
{
    if (Known == Version)
        return {};
    QByteArray List;
    for (const TProduct& Product : Products) {
        QByteArray Texts = Element("id", Product.ID) + Element("name", Product.Name);
        Texts += FDialect == EDialect::Pfizer
                     ? Element("other_id", Product.FundCode)
                     : Element("nzok_code", Product.FundCode) + Element("barcode1", Product.Barcode1) +
                           Element("barcode2", Product.Barcode2) +
                           Element("is_active", Product.IsActive ? "true" : "false");
        List += "<product>" + Texts + "</product>\n";
    }
    return {"NOK", "OLD_VERSION",
            Element("version", Version) +
                (FDialect == EDialect::Pfizer ? "<data>" + List + "</data>" : List)};
}

TCardProgrammeServer::TReply TCardProgrammeServer::TellLimit(const QString& Card, const QString& Product,
                                                             int Packs) const
{
    const TCard Known = Cards.value(Card, Nobodys);
    if (!Known.IsActive || Packs < 1)
        return {"NOK", "NO_ACTIVE"};
    if (!Known.Left.contains(Product))
        return {"NOK", "NO_LIMIT"};
    const int Left = Known.Left[Product];
    const QByteArray Terms = Element("discount", Known.Discount) +
                             Element("count", QString::number(std::min(Packs, Left))) +
                             Element("max_count", QString::number(Left));
    return {"OK", "NO_ERROR", FDialect == EDialect::Pfizer ? "<product>" + Terms + "</product>" : Terms};
}

TCardProgrammeServer::TReply TCardProgrammeServer::TakeOrder(const QByteArray& Text)
{
    const TXMLDocument Document = TXMLDocument::FromBytes(Text);
    const QByteArray Supplier = FDialect == EDialect::Pfizer ? "distributed_by" : "supplier_eik";
    TOrder Order{TextOf(*Document.Root(), "id").toInt(), TextOf(*Document.Root(), "card"), {}};
    if (Document.Root()->Name() != (FDialect == EDialect::Pfizer ? "order" : "sale") ||
        TextOf(*Document.Root(), "protocol") != "" || TextOf(*Document.Root(), "version").isEmpty())
        throw EError("BAD_REQUEST");
    if (!Cards.value(Order.Card, Nobodys).IsActive)
        return {"NOK", "NO_ACTIVE"};
    QMap<QString, int> Left = Cards[Order.Card].Left;
    QByteArray Refused;
    for (const TXMLNode& Node : ItemsOf(Document).ChildNodes()) {
        if (Node.Name() != "item")
            continue;
        const int Cheaper = TextOf(Node, "count_discount").toInt(),
                  Others = TextOf(Node, "count_without_discount").toInt();
        const TItem Item{TextOf(Node, "product"), TextOf(Node, Supplier), Cheaper + Others,
                         NumberOf(Node, "price_discount"), NumberOf(Node, "discount")};
        if (Item.Packs < 1 || (Cheaper > 0) == (Others > 0) || (Cheaper > 0) != (Item.Discount > 0) ||
            NumberOf(Node, "price_without_discount") != (Others > 0 ? Item.Price : 0) ||
            Item.Supplier.isEmpty())
            throw EError("BAD_REQUEST: item");
        if (!Left.contains(Item.Product) || (Left[Item.Product] -= Item.Packs) < 0)
            Refused += Element("product", Item.Product);
        Order.Items.push_back(Item);
    }
    if (Order.Items.empty())
        throw EError("BAD_REQUEST: no items");
    if (!Refused.isEmpty())
        return {"NOK", "NO_LIMIT", "<products>" + Refused + "</products>"};
    if (Order.ID == 0) {
        Weighed.push_back(Order);
        return {};
    }
    if (std::ranges::count(Orders, Order.ID, &TOrder::ID) > 0)
        return {"NOK", "Продажбата вече е регистрирана."};
    Cards[Order.Card].Left = Left;
    Orders.push_back(Order);
    return {};
}

TCardProgrammeServer::TReply TCardProgrammeServer::TakeStock(const QByteArray& Text)
{
    const TXMLDocument Document = TXMLDocument::FromBytes(Text);
    if (TextOf(*Document.Root(), "id") != "apteka")
        throw EError("BAD_REQUEST: id");
    Stock.clear();
    for (const TXMLNode& Node : ItemsOf(Document).ChildNodes())
        if (Node.Name() == "item")
            Stock[TextOf(Node, "product")] = NumberOf(Node, "count");
    return {};
}

QByteArray TCardProgrammeServer::Wrapped(const QString& Operation, const TReply& Reply) const
{
    if (FDialect == EDialect::Pfizer)
        return "<result><code>" + Reply.Code + "</code><error>" + Reply.Reason + "</error>" + Reply.Content +
               "</result>";
    static const QMap<QString, QByteArray> Elements{{"checkCard", "card"},
                                                    {"getProducts", "products"},
                                                    {"checkProduct", "product_info"},
                                                    {"registerSale", "sale_register_result"}};
    const QByteArray Name = Elements.value(Operation, "error");
    return "<" + Name + "><response_info><error_code>" + Reply.Code + "</error_code><message>" +
           Reply.Reason + "</message></response_info>" + Reply.Content + "</" + Name + ">";
}
