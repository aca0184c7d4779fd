#include "Tests/Peers/orders/OrderingService.h"

#include "Platform/xml/XMLDocument.h"

#include <QRegularExpression>

#include <algorithm>
#include <stdexcept>

namespace {

constexpr char Declaration[] = R"(<?xml version="1.0" encoding="UTF-8"?> )";

struct TOperation {
    const char* Name;
    QByteArray Paths[3]; // by dialect
};
const std::vector<TOperation> Operations = {
    {"prices",
     {"/orders/PricesAndDiscountsWithPromo.php", "/orders/ProductList/",
      "/orders/PricesAndDiscountsWithPromo"}},
    {"routes", {"/orders/Route.php", "/orders/RouteScheduleList/", "/orders/Route"}},
    {"order", {"/orders/Order.php", "/orders/Order/", "/orders/Orders"}},
    {"notes", {"/orders/DeliveryNote.php", "/orders/DeliveryNotes/", "/orders/DeliveryNotes"}},
    {"descriptions", {"/eOrderingService/eOrderingService.svc/ArticleDescription", {}, {}}},
    {"promotions", {"/eOrderingService/eOrderingService.svc/PromoMasterData", {}, {}}},
};

void Require(bool Condition, const QString& Otherwise)
{
    if (!Condition)
        throw std::runtime_error(Otherwise.toStdString());
}

QString Attribute(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLAttribute& Attribute : Node.Attributes())
        if (Attribute.Name == Name)
            return Attribute.Value;
    return {};
}

const TXMLNode& Child(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLNode& Child : Node.ChildNodes())
        if (Child.Name() == Name)
            return Child;
    throw std::runtime_error("no element " + Name.toStdString());
}

TXMLDocument Read(const QByteArray& Body)
{
    try {
        return TXMLDocument::FromBytes(Body);
    } catch (const EError& Error) {
        throw std::runtime_error("no XML: " + Error.Message().toStdString());
    }
}

void Set(TXMLNode* Node, const QList<std::pair<const char*, QString>>& Attributes)
{
    for (const auto& [Name, Value] : Attributes)
        Node->SetAttribute(Name, Value);
}

QString Flag(bool Value)
{
    return Value ? "true" : "false";
}

// Adds the check digit that the central service puts behind a code.
QString WithCheckDigit(const QString& Code)
{
    int Sum = 0;
    for (const QChar Digit : Code)
        Sum += Digit.digitValue();
    return Code + QString::number(Sum % 10);
}

Currency AfterDiscount(Currency Price, int Percent)
{
    return Price * (100 - Percent) / 100;
}

} // namespace

