#include "Src/orders/services/OrderingService.h"

#include "Library/exchange/ServiceClient.h"
#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

#include <array>

namespace {

enum EOperation { soPrices, soTours, soOrder, soDeliveryNotes };

struct TDialect {
    QStringList Paths[4]; // one for each EOperation
    QByteArray Accept, ContentType;
    bool LogsInAtOnce = true; // when false, it logs in only when the service asks for that
};
const TDialect Dialects[] = {
    {{{"PricesAndDiscountsWithPromo.php"}, {"Route.php"}, {"Order.php"}, {"DeliveryNote.php"}},
     "text/html, */*",
     "application/x-www-form-urlencoded",
     false},
    {{{"ProductList", ""}, {"RouteScheduleList", ""}, {"Order", ""}, {"DeliveryNotes", ""}},
     "application/xml",
     "application/xml"},
    {{{"PricesAndDiscountsWithPromo"}, {"Route"}, {"Orders"}, {"DeliveryNotes"}},
     "application/xml",
     "application/xml"},
};

// Services read this text with simple means, so its form must stay as it is, down to the blanks.
QString CustomerByCode(const QString& Code)
{
    return QString("<Customer Code=\"%1\"/>").arg(XMLEscape(Code));
}

QString Wrapped(const char* Element, const QString& Inner)
{
    return QString("<%1>%2</%1>").arg(Element, Inner);
}

QString DayOf(const QDateTime& Moment)
{
    return Moment.toString("yyyy-MM-dd");
}

// A question about the price has no tour, and neither have
// orders to a supplier without tours. They get the day zero.
QString OrderHead(const TInternetOrder& Order, const QString& Customer)
{
    const bool HasTour = !Order.IsProforma && Order.Delivery;
    const bool IsFund = Order.Params.Store == dkNZOK, IsRebate = !IsFund && Order.DueRebate;
    const TAppGeneralOptions& Own = *GeneralOptions;
    QString Head =
        QString("<Head OrderType=\"%1\" isProform=\"%2\" OrderReferenceNumber=\"%3\" ShipmentDate=\"%4\" ")
            .arg(IsFund     ? "NHIF"
                 : IsRebate ? "NaturalRebate"
                            : "Free",
                 Order.IsProforma ? "true" : "false")
            .arg(Order.StoredID > 0 ? Order.StoredID : -1)
            .arg(HasTour ? DayOf(*Order.Delivery) : "1899-12-30");
    Head += QString("TourID=\"%1\" CustomerCode=\"%2\" ")
                .arg(XMLEscape(HasTour && !Order.TourID.isEmpty() ? Order.TourID : "0"), XMLEscape(Customer));
    Head += QString("Vendor=\"Tavorin-%1.%2.%3.%4\"")
                .arg(Own.VER_MAJOR())
                .arg(Own.VER_MINOR())
                .arg(Own.VER_RELEASE())
                .arg(Own.VER_BUILD());
    if (!Order.SpecialFormNo.isEmpty())
        Head += QString(" NarcoticFormID=\"%1\" ").arg(XMLEscape(Order.SpecialFormNo));
    if (IsRebate)
        Head += QString(" RebateStartDate=\"%1\" RebateEndDate=\"%2\" RebateGroup=\"false\"")
                    .arg(DayOf(Order.DueRebate->From), DayOf(Order.DueRebate->To));
    return Head + "/>";
}

TXMLDocument ReadReply(const QByteArray& Reply)
{
    try {
        TXMLDocument Document = TXMLDocument::FromBytes(Reply);
        if (Document.Root())
            return Document;
    } catch (const EXMLError&) {
    }
    throw EError("Услугата отговори неразбираемо: \r\n" + TXMLDocument::Decode(Reply).left(1000));
}

// The reason in an error. Each service puts it into another place.
QString ReasonOf(const TXMLNode* Error)
{
    for (const QString& Text :
         {XMLGetAttributeText("ErrorMessage", Error), XMLGetAttributeText("Message", Error),
          Error ? Error->Text().trimmed() : QString()})
        if (!Text.isEmpty())
            return Text.left(1000);
    return {};
}

// Raises when the service has refused: its answers to orders and questions for deliveries then hold an error.
void CheckRefused(const TXMLDocument& Reply)
{
    const TXMLNode* Error = XMLFindChildNode("Error", Reply.Root());
    if (!Error)
        return;
    const QString Why = ReasonOf(Error);
    throw ERefused(Why.isEmpty() ? "Услугата отказа, без да каже защо." : Why);
}

// Reads a list. An error in it counts only when the list is empty.
TXMLDocument ReadList(const QByteArray& Bytes, const char* Element)
{
    TXMLDocument Reply = ReadReply(Bytes);
    if (XMLCountChildNodes(Element, Reply.Root()) > 0)
        return Reply;
    const QString Why = ReasonOf(XMLFindChildNode("Error", Reply.Root()));
    throw ERefused(Why.isEmpty() ? "Услугата не върна данни." : Why);
}

// Undoes the second escaping of batches. Text that isn't an escape stays as it is.
QString Unescaped(QString Text)
{
    static const QRegularExpression Reference("&#(\\d{1,6});");
    for (auto Found = Reference.match(Text); Found.hasMatch();
         Found = Reference.match(Text, Found.capturedStart() + 1))
        Text.replace(Found.capturedStart(), Found.capturedLength(),
                     QString::fromUcs4(std::array{char32_t(Found.captured(1).toUInt())}.data(), 1));
    return XMLUnescape(Text);
}

template <typename TFunction>
void ForEachElement(const TXMLNode* Parent, const QString& Name, TFunction Work)
{
    if (Parent)
        for (const TXMLNode& Node : Parent->ChildNodes())
            if (Node.Name().compare(Name, Qt::CaseInsensitive) == 0)
                Work([&Node](const char* Attribute) { return XMLGetAttributeText(Attribute, &Node); }, Node);
}

} // namespace

