#include "Src/partners/cards/CardService.h"

#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/values/Format.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/partners/cards/ProgrammeDetails.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QRegularExpression>

#include <cmath>

namespace {

constexpr int AtTheCounter = 10'000, ForLists = 60'000; // ms

const std::pair<const char*, const char*> Reasons[] = {{"NO_ERROR", "Няма грешки"},
                                                       {"OLD_VERSION", "Стара версия"},
                                                       {"NO_ACTIVE", "Картата не е активирана."},
                                                       {"NO_LIMIT", "Картата няма лимит."},
                                                       {"NO_APOTEKE", "Не може да се ползва тази аптека."}};

QString Translated(const QString& Reason)
{
    for (const auto& [Code, Text] : Reasons)
        if (Reason == Code)
            return Text;
    return Reason;
}

QVariant SettingOf(const TProgrammeDetails& Programme, const char* Name)
{
    return GeneralOptions->property((Programme.Name + Name).toLatin1());
}

TServiceClient ClientOf(const TProgrammeDetails& Programme)
{
    TServiceClient Client;
    Client.Server = SettingOf(Programme, "ServerPrefixNew").toString().trimmed();
    Client.Token = {SettingOf(Programme, "UserNameNew").toString(),
                    SettingOf(Programme, "PasswordNew").value<TSecret>().Reveal(),
                    SettingOf(Programme, "APICodeNew").value<TSecret>().Reveal()};
    QString Missing;
    for (const auto& [Value, Name] : {std::pair(Client.Server, "Адрес на сървъра"),
                                      {Client.Token->UserName, "Потребителско име"},
                                      {Client.Token->Password, "Парола"},
                                      {Client.Token->APICode, "API код"}})
        if (Value.isEmpty())
            Missing += QString(Name) + "\r\n";
    if (!Missing.isEmpty())
        throw EError("Не са въведени следните задължителни атрибути в настройките за комуникацията: \r\n" +
                     Missing);
    return Client;
}

QString Ask(TCardProgramme Programme, const QString& WaitText, int TimeOut,
            const std::function<QByteArray(const TServiceClient&)>& Request)
{
    TServiceClient Client = ClientOf(DetailsOf(Programme));
    Client.ReadTimeout = AtTheCounter;
    Client.TotalTimeout = TimeOut;
    TServiceWait Wait(WaitText);
    Wait.Accompany(Client);
    return TXMLDocument::Decode(Request(Client));
}

bool IsAgreed(const TProgrammeDetails& Programme, const QString& Reply)
{
    return GetXMLTagText(Reply, Programme.StatusTag) == "OK";
}

QString ReasonIn(const TProgrammeDetails& Programme, const QString& Reply)
{
    const QString Reason = Translated(XMLUnescape(GetXMLTagText(Reply, Programme.ReasonTag)));
    return Reason.isEmpty() ? "Услугата отговори неразбираемо." : Reason;
}

// Raises unless the service agrees. An answer without a verdict, such as a page of some other server, is no
// refusal: the request may have been carried out.
void CheckAgreed(const TProgrammeDetails& Programme, const QString& Reply, const QString& Why = {})
{
    if (IsAgreed(Programme, Reply))
        return;
    if (GetXMLTagText(Reply, Programme.StatusTag).isEmpty())
        throw EError(ReasonIn(Programme, Reply));
    throw ECardRefusal(ReasonIn(Programme, Reply) + Why);
}

QString Spelled(double Number)
{
    return QString::number(Number, 'g', 15);
}

QString Lines(const QStringList& Texts)
{
    return Texts.join("\r\n") + "\r\n";
}

// The supplier of each lot: his company number, or his name where he has none.
QHash<int, QString> SuppliersOf(const std::vector<TCardOrder::TItem>& Items)
{
    QHash<int, QString> Suppliers;
    for (const TCardOrder::TItem& Item : Items)
        Suppliers[Item.LotID] =
            GetQueryValue(R"(SELECT COALESCE(NULLIF(TRIM(SUPPLIER_BULSTAT), ''), SUPPLIER_NAME)
                             FROM LOT
                             WHERE ID = FN_FIRST_LOT(:ID))",
                          {{"ID", Item.LotID}})
                .toString()
                .trimmed();
    return Suppliers;
}