TOrderingService::TOrderingService(EDialect Dialect, int Port)
    : Goods{
          {"100001", "Тервадол 500 мг табл. х 20", "", Currency::FromUnits(4'2000), {}, 5},
          {"100003", "Ибрелан 400 мг табл. х 20", "", Currency::FromUnits(7'9000), {}, 0, false, true, 10, 1},
          {"100005", "Мигренелан табл. х 10", "", Currency::FromUnits(6'3000), {}, 0, false, false},
          {"100030", "Кардиолевин & Ко 10 мг \"х 30\"", "CF141", Currency::FromUnits(9'5000),
           Currency::FromUnits(8'1000), 3, false, true, 5, 0, 12},
          {"100099", "Морфелан 10 мг амп. х 10", "", Currency::FromUnits(18'0000), {}, 0, true},
      },
      FDialect(Dialect),
      FServer([this](const THTTPRequest& Request, QTcpSocket& Socket) { Serve(Request, Socket); }, Port)
{
    const QDate Today = QDate::currentDate();
    for (int Day = 0; Day < 7 && Dialect != EDialect::Plain; ++Day)
        for (const int Hour : {8, 14}) {
            const QDateTime Delivery(Today.addDays(Day), QTime(Hour, 30));
            Tours.push_back({QString("T%1%2").arg(Day).arg(Hour), Delivery.addSecs(-2 * 3600), Delivery});
        }
}

void TOrderingService::Fail(EFault Fault, int Times)
{
    const QMutexLocker Lock(&FMutex);
    FFault = Fault;
    FFaults = Times;
}

QMap<QString, TOrderingService::TOrder> TOrderingService::Orders() const
{
    const QMutexLocker Lock(&FMutex);
    return FOrders;
}

QStringList TOrderingService::Complaints() const
{
    const QMutexLocker Lock(&FMutex);
    return FComplaints;
}

void TOrderingService::Serve(const THTTPRequest& Request, QTcpSocket& Socket)
{
    QMutexLocker Lock(&FMutex);
    const auto StaySilent = [&] {
        Lock.unlock();
        while (Socket.state() == QAbstractSocket::ConnectedState)
            Socket.waitForReadyRead(20);
    };
    QByteArray Reply;
    try {
        CheckHeaders(Request);
        if (!LetsIn(Request)) {
            Socket.write(
                THTTPServer::Reply("", "401 Unauthorized", "WWW-Authenticate: Basic realm=\"orders\"\r\n"));
            return;
        }
        const EFault Fault = FFaults > 0 && FFaults-- ? FFault : EFault::None;
        if (Fault == EFault::SilentBefore)
            return StaySilent();
        try {
            Reply = Answer(Request.Path, Request.Body);
        } catch (const TRefusal& Refusal) {
            TXMLDocument Error("Response");
            Set(Error.Root()->AddChild("Error"),
                {{"ErrorMessage", Refusal.Reason}, {"Message", Refusal.Reason}});
            Reply = Error.ToBytes();
        }
        if (Fault == EFault::SilentAfter)
            return StaySilent();
        if (Fault == EFault::HalfReply)
            Reply.truncate(Reply.size() / 2);
        if (Fault == EFault::EmptyHead)
            Reply = "<OrderResponse><Head/></OrderResponse>";
        if (Fault == EFault::OddPrice)
            Reply.replace("InvoicedPrice=\"", "InvoicedPrice=\"about ");
        if (Fault == EFault::HtmlPage)
            Reply = "<html><body><p>Service temporarily unavailable<br></body></html>";
        Socket.write(THTTPServer::Reply(Reply, "200 OK", "Content-Type: text/xml\r\n"));
    } catch (const std::runtime_error& Error) {
        FComplaints += Error.what();
        Socket.write(THTTPServer::Reply("", "400 Bad Request"));
    }
}

void TOrderingService::CheckHeaders(const THTTPRequest& Request) const
{
    const bool IsText = FDialect == EDialect::Distributor;
    Require(Request.Verb == "POST", "not a POST: " + Request.Verb);
    for (const auto& [Name, Value] : std::initializer_list<std::pair<QByteArray, QByteArray>>{
             {"User-Agent", "Mozilla/3.0 (compatible; Indy Library)"},
             {"Accept", IsText ? "text/html, */*" : "application/xml"},
             {"Content-Type", IsText ? "application/x-www-form-urlencoded" : "application/xml"}})
        Require(Request.Header(Name) == Value, Name + " is " + Request.Header(Name));
}

// The distributor's service first asks for credentials,
// and gets none before that. The others want them at once.
bool TOrderingService::LetsIn(const THTTPRequest& Request)
{
    const QByteArray Login = Request.Header("Authorization"), Key = Request.Path + Request.Body;
    if (Login.isEmpty()) {
        Require(FDialect == EDialect::Distributor, "a request without a login");
        FChallenged += Key;
        return false;
    }
    Require(FDialect != EDialect::Distributor || FChallenged.contains(Key), "a login that nobody asked for");
    std::vector<TSite> Known = Sites;
    Known.push_back({User, Password, Customer});
    const auto Caller = std::ranges::find(Known, Login, [](const TSite& Site) {
        return "Basic " + (Site.User + ':' + Site.Password).toUtf8().toBase64();
    });
    if (Caller == Known.end())
        return false;
    FChallenged -= Key;
    FCustomer = Caller->Customer;
    return true;
}

QByteArray TOrderingService::Answer(const QByteArray& Path, const QByteArray& Body)
{
    const auto Found = std::ranges::find(Operations, Path, [&](const TOperation& Operation) {
        return Operation.Paths[static_cast<int>(FDialect)];
    });
    Require(Found != Operations.end(), "no such path: " + Path);
    Require(Body.startsWith(Declaration) && !Body.contains('\n') && Body.trimmed() == Body,
            "not one line with the declaration and a blank in front");
    const QByteArray Request = Body.mid(qstrlen(Declaration)), Name = Found->Name;
    if (Name == "prices") {
        CheckCustomer("PricesAndDiscountsWithPromoRequest", Request, true);
        return Prices();
    }
    if (Name == "routes") {
        CheckCustomer("RouteRequest", Request);
        return Schedule();
    }
    if (Name == "descriptions") {
        CheckCustomer("ArticleDescriptionRequest", Request);
        return Descriptions();
    }
    if (Name == "promotions") {
        CheckCustomer("PromoMasterData", Request);
        return Promotions();
    }
    return Name == "order" ? TakeOrder(Request) : DeliveryNotes(Request);
}

void TOrderingService::CheckCustomer(const QByteArray& Element, const QByteArray& Body, bool WithStore) const
{
    const QString Inner = WithStore
                              ? QString(R"(<Customer CustomerID="%1" StoreID="%2"/>)").arg(FCustomer, Store)
                              : QString(R"(<Customer Code="%1"/>)").arg(FCustomer);
    Require(Body == '<' + Element + '>' + Inner.toUtf8() + "</" + Element + '>',
            "not as the template has it: " + Body);
}

const TOrderingService::TGoods* TOrderingService::Find(const QString& Code) const
{
    const auto Found = std::ranges::find(Goods, Code, &TGoods::Code);
    return Found == Goods.end() ? nullptr : &*Found;
}

QByteArray TOrderingService::Prices() const
{
    TXMLDocument Reply("PricesAndDiscountsWithPromoResponse");
    for (const TGoods& Article : Goods) {
        const bool IsForFund = !Article.FundCode.isEmpty();
        const auto Fund = [&](Currency Price) { return IsForFund ? Price.ToString() : QString(); };
        const QString Promotion =
            Article.PromoFrom == 0 ? ""
            : Article.PromoFree > 0
                ? QString("%1+%2").arg(Article.PromoFrom).arg(Article.PromoFree)
                : QString("от %1 оп. -%2%").arg(Article.PromoFrom).arg(Article.PromoDiscount);
        Set(Reply.Root()->AddChild("Item"),
            {{"ArticleID", Article.Code},
             {"ArticleName", Article.Name},
             {"ProducerID", "17"},
             {"ProducerName", "Лаборатории Велин"},
             {"MeasureName", "оп."},
             {"SalePrice", Article.Price.ToString()},
             {"DiscountPercent", QString::number(Article.Discount)},
             {"SalePriceWithDiscount", AfterDiscount(Article.Price, Article.Discount).ToString()},
             {"NZOKCode", Article.FundCode},
             {"NZOKSalePrice", Fund(Article.FundPrice)},
             {"NZOKDiscountPercent", IsForFund ? "0" : ""},
             {"NZOKSalePriceWithDiscount", Fund(Article.FundPrice)},
             {"NZOKRetailerMaxPrice", Fund(Article.FundPrice * 1.2)},
             {"IsDrug", Flag(Article.IsOpiate)},
             {"InStock", Flag(Article.InStock)},
             {"IsRejectionDelivered", "false"},
             {"ExpiryDate", QDate::currentDate().addYears(2).toString(Qt::ISODate)},
             {"PromoQty", QString::number(Article.PromoFrom)},
             {"PromoRabatQuantity", QString::number(Article.PromoFree)},
             {"PromoRabatArticleID", Article.PromoFree > 0 ? Article.Code : ""},
             {"PromoDiscountPercent", QString::number(Article.PromoDiscount)},
             {"PromoRabatName", Article.PromoFree > 0 ? Article.Name : ""},
             {"IsInTargetAction", "false"},
             {"PromoDescriptionFree", Promotion},
             {"PromoDescriptionNZOK", IsForFund ? Promotion : ""}});
    }
    return Reply.ToBytes();
}

QByteArray TOrderingService::Descriptions() const
{
    TXMLDocument Reply("ArticleDescriptionResponse");
    for (const TGoods& Article : Goods) {
        TXMLNode& Node = *Reply.Root()->AddChild("Article");
        for (const auto& [Name, Value] :
             QList<std::pair<const char*, QString>>{{"PZN", WithCheckDigit(Article.Code)},
                                                    {"CyrName", Article.Name},
                                                    {"LatName", "Article " + Article.Code},
                                                    {"MeasureName", "оп."},
                                                    {"ProducerCode", "17"},
                                                    {"ProducerName", "Лаборатории Велин"},
                                                    {"BasePrice", Article.Price.ToString()},
                                                    {"SalePrice", Article.Price.ToString()},
                                                    {"MaxPrice", (Article.Price * 1.3).ToString()},
                                                    {"NHIFCode", Article.FundCode},
                                                    {"NHIFSalePrice", Article.FundPrice.ToString()},
                                                    {"NHIFBasePrice", Article.FundPrice.ToString()},
                                                    {"NHIFMaxPrice", (Article.FundPrice * 1.2).ToString()},
                                                    {"isMedicalPrescription", Flag(Article.IsOpiate)},
                                                    {"isWebSaleProhibition", Flag(Article.IsOpiate)},
                                                    {"isDrugstoreAllowed", "false"},
                                                    {"isDrug", Flag(Article.IsOpiate)},
                                                    {"isForRefrigerator", "false"},
                                                    {"AdvertismentText", ""},
                                                    {"Barcode1", "38001" + Article.Code + "00"},
                                                    {"Barcode2", ""},
                                                    {"Description", Article.Name},
                                                    {"OverrateGroupID", "1"}})
            Node.AddChild(Name, Value);
    }
    return Reply.ToBytes();
}

QByteArray TOrderingService::Promotions() const
{
    TXMLDocument Reply("PromoMasterDataResponse");
    int ID = 500;
    for (const TGoods& Article : Goods) {
        if (Article.PromoFrom == 0)
            continue;
        TXMLNode& Node = *Reply.Root()->AddChild("PromoItem");
        const QDateTime Start(QDate::currentDate().addDays(-3), QTime(0, 0));
        Set(&Node, {{"PromoName", "Промоция " + Article.Name},
                    {"InternalName", "P" + Article.Code},
                    {"ArticlePZN", WithCheckDigit(Article.Code)},
                    {"StartDate", Start.toString(Qt::ISODate)},
                    {"EndDate", Start.addDays(30).toString(Qt::ISODate)},
                    {"isExclusive", "false"},
                    {"isQuarnelAction", "true"},
                    {"isZemmy", "false"},
                    {"isWebDenied", "false"},
                    {"isDailyPromo", "false"},
                    {"isTopOffer", Flag(Article.PromoFree > 0)},
                    {"OrderTypeRestriction", "0"}});
        const QString FreeGoods = Article.PromoFree > 0 ? WithCheckDigit(Article.Code) : "";
        for (const auto& [Name, Value] : QList<std::pair<const char*, QString>>{
                 {"ProductPromoID", QString::number(++ID)},
                 {"PromoQuantity", QString::number(Article.PromoFrom)},
                 {"PromoRabatQuantity", QString::number(Article.PromoFree)},
                 {"TargetPromoID", "0"},
                 {"TargetMinQuantity", "0"},
                 {"TargetMaxQuantity", "0"},
                 {"TargetRabatQuantity", "0"},
                 {"MinQuantity", QString::number(Article.PromoFrom)},
                 {"MaxQuantity", "0"},
                 {"PromoDiscountType", "1"},
                 {"PromoDiscountPercent", QString::number(Article.PromoDiscount)},
                 {"TargetAmount", "0"},
                 {"PromoRabatArticlePZN", FreeGoods},
                 {"InfoText", ""}})
            Node.AddChild(Name, Value);
        if (Article.PromoFree > 0)
            Set(Node.AddChild("RebateItems")->AddChild("RebateItem"),
                {{"PZN", FreeGoods}, {"Qty", QString::number(Article.PromoFree)}});
    }
    return Reply.ToBytes();
}

QByteArray TOrderingService::Schedule() const
{
    if (Tours.empty())
        throw TRefusal{"Няма маршрути за тази аптека."};
    TXMLDocument Reply("RouteResponse");
    TXMLNode& Rows = *Reply.Root()->AddChild("Rows");
    for (const TTour& Tour : Tours)
        Set(Rows.AddChild("Item"), {{"TourID", Tour.ID},
                                    {"ShipmentDate", Tour.Delivery.date().toString(Qt::ISODate)},
                                    {"Deadline", Tour.Deadline.toString(Qt::ISODate)},
                                    {"DeliveryDateTime", Tour.Delivery.toString(Qt::ISODate)}});
    return Reply.ToBytes();
}

QByteArray TOrderingService::TakeOrder(const QByteArray& Body)
{
    static const QRegularExpression Template(
        "^<OrderRequest> <Head OrderType=\"(NHIF|NaturalRebate|Free)\" isProform=\"(true|false)\" "
        "OrderReferenceNumber=\"-?\\d+\" ShipmentDate=\"\\d{4}-\\d\\d-\\d\\d\" TourID=\"[^\"]+\" "
        "CustomerCode=\"[^\"]+\" Vendor=\"Tavorin-\\d+\\.\\d+\\.\\d+\\.\\d+\"( NarcoticFormID=\"[^\"]+\" )?"
        "( RebateStartDate=\"\\d{4}-\\d\\d-\\d\\d\" RebateEndDate=\"\\d{4}-\\d\\d-\\d\\d\" RebateGroup=\"false\")?/> "
        "<Rows>( <Item LineReference=\"\\d+\" ArticleCode=\"[^\"]+\" Qty=\"\\d+\" />)+ </Rows> </OrderRequest>$");
    Require(Template.match(QString::fromUtf8(Body)).hasMatch(), "not as the template has it: " + Body);
    if (OnOrder)
        OnOrder();
    const TXMLDocument Document = Read(Body);
    const TXMLNode &Request = *Document.Root(), &Head = Child(Request, "Head");
    const bool IsProforma = Attribute(Head, "isProform") == "true";
    const QString Reference = Attribute(Head, "OrderReferenceNumber"), Tour = Attribute(Head, "TourID");
    TOrder Order;
    Order.Type = Attribute(Head, "OrderType");
    Order.FormNo = Attribute(Head, "NarcoticFormID");
    Order.Customer = FCustomer;
    Require((Order.Type == "NaturalRebate") == !Attribute(Head, "RebateStartDate").isEmpty(),
            "a period without a rebate");
    Require(IsProforma || Reference.toLongLong() > 0, "an order without a number");
    Require(Attribute(Head, "CustomerCode") == FCustomer, "an order in another pharmacy's name");

    int No = 0;
    for (const TXMLNode& Item : Child(Request, "Rows").ChildNodes()) {
        if (!Item.IsElement())
            continue;
        const QString Code = Attribute(Item, "ArticleCode");
        const TGoods* Article = Find(Code);
        const int Quantity = Attribute(Item, "Qty").toInt();
        Require(Attribute(Item, "LineReference").toInt() == ++No, "lines that aren't numbered from 1");
        if (!Article || Quantity <= 0)
            throw TRefusal{"Непозната стока или количество: " + Code};
        if (Article->IsOpiate && Order.FormNo.isEmpty() && !IsProforma)
            throw TRefusal{"Липсва номер на специална бланка за " + Article->Name};
        if (Order.Type == "NHIF" && Article->FundPrice.IsZero())
            throw TRefusal{"Стоката не се заплаща от НЗОК: " + Article->Name};
        Order.Goods[Code] += Quantity;
    }
    const auto Known = FOrders.find(Reference);
    if (!IsProforma && Known != FOrders.end()) {
        if (Known->Goods != Order.Goods)
            throw TRefusal{"Вече има друга заявка с номер " + Reference};
        ++Known->Times;
        return Known->Reply;
    }
    const auto Chosen = std::ranges::find(Tours, Tour, &TTour::ID);
    if (IsProforma) // a question for the price needs no tour
        return Confirm(Request, Order);
    if (Chosen == Tours.end()
            ? FDialect != EDialect::Plain || Tour != "0"
            : Chosen->Deadline < QDateTime::currentDateTime() ||
                  Chosen->Delivery.date().toString(Qt::ISODate) != Attribute(Head, "ShipmentDate"))
        throw TRefusal{"Маршрутът вече е затворен: " + Tour};
    Order.Reply = Confirm(Request, Order);
    FOrders[Reference] = Order;
    return Order.Reply;
}

QByteArray TOrderingService::Confirm(const TXMLNode& Request, const TOrder& Order)
{
    const TXMLNode& Asked = Child(Request, "Head");
    const bool IsProforma = Attribute(Asked, "isProform") == "true";
    const QString OrderNo =
        QString("WEB-%1-%2").arg(FCustomer).arg(90001 + FNotes.size(), 10, 10, QChar('0'));
    TXMLDocument Reply("OrderResponse");
    TXMLNode& Head = *Reply.Root()->AddChild("Head");
    TXMLNode& Rows = *Reply.Root()->AddChild("Rows");
    Currency Sum, Whole;
    QString Page = "<html><body><h1>Заявка " + OrderNo + "</h1><table>";
    for (const TXMLNode& Item : Child(Request, "Rows").ChildNodes()) {
        if (!Item.IsElement())
            continue;
        const TGoods& Article = *Find(Attribute(Item, "ArticleCode"));
        const int Quantity = Attribute(Item, "Qty").toInt();
        const bool HasPromotion = Article.PromoFrom > 0 && Quantity >= Article.PromoFrom;
        const int Discount =
            HasPromotion && Article.PromoDiscount > 0 ? Article.PromoDiscount : Article.Discount;
        const Currency Price = Order.Type == "NHIF" ? Article.FundPrice : Article.Price;
        const int Sent = Article.InStock ? Quantity : 0;
        Whole += Price * Sent;
        Sum += AfterDiscount(Price, Discount) * Sent;
        Page += QString("<tr><td>%1</td><td>%2</td></tr>").arg(Article.Name.toHtmlEscaped()).arg(Sent);
        Set(Rows.AddChild("Item"), {{"LineReference", Attribute(Item, "LineReference")},
                                    {"ArticleCode", Article.Code},
                                    {"Name", Article.Name},
                                    {"DiscountPercent", QString::number(Discount)},
                                    {"Price", Price.ToString()},
                                    {"PriceInclDiscount", AfterDiscount(Price, Discount).ToString()},
                                    {"RebateQty", QString::number(HasPromotion ? Article.PromoFree : 0)},
                                    {"Qty", QString::number(Sent)},
                                    {"LackQty", QString::number(Quantity - Sent)}});
    }
    Set(&Head, {{"OrderReferenceNumber", Attribute(Asked, "OrderReferenceNumber")},
                {"OrderNumber", OrderNo},
                {"OrderDate", QDate::currentDate().toString(Qt::ISODate)},
                {"ShipmentDate", Attribute(Asked, "ShipmentDate")},
                {"TourID", Attribute(Asked, "TourID")},
                {"CustomerCode", FCustomer},
                {"PaymentTerm", "30"},
                {"OrderValue", Sum.ToString()},
                {"OrderDiscount", (Whole - Sum).ToString()},
                {"PreviewHTML", Page + "</table></body></html>"}});
    if (!IsProforma)
        AddNote(OrderNo, Order);
    return Reply.ToBytes();
}

void TOrderingService::AddNote(const QString& OrderNo, const TOrder& Order)
{
    const QString No = QString("%1").arg(7000001 + FNotes.size(), 10, 10, QChar('0'));
    FNotes.push_back({No, OrderNo, QDate::currentDate(), Order});
}

QByteArray TOrderingService::DeliveryNotes(const QByteArray& Body) const
{
    static const QRegularExpression Template(
        "^<DeliveryNoteRequest><Head CustomerCode=\"([^\"]+)\" DocumentFilter=\"AllDocumentsWithContent\" "
        "(?:FromDate=\"(\\d{4}-\\d\\d-\\d\\d)\")? /></DeliveryNoteRequest>$");
    const auto Match = Template.match(QString::fromUtf8(Body));
    Require(Match.hasMatch(), "not as the template has it: " + Body);
    Require(Match.captured(1) == FCustomer, "notes of another pharmacy");
    const QDate From = QDate::fromString(Match.captured(2), Qt::ISODate);
    TXMLDocument Reply("DeliveryNoteResponse");
    TXMLNode& Documents = *Reply.Root()->AddChild("Documents");
    for (const TNote& Note : FNotes) {
        if (From.isValid() && Note.Date < From)
            continue;
        const bool IsFund = Note.Order.Type == "NHIF";
        TXMLNode& Document = *Documents.AddChild("Document");
        Currency Gross, Net;
        for (auto Line = Note.Order.Goods.begin(); Line != Note.Order.Goods.end(); ++Line) {
            const TGoods& Article = *Find(Line.key());
            if (!Article.InStock)
                continue;
            const Currency Price = IsFund ? Article.FundPrice : Article.Price;
            const Currency Invoiced = AfterDiscount(Price, Article.Discount);
            Gross += Price * Line.value();
            Net += Invoiced * Line.value();
            Set(Document.AddChild("Item"), {{"PharmacyPrice", (Price * 1.25).ToString()},
                                            {"InvoicedPrice", Invoiced.ToString()},
                                            {"PriceNoDisc", Price.ToString()},
                                            {"DiscountPercent", QString::number(Article.Discount)},
                                            {"DeliveredQty", QString::number(Line.value())},
                                            {"Batch", "B&amp;<1>/" + Article.Code},
                                            {"ArticleName", Article.Name},
                                            {"ArticleNo", Article.Code},
                                            {"Certification", "C" + Article.Code},
                                            {"ExpiryDateID", Note.Date.addYears(2).toString("yyyyMMdd")}});
        }
        Set(&Document, {{"isRebateDiscount", Flag(Note.Order.Type == "NaturalRebate")},
                        {"isNZOK", Flag(IsFund)},
                        {"InvoiceDiscountAmount", (Gross - Net).ToString()},
                        {"InvoiceNetAmount", (Net * 1.2).ToString()},
                        {"InvoiceNetAmountNoVAT", Net.ToString()},
                        {"InvoiceVATAmount", (Net * 0.2).ToString()},
                        {"DocNo", Note.No},
                        {"OrderNo", Note.OrderNo},
                        {"DocDate", Note.Date.toString(Qt::ISODate)}});
    }
    return Reply.ToBytes();
}