EServiceDialect DialectOf(int SupplierID)
{
    const QString Sticker =
        GetQueryValue("SELECT STICKER FROM SUPPLIER WHERE ID = :ID", {{"ID", SupplierID}}).toString();
    return Sticker == "LA"   ? EServiceDialect::Distributor
           : Sticker == "SA" ? EServiceDialect::Resource
                             : EServiceDialect::Plain;
}

TOrderingServiceClient::TOrderingServiceClient(const TWSOrderSettings& Settings, EServiceDialect Dialect)
    : FServer(Settings.ServerURL1()),
      FUser(Settings.UserName()),
      FPassword(Settings.Pwd()),
      FCustomer(Settings.CustomerCode()),
      FStore(Settings.StoreCode()),
      FDialect(Dialect)
{}

QByteArray TOrderingServiceClient::Exchange(const QString& Server, const QStringList& Path,
                                            const QString& User, const QString& Password,
                                            const QString& Request) const
{
    const TDialect& Dialect = Dialects[static_cast<int>(FDialect)];
    TServiceClient Client;
    Client.Server = Server;
    Client.OnWaiting = OnWaiting;
    Client.ReadTimeout = AppOptions->TCPClientArticleOrvelReadTimeOut(); // a catalogue takes longer
    Client.AddHeader("User-Agent", "Mozilla/3.0 (compatible; Indy Library)");
    Client.AddHeader("Accept", Dialect.Accept);
    Client.SetLogin(User, Password, Dialect.LogsInAtOnce);
    return Client.Post(Path, ("<?xml version=\"1.0\" encoding=\"UTF-8\"?> " + Request).toUtf8(),
                       Dialect.ContentType);
}

QByteArray TOrderingServiceClient::Post(int Operation, const QString& Request) const
{
    if (FServer.isEmpty())
        throw ENotDone("Липсва адресът на услугата за заявки. Въведете го в настройките на доставчика.");
    return Exchange(FServer, Dialects[static_cast<int>(FDialect)].Paths[Operation], FUser, FPassword,
                    Request);
}

QByteArray TOrderingServiceClient::PostToCentre(const QString& Operation, const QString& Request) const
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    if (Options.ArticleDescriptionAddress().isEmpty() || Options.ArticleDescriptionUserName().isEmpty())
        throw EError("Липсват адресът или потребителят на централната услуга с описания на стоки.\r\n"
                     "Въведете ги в Настройки > Общи настройки > Разширени настройки > Заявки.");
    return Exchange(
        Options.ArticleDescriptionAddress(), {"eOrderingService", "eOrderingService.svc", Operation},
        Options.ArticleDescriptionUserName(), Options.ArticleDescriptionPassword().Reveal(), Request);
}

TXMLDocument TOrderingServiceClient::Prices() const
{
    const QString Customer = QString("<Customer CustomerID=\"%1\" StoreID=\"%2\"/>")
                                 .arg(XMLEscape(FCustomer), XMLEscape(FStore.isEmpty() ? "1" : FStore));
    return ReadList(Post(soPrices, Wrapped("PricesAndDiscountsWithPromoRequest", Customer)), "Item");
}

TXMLDocument TOrderingServiceClient::ArticleDescriptions() const
{
    return ReadList(
        PostToCentre("ArticleDescription", Wrapped("ArticleDescriptionRequest", CustomerByCode(FCustomer))),
        "Article");
}

TXMLDocument TOrderingServiceClient::PromotionMasterData() const
{
    return ReadList(PostToCentre("PromoMasterData", Wrapped("PromoMasterData", CustomerByCode(FCustomer))),
                    "PromoItem");
}

