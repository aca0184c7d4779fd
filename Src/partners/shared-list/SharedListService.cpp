#include "Src/partners/shared-list/SharedListService.h"

#include "Library/exchange/ServiceClient.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/values/Format.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

namespace {

constexpr int Silence = 60'000; // ms: a first download is long in coming

TServiceClient ClientOfSharedList()
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    TServiceClient Client;
    Client.Server = Options.UPLServerURLPrefix().trimmed();
    Client.Token = {Options.UPLUserName(), Options.UPLPassword().Reveal(), Options.UPLApiCode().Reveal()};
    Client.ReadTimeout = Silence;
    for (const QString& Setting :
         {Client.Server, Client.Token->UserName, Client.Token->Password, Client.Token->APICode})
        if (Setting.isEmpty())
            throw EError("Не са въведени всички необходими настройки за връзка с UPL-сървър!");
    return Client;
}

QString Post(const QString& Path, const QStringList& Document, const QString& Refusal,
             const QString& WaitText)
{
    TServiceClient Client = ClientOfSharedList();
    TServiceWait Wait(WaitText);
    Wait.Accompany(Client);
    const QStringList Lines =
        QStringList{R"(<?xml version="1.0" encoding="UTF-8" standalone="yes" ?>)"} + Document;
    const QString Reply = TXMLDocument::Decode(
        Client.Post({Path, ""}, (Lines.join("\r\n") + "\r\n").toUtf8(), "application/x-www-form-urlencoded"));
    QString Reason;
    if (!CheckWSResponseText(Reply, Reason))
        throw EError(Refusal + "\r\n" + RefusalInWords(Reason));
    return Reply;
}

} // namespace

QString AskForSharedList(const QString& Path, const QString& Version)
{
    TServiceClient Client = ClientOfSharedList();
    TServiceWait Wait("Получаване на данни ...");
    Wait.Accompany(Client);
    return TXMLDocument::Decode(Client.Get({Path, Version}));
}

void SendToSharedList(const QString& Path, const QStringList& Document, const QString& Refusal,
                      const QString& WaitText)
{
    Post(Path, Document, Refusal, WaitText);
}

int RequestSharedProduct(const TProductRequest& Product)
{
    const QString ID = QString::number(Product.ArticleID);
    const QString Reply =
        Post("requestProducts",
             {XMLOpenTag("products"),
              SharedListElement("product", {{"id", ID},
                                            {"name", Product.Name},
                                            {"manufacturer_id", QString::number(Product.ProducerID)},
                                            {"remark", Product.Remark},
                                            {"upc", ""}}),
              XMLCloseTag("products")},
             "Грешка при регистриране на заявка за създаване на нова стока в единната номенклатура: ",
             "Получаване на данни ...");
    int RequestID = -1;
    QString Reason;
    for (const QString& Result : GetXMLTagTextList(Reply, "request_results", "request_result"))
        if (GetXMLTagText(Result, "product_id").trimmed() == ID) {
            RequestID = WholeIn(GetXMLTagText(Result, "request_id")).value_or(-1);
            Reason = XMLUnescape(GetXMLTagText(Result, "message"));
        }
    if (RequestID < 0)
        throw EError(Format("Заявката за създаване на нов продукт в единната номенклатура беше отказана.\r\n"
                            "Причина: %s",
                            {Reason}));
    return RequestID;
}

QString SharedListElement(const QString& Name, const QList<std::pair<const char*, QString>>& Values)
{
    QString Content;
    for (const auto& [Tag, Value] : Values)
        Content += XMLElement(Value, Tag, true);
    return XMLElement(Content, Name, false);
}
