#include "Tests/Peers/chain/ChainServer.h"

#include "Platform/values/Errors.h"

#include <QDateTime>
#include <QUrl>

namespace {

const QString Root = "/OvC1WS/api/";
const QStringList PartnerStatuses{"Нова", "Изпълнена", "Изпълнена частично", "Отказана"};

QString AttributeOf(const TXMLNode* Node, const QString& Name)
{
    for (const TXMLAttribute& Attribute : Node->Attributes())
        if (Attribute.Name == Name)
            return Attribute.Value;
    throw EError("INCORRECT_PARAMETERS");
}

int IntegerOf(const TXMLNode* Node, const QString& Name)
{
    bool IsNumber = false;
    const int Value = AttributeOf(Node, Name).toInt(&IsNumber);
    return IsNumber ? Value : throw EError("INCORRECT_PARAMETERS");
}

const TXMLNode* ChildOf(const TXMLNode* Node, const QString& Name)
{
    for (const TXMLNode& Child : Node->ChildNodes())
        if (Child.Name() == Name)
            return &Child;
    throw EError("INCORRECT_PARAMETERS");
}

void Set(TXMLNode& Node, const QList<std::pair<QString, QString>>& Attributes)
{
    for (const auto& [Name, Value] : Attributes)
        Node.SetAttribute(Name, Value);
}

QString Number(double Value)
{
    return QString::number(Value, 'g', 15);
}

QString Now()
{
    return QDateTime::currentDateTime().toUTC().toString(Qt::ISODateWithMs);
}

} // namespace

TSimulatedChain::TSimulatedChain(int Port)
    : FServer([this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }, Port)
{
    const QMutexLocker Locked(&FMutex);
    ServeLoyalty();
    ServeOrders();
    ServePartners();
}

void TSimulatedChain::Answer(const THTTPRequest& Request, QTcpSocket& Socket)
{
    // Lets people who try the program by hand choose a fault: GET /fault/silent
    if (const auto Named = FaultNames.indexOf(Request.Path.mid(7));
        Request.Path.startsWith("/fault/") && Named >= 0) {
        Fault = EFault(Named);
        Socket.write(THTTPServer::Reply("OK\n"));
        return;
    }
    while (Fault == EFault::Silent && Socket.state() == QAbstractSocket::ConnectedState)
        Socket.waitForReadyRead(20);
    if (Fault == EFault::Dead)
        return;
    const QByteArray Whole = Serve(Request);
    const QByteArray Body = Whole.mid(Whole.indexOf("\r\n\r\n") + 4);
    switch (Fault) {
    case EFault::Lost:
        return;
    case EFault::NoXML:
        return void(Socket.write(THTTPServer::Reply("<html><body>It works!<br></body>")));
    case EFault::Empty:
        return void(Socket.write(THTTPServer::Reply({})));
    case EFault::Cut:
        return void(Socket.write(THTTPServer::Reply(Body.left(Body.size() / 2))));
    case EFault::Encoded: {
        const QString Text = QString::fromUtf8(Body);
        return void(
            Socket.write(THTTPServer::Reply({reinterpret_cast<const char*>(Text.utf16()), Text.size() * 2})));
    }
    default:
        Socket.write(Whole);
    }
}

QByteArray TSimulatedChain::Serve(const THTTPRequest& Request)
{
    const QMutexLocker Locked(&FMutex);
    if (Request.Path == "/OvCWS/WS")
        return Availability.Answer(Request, Stock);
    const QString Whole = Request.Path;
    QStringList Path = Whole.mid(Root.size()).split('/');
    QString Name = Path.takeFirst();
    const bool IsStores = Name == "pharmacyOrder" || Name == "availableArticles";
    if (Name == "pharmacyOrder")
        Name = Path.takeFirst();
    for (QString& Segment : Path)
        Segment = QUrl::fromPercentEncoding(Segment.toUtf8());
    if (!Whole.startsWith(Root) || !FServices.contains(Name))
        return THTTPServer::Reply({}, "404 Not Found");

    Asked << Name + "/" + Path.join('/');
    LastBody = Request.Body;
    if (OnAsked)
        OnAsked();
    if (!(IsStores ? FStore : FLoyalty).Accepts(Request)) // without a valid token the answer isn't a document
        return THTTPServer::Reply("<error_code>UNAUTHORIZED</error_code><message></message>");
    TXMLDocument Reply("reply");
    QString Refusal;
    try {
        const TXMLDocument Body =
            Request.Verb == "POST" ? TXMLDocument::FromBytes(Request.Body) : TXMLDocument();
        FServices[Name](Path, Body.Root(), *Reply.Root());
    } catch (const EError& Error) {
        Refusal = Error.Message();
    }
    Reply.Root()->AddChild("error_code", Refusal.isEmpty() ? "ok" : Refusal);
    Reply.Root()->AddChild("message", "");
    return THTTPServer::Reply(Reply.ToBytes());
}