QString DescribeItem(const TProgrammeDetails& Programme, const TCardOrder::TItem& Item,
                     const QString& Supplier)
{
    const bool IsCheaper = Item.Discount > 0;
    const QString Packs = QString::number(Item.Packs), Price = Spelled(Item.Price.ToDouble());
    QStringList Elements;
    for (const auto& [Name, Value] : {std::pair(QString("product"), Item.ProductCode),
                                      {"count_discount", IsCheaper ? Packs : "0"},
                                      {"price_discount", Price},
                                      {"discount", Spelled(Item.Discount.ToDouble())},
                                      {"count_without_discount", IsCheaper ? "0" : Packs},
                                      {"price_without_discount", IsCheaper ? "0" : Price},
                                      {Programme.SupplierTag, Supplier}})
        Elements += XMLElement(Value, Name, true);
    return XMLElement(Elements.join("\r\n"), "item", false);
}

QString DescribeRefused(const TProgrammeDetails& Programme, const QString& Reply)
{
    QString Text;
    for (const QString& Code : GetXMLTagTextList(Reply, "products", "product")) {
        const QVariantList Article = GetQueryValue("SELECT A.ID, A.CYR_NAME FROM " + Programme.Table +
                                                       " P INNER JOIN ARTICLE A ON A.ID = P.ARTICLE_ID "
                                                       "WHERE P.PRODUCT_CODE = :CODE",
                                                   {{"CODE", XMLUnescape(Code)}})
                                         .toList();
        Text += Article.isEmpty() ? Code + " : Непознат продуктов код\r\n"
                                  : Article[0].toString() + " : " + Article[1].toString() + "\r\n";
    }
    return Text.isEmpty() ? Text : "\r\nСледните продукти не могат да бъдат заявени с отстъпка: \r\n" + Text;
}

// The product's code may itself be a code of the fund, or a barcode.
void RecogniseCode(TCardProduct& Product)
{
    static const QRegularExpression OfFund("^\\D\\D\\d\\d\\d$");
    if (Product.Code.contains(OfFund))
        Product.FundCode = Product.Code;
    else if (Product.Code.size() == 13)
        Product.Barcode1 = Product.Code;
}

std::vector<TCardProduct> ProductsIn(const TProgrammeDetails& Programme, const QString& List)
{
    std::vector<TCardProduct> Products;
    ForEachXMLElement(List, "product", [&](QStringView Element) {
        const auto Text = [Element](const QString& Tag) { return XMLUnescape(GetXMLTagText(Element, Tag)); };
        TCardProduct Product{.Code = Text("id").trimmed(),
                             .Name = Text("name"),
                             .FundCode = Text(Programme.FundCodeTag).trimmed(),
                             .Barcode1 = Text("barcode1").trimmed(),
                             .Barcode2 = Text("barcode2").trimmed(),
                             .IsActive = Programme.ReplacesList ||
                                         Text("is_active").startsWith('T', Qt::CaseInsensitive)};
        RecogniseCode(Product);
        if (!Product.Code.isEmpty())
            Products.push_back(Product);
    });
    return Products;
}

} // namespace

TCardService::TCardService(TCardProgramme Programme)
    : FProgramme(Programme), FVersion(ReadEnvVar(DetailsOf(Programme).VersionKey, "0").toString())
{
    ClientOf(DetailsOf(Programme));
}

void TCardService::CheckCard(const QString& Card) const
{
    const TProgrammeDetails& Programme = DetailsOf(FProgramme);
    const QString Reply = Ask(FProgramme, "Валидиране на карта...", AtTheCounter, [&](const auto& Client) {
        return Client.Get({Programme.CardPath, FVersion, Card});
    });
    CheckAgreed(Programme, Reply);
}

std::optional<TCardTerms> TCardService::AskTerms(const QString& Card, int ArticleID, int Packs) const
{
    const TProgrammeDetails& Programme = DetailsOf(FProgramme);
    const QString Code =
        GetQueryValue("SELECT PRODUCT_CODE FROM " + Programme.Table + " WHERE ARTICLE_ID = :ID",
                      {{"ID", ArticleID}})
            .toString();
    if (Code.isEmpty())
        return {};
    const QString Reply =
        Ask(FProgramme, Format("Валидиране на продукт %s...", {Code}), AtTheCounter, [&](const auto& Client) {
            return Client.Get({Programme.ProductPath, FVersion, Card, Code, QString::number(Packs), ""});
        });
    CheckAgreed(Programme, Reply);
    return TCardTerms{.Programme = FProgramme,
                      .ProductCode = Code,
                      .USPDiscountSum =
                          Currency(std::abs(NumberIn(GetXMLTagText(Reply, "discount")).value_or(0))),
                      .MaxPackQuantity = WholeIn(GetXMLTagText(Reply, "max_count")).value_or(0)};
}