std::vector<TTour> TOrderingServiceClient::Tours() const
{
    const TXMLDocument Reply =
        ReadList(Post(soTours, Wrapped("RouteRequest", CustomerByCode(FCustomer))), "Rows");
    std::vector<TTour> Tours;
    ForEachElement(XMLFindChildNode("Rows", Reply.Root()), "Item", [&](auto Attribute, const TXMLNode&) {
        const QDate Day = DateIn(Attribute("ShipmentDate"));
        Tours.push_back(
            {.ID = Attribute("TourID"),
             .Name = {},
             .OrderUntil = WSXMLStrToDateTime(Attribute("Deadline")),
             .Delivery = LocalDateTime(Day, WSXMLStrToDateTime(Attribute("DeliveryDateTime")).time())});
    });
    return Tours;
}

TOrderingServiceClient::TReply TOrderingServiceClient::Send(const TInternetOrder& Order) const
{
    QStringList Lines = {"<OrderRequest>", OrderHead(Order, FCustomer), "<Rows>"};
    int No = 0;
    for (const TOrderLine& Line : Order.Lines())
        if (!Line.Offer.Code.isEmpty())
            Lines +=
                QString("<Item LineReference=\"%1\" ArticleCode=\"%2\" Qty=\"%3\" />")
                    .arg(QString::number(++No), XMLEscape(Line.Offer.Code), QString::number(Line.Ordered));
    if (No == 0)
        throw ERefused("Списъкът с позиции за заявка е празен!");
    if (!Order.IsProforma && Order.StoredID < 1)
        throw EAssertion("Заявката не е запазена преди изпращането!");
    Lines += {"</Rows>", "</OrderRequest>"};
    const TXMLDocument Reply = ReadReply(Post(soOrder, Lines.join(' ')));
    CheckRefused(Reply);
    const TXMLNode* Head = XMLFindChildNode("Head", Reply.Root());
    for (const char* Needed : {"OrderReferenceNumber", "OrderNumber", "ShipmentDate", "TourID",
                               "CustomerCode", "OrderValue", "PreviewHTML"})
        if (!XMLFindAttributeNode(Needed, Head))
            throw EError("Услугата не потвърди заявката.");
    return {XMLGetAttributeText("OrderNumber", Head), XMLGetAttributeText("PreviewHTML", Head)};
}

std::vector<TDeliveryNote> TOrderingServiceClient::DeliveryNotes(QDate From, QDate To) const
{
    const QString Head = QString("<Head CustomerCode=\"%1\" DocumentFilter=\"AllDocumentsWithContent\" %2 />")
                             .arg(XMLEscape(FCustomer),
                                  From.isValid() ? "FromDate=\"" + From.toString(Qt::ISODate) + '"' : "");
    const TXMLDocument Reply = ReadReply(Post(soDeliveryNotes, Wrapped("DeliveryNoteRequest", Head)));
    CheckRefused(Reply);
    std::vector<TDeliveryNote> Notes;
    ForEachElement(
        XMLFindChildNode("Documents", Reply.Root()), "Document", [&](auto Attribute, const TXMLNode& Node) {
            TDeliveryNote Note;
            Note.Date = OrNone(DateIn, Attribute("DocDate"));
            if (Note.Date > To)
                return;
            const auto Amount = [&](const char* Name) {
                const std::optional<double> Number = OrNone(NumberIn, Attribute(Name));
                return Number ? QVariant(Currency(*Number)) : QVariant();
            };
            Note.OrderNumber = Attribute("OrderNo");
            Note.InvoiceNo = Attribute("DocNo");
            Note.IsForFund = WSXMLStrToBool(Attribute("isNZOK"));
            Note.Discount = Amount("InvoiceDiscountAmount");
            Note.NetWithoutVAT = Amount("InvoiceNetAmountNoVAT");
            Note.VAT = Amount("InvoiceVATAmount");
            Note.Net = Amount("InvoiceNetAmount");
            ForEachElement(&Node, "Item", [&](auto Of, const TXMLNode&) {
                TDeliveryNoteLine Line;
                Line.Code = Of("ArticleNo");
                Line.Name = Of("ArticleName");
                Line.Batch = Unescaped(Of("Batch"));
                Line.Certificate = Of("Certification");
                Line.ExpiryDay = Of("ExpiryDateID");
                Line.Quantity = Of("DeliveredQty");
                Line.Price = Of("PriceNoDisc");
                Line.InvoicedPrice = Of("InvoicedPrice");
                Line.PharmacyPrice = Of("PharmacyPrice");
                Note.Lines.push_back(std::move(Line));
            });
            Notes.push_back(std::move(Note));
        });
    return Notes;
}