// The event of a document. It stays the same, however often the document is told.
int TSimulatedChain::EventOf(const QString& Kind, const QString& ID, bool& IsNew)
{
    IsNew = !FEvents.contains(Kind + ID);
    if (IsNew)
        FEvents.insert(Kind + ID, 1000 + int(FEvents.size()));
    return FEvents[Kind + ID];
}

QList<int> TSimulatedChain::SalesWithPoints() const
{
    const QString Kind = "sale";
    QList<int> Sales;
    for (const QString& Event : FEvents.keys())
        if (Event.startsWith(Kind))
            Sales += Event.mid(Kind.size()).toInt();
    return Sales;
}

void TSimulatedChain::ServeLoyalty()
{
    const auto CardOf = [this](const QString& Barcode) -> TCard& {
        const auto Card = Cards.find(Barcode);
        return Card == Cards.end() ? throw EError("INCORRECT_PARAMETERS") : *Card;
    };
    const auto Tell = [](TXMLNode& Reply, const TCard& Card) {
        Reply.AddChild("is_active", Card.IsActive ? "true" : "false");
        Reply.AddChild("points_accumulated", Number(Card.Points));
    };
    const auto Spend = [](TCard& Card, double Points) {
        if (!Card.IsActive)
            throw EError("INACTIVE_CARD");
        if (Points > Card.Points)
            throw EError("Недостатъчно точки.");
        Card.Points -= Points;
        Card.Spent += Points;
    };
    FServices["ping"] = [](const QStringList&, const TXMLNode*, TXMLNode&) {};
    FServices["checkCustomerCard"] = [=](const QStringList& Path, const TXMLNode*, TXMLNode& Reply) {
        Tell(Reply, CardOf(Path[0]));
    };
    FServices["synchCustomer"] = [=, this](const QStringList&, const TXMLNode* Customer, TXMLNode& Reply) {
        const QString Barcode = AttributeOf(Customer, "barcode"),
                      Before = AttributeOf(Customer, "prev_barcode");
        if (Barcode != Before && Cards.contains(Barcode) && Cards.contains(Before))
            throw EError("CARD_IN_USE");
        if (!Cards.contains(Barcode))
            Cards.insert(Barcode, Cards.contains(Before) ? Cards.take(Before) : TCard{true, 0});
        Tell(Reply, CardOf(Barcode));
    };
    FServices["schemaInfo"] = [=](const QStringList& Path, const TXMLNode*, TXMLNode& Reply) {
        CardOf(Path[0]);
        for (const auto& [Name, Value] : {std::pair("bonus_points_coeff", "1"),
                                          {"use_points_discount_conversion", "true"},
                                          {"use_points_articles_conversion", "TRUE"},
                                          {"bonus_points_conversion_coeff", "0.03"},
                                          {"use_articles_in_active_promotion", "false"}})
            Reply.AddChild(Name, Value);
    };
    FServices["schemaDescription"] =
        FServices["bonusArticlesDescription"] = [](const QStringList&, const TXMLNode*, TXMLNode& Reply) {
            Reply.AddChild("html_preview", "<b>1 лв. = 1 точка</b>");
        };
    FServices["generatePoints"] = [=, this](const QStringList& Path, const TXMLNode* Sale, TXMLNode& Reply) {
        TCard& Card = CardOf(Path[0]);
        const double Points = std::floor(AttributeOf(Sale, "total_amount").toDouble());
        Tell(Reply, Card);
        Reply.AddChild("current_points_accumulated", Number(Points));
        Reply.AddChild("generation_description", "1 лв. = 1 точка");
        if (AttributeOf(Sale, "id") == "-1")
            return;
        bool IsNew = false;
        Reply.AddChild("loyalty_event_id", QString::number(EventOf("sale", AttributeOf(Sale, "id"), IsNew)));
        if (IsNew)
            Card.Points += Points;
    };
    FServices["convertPointsToDiscount"] = [=, this](const QStringList& Path, const TXMLNode* Conversion,
                                                     TXMLNode& Reply) {
        TCard& Card = CardOf(Path[0]);
        Spend(Card, AttributeOf(Conversion, "points_given").toDouble());
        bool IsNew = false;
        Tell(Reply, Card);
        Reply.AddChild("loyalty_event_id",
                       QString::number(EventOf("discount", QString::number(FEvents.size()), IsNew)));
    };
    FServices["loyaltyArticles"] = [=](const QStringList& Path, const TXMLNode*, TXMLNode& Reply) {
        const QString Version = "20240305140709";
        const bool IsKnown = Path.last() == Version;
        Tell(Reply, CardOf(Path[0]));
        Set(Reply, {{"is_update_needed", IsKnown ? "false" : "true"}, {"current_nom_version", Version}});
        if (!IsKnown)
            Set(*Reply.AddChild("loyalty_articles")->AddChild("loyalty_article"),
                {{"id", "1"}, {"pack_quantity", "1"}, {"bonus_points", "50"}});
    };
    FServices["convertPointsToArticles"] = [=, this](const QStringList& Path, const TXMLNode* Issue,
                                                     TXMLNode& Reply) {
        double Points = 0;
        for (const TXMLNode& Article : ChildOf(Issue, "loyalty_articles")->ChildNodes())
            Points += AttributeOf(&Article, "bonus_points").toDouble();
        TCard& Card = CardOf(Path[0]);
        bool IsNew = !FEvents.contains("issue" + AttributeOf(Issue, "id"));
        if (IsNew)
            Spend(Card, Points);
        Tell(Reply, Card);
        Reply.AddChild("bonus_points_used", Number(Points));
        Reply.AddChild("loyalty_event_id",
                       QString::number(EventOf("issue", AttributeOf(Issue, "id"), IsNew)));
    };
}