void TCardService::SendOrder(const QString& Card, const TCardOrder& Order) const
{
    if (Order.Items.empty())
        throw EError("Няма данни за продукти!");
    const TProgrammeDetails& Programme = DetailsOf(FProgramme);
    const QHash<int, QString> Suppliers = SuppliersOf(Order.Items);
    QStringList Document{
        XMLOpenTag(Programme.OrderTag),        XMLElement(QString::number(Order.SaleID), "id", true),
        XMLElement(Card, "card", true),        XMLElement({}, "protocol", true),
        XMLElement(FVersion, "version", true), XMLOpenTag("items")};
    for (const TCardOrder::TItem& Item : Order.Items)
        Document += DescribeItem(Programme, Item, Suppliers[Item.LotID]);
    Document << XMLCloseTag("items") << XMLCloseTag(Programme.OrderTag);

    const QString Text = Lines(Document);
    const QString Reply =
        Ask(FProgramme, "Изпращане на продажбата...", AtTheCounter, [&](const auto& Client) {
            return Programme.TakesForms ? Client.PostForm({Programme.OrderPath}, {{"order", Text}})
                                        : Client.Put({Programme.OrderPath}, Text.toUtf8());
        });
    CheckAgreed(Programme, Reply, DescribeRefused(Programme, Reply));
}

// Raises for an answer that was cut off, or that lacks something: it would cost the pharmacy its list.
std::optional<TCardProductList> TCardService::AskNewProducts() const
{
    const TProgrammeDetails& Programme = DetailsOf(FProgramme);
    const QString Reply = Ask(FProgramme, "Получаване на данни...", ForLists, [&](const auto& Client) {
        return Client.Get({Programme.ListPath, FVersion, ""});
    });
    if (IsAgreed(Programme, Reply))
        return {};
    const TCardProductList List{GetXMLTagText(Reply, "version").trimmed(),
                                ProductsIn(Programme, GetXMLTagText(Reply, Programme.ListTag))};
    const bool IsWhole = Reply.contains(XMLCloseTag(Programme.ListTag), Qt::CaseInsensitive);
    const QString Failure = "Грешка при получаване на данни за номенклатура! \r\n";
    if (List.Version.isEmpty())
        throw EError(Failure + "Няма данни за номер на версия.\r\n" + ReasonIn(Programme, Reply));
    if (!IsWhole || (Programme.ReplacesList && List.Products.empty()))
        throw EError(Failure + "Списъкът на стоките е празен или непълен.");
    return List;
}

void TCardService::SendStock(const std::vector<TCardStock>& Stock) const
{
    if (Stock.empty())
        throw EError("Няма данни за наличности по продукти!");
    const TProgrammeDetails& Programme = DetailsOf(FProgramme);
    QStringList Document{XMLOpenTag("store"),
                         XMLElement(SettingOf(Programme, "UserNameNew").toString(), "id", true),
                         XMLElement(FVersion, "version", true),
                         XMLElement(QDateTime::currentDateTime().toString("dd/MM/yyyy HH:mm"), "date", true),
                         XMLOpenTag("items")};
    for (const TCardStock& Product : Stock)
        Document << XMLOpenTag("item") << XMLElement(Product.ProductCode, "product", true)
                 << XMLElement(Spelled(Product.Packs), "count", true) << XMLCloseTag("item");
    Document << XMLCloseTag("items") << XMLCloseTag("store");
    const QString Reply = Ask(FProgramme, "Изпращане на наличности...", ForLists, [&](const auto& Client) {
        return Client.PostForm({"store"}, {{"store", Lines(Document)}});
    });
    const bool HasVerdict = !GetXMLTagText(Reply, Programme.StatusTag).isEmpty(); // it needn't have one
    if (HasVerdict && !IsAgreed(Programme, Reply))
        throw ECardRefusal(ReasonIn(Programme, Reply));
}