void TSimulatedChain::ServeOrders()
{
    FServices["availableArticles"] = [this](const QStringList&, const TXMLNode*, TXMLNode& Reply) {
        TXMLNode* List = Reply.AddChild("available_articles");
        for (const auto& [Article, Quantity] : Stock.asKeyValueRange())
            Set(*List->AddChild("available_article"), {{"id", QString::number(Article)},
                                                       {"quantity_left", QString::number(Quantity)},
                                                       {"del_type_id", "1"}});
    };
    FServices["order"] = [this](const QStringList& Path, const TXMLNode* Order, TXMLNode& Reply) {
        TOrder New{Path[0].toInt(), IntegerOf(Order, "del_type_id"), AttributeOf(Order, "remark"), {}};
        for (const TXMLNode& Item : ChildOf(Order, "items")->ChildNodes())
            New.Quantities[IntegerOf(&Item, "article_id")] += IntegerOf(&Item, "quantity");
        const int ID = 700 + int(Orders.size());
        Orders.insert(ID, New);
        Set(Reply, {{"order_id", QString::number(ID)}, {"total_amount", "12.5"}});
    };
    const auto Describe = [](TXMLNode& Node, int ID, const TOrder& Order) {
        Set(Node, {{"order_id", QString::number(ID)},
                   {"order_date", "2024-03-05T10:20:30.000+02:00"},
                   {"order_status_id", QString::number(Order.Status)},
                   {"order_status", QStringList{"", "Нова", "Обработена", "Отказана"}.value(Order.Status)},
                   {"processing_date", Now()},
                   {"total_amount", "12.5"},
                   {"del_type_id", QString::number(Order.DelType)},
                   {"dest_doc_id", QString::number(Order.DeliveryID)},
                   {"client_pharm_id", "17"},
                   {"client_pharm_name", "Аптека 17"},
                   {"store_pharm_id", QString::number(Order.Store)},
                   {"store_pharm_name", "Централен склад"},
                   {"remark", Order.Remark},
                   {"client_remark", Order.Remark}});
    };
    for (const auto& [Report, Element] : {std::pair("pharmacyOrdersReport", "pharmacy_order"),
                                          {"centralOrdersReport", "central_store_order"}})
        FServices[Report] = [=, this, Element = Element](const QStringList& Path, const TXMLNode*,
                                                         TXMLNode& Reply) {
            TXMLNode* List = Reply.AddChild("items");
            List->AddText("\n");
            for (const auto& [ID, Order] : Orders.asKeyValueRange())
                if (Path[2] == "-1" || Path[2].toInt() == ID)
                    Describe(*List->AddChild(Element), ID, Order);
        };
    FServices["pharmacyOrderDetails"] = [=, this](const QStringList& Path, const TXMLNode*, TXMLNode& Reply) {
        const auto Order = Orders.find(Path[0].toInt());
        if (Order == Orders.end())
            throw EError("INCORRECT_PARAMETERS");
        Describe(Reply, Order.key(), *Order);
        TXMLNode* List = Reply.AddChild("items");
        for (const auto& [Article, Quantity] : Order->Quantities.asKeyValueRange())
            Set(*List->AddChild("pharmacy_order_item"),
                {{"article_id", QString::number(Article)}, {"quantity", QString::number(Quantity)}});
    };
    FServices["processOrder"] = [this](const QStringList& Path, const TXMLNode* Transfer, TXMLNode& Reply) {
        const auto Order = Orders.find(IntegerOf(Transfer, "order_id"));
        if (Order == Orders.end())
            throw EError("INCORRECT_PARAMETERS");
        if (Order->Status != 1) {
            Set(Reply, {{"messages", "Заявката вече е обработена."}});
            throw EError("Заявката вече е обработена.");
        }
        Order->Status = Path[0] == "0" ? 2 : 3;
        Set(Reply, {{"transfer_id", "31"},
                    {"src_doc_id", "-1"},
                    {"dest_doc_id", "-1"},
                    {"src_document_no", "44"},
                    {"dest_document_no", "55"},
                    {"total_amount", "12.5"},
                    {"messages", ""}});
    };
    FServices["orderChainInfo"] = [](const QStringList&, const TXMLNode*, TXMLNode& Reply) {
        Set(Reply, {{"order_pharmacy_ids", "17,18"}});
        TXMLNode* List = Reply.AddChild("pharmacies");
        Set(*List->AddChild("pharmacy"), {{"id", "17"}, {"name", "Аптека 17"}});
        Set(*List->AddChild("pharmacy"), {{"id", "18"}, {"name", "Аптека 18"}});
    };
    FServices["orderArticlesInfo"] = [this](const QStringList&, const TXMLNode* Parameters, TXMLNode& Reply) {
        QMap<QString, QString> Data;
        for (const TXMLNode& Parameter : Parameters->ChildNodes())
            Data[AttributeOf(&Parameter, "name")] = AttributeOf(&Parameter, "data");
        TXMLNode* List = Reply.AddChild("articles");
        for (const QString& Article : Data["article_ids"].split(','))
            for (const QString& Pharmacy : Data["pharm_ids"].split(','))
                Set(*List->AddChild("article"), {{"id", Article},
                                                 {"pharm_id", Pharmacy},
                                                 {"quantity_left1", QString::number(Stock[Article.toInt()])},
                                                 {"quantity_left2", ""},
                                                 {"given_quantity1", "3"},
                                                 {"given_quantity2", "0"},
                                                 {"min_expiry_date", "2031-06-30T00:00:00+03:00"}});
    };
}

void TSimulatedChain::ServePartners()
{
    FServices["partnerOrders"] = [this](const QStringList& Path, const TXMLNode*, TXMLNode& Reply) {
        TXMLNode* List = Reply.AddChild("partner_orders");
        for (const auto& [ID, Order] : PartnerOrders.asKeyValueRange())
            if (Path.last() == "-1" || Path.last().toInt() == ID)
                Set(*List->AddChild("partner_order"), {{"order_id", QString::number(ID)},
                                                       {"order_date", Now()},
                                                       {"partner_id", "3"},
                                                       {"partner_name", "Клиника"},
                                                       {"partner_pin", "П-3"},
                                                       {"partner_type_id", "1"},
                                                       {"patient_name", "Ива Петрова"},
                                                       {"patient_tel", "0888"},
                                                       {"patient_address", "София"},
                                                       {"order_total", "20.4"},
                                                       {"order_status_code", QString::number(Order.Status)},
                                                       {"order_status", PartnerStatuses[Order.Status]}});
    };
    FServices["partnerOrder"] = [this](const QStringList& Path, const TXMLNode*, TXMLNode& Reply) {
        const auto Order = PartnerOrders.find(Path.last().toInt());
        const bool IsThere = Order != PartnerOrders.end();
        Set(Reply,
            {{"order_id", IsThere ? Path.last() : "-1"}, {"order_date", Now()}, {"total_amount", "20.4"}});
        if (!IsThere)
            return;
        Set(Reply, {{"order_status", QString::number(Order->Status)},
                    {"order_status_name", PartnerStatuses[Order->Status]},
                    {"partner_name", "Клиника"},
                    {"partner_pin", "П-3"},
                    {"sale_id", QString::number(Order->SaleID)},
                    {"modified", "TRUE"}});
        Set(*Reply.AddChild("partner_customer"),
            {{"id", "9"}, {"name", "Ива Петрова"}, {"pid", "8001010008"}});
        TXMLNode* Items = Reply.AddChild("items");
        for (const auto& [Article, Packs] : Order->Packs)
            Set(*Items->AddChild("item"), {{"id", QString::number(Article)},
                                           {"article_id", QString::number(Article)},
                                           {"pack_quantity", QString::number(Packs)},
                                           {"unit_sale_price", "6.8"},
                                           {"dosage_info", "2x1"},
                                           {"article_name", "Стока"}});
    };
    FServices["registerPartnerOrderSale"] = [this](const QStringList& Path, const TXMLNode*, TXMLNode&) {
        const QStringList Values = Path.last(4); // order, sale, result and user
        const auto Order = PartnerOrders.find(Values[0].toInt());
        if (Order == PartnerOrders.end())
            throw EError("INCORRECT_PARAMETERS");
        const int Result = Values[2].toInt();
        if (Order->Status != 0)
            throw EError("Заявката вече е приключена.");
        Order->Status = Result;
        Order->SaleID = Values[1].toInt();
    };
}
