#include "Src/verification/commands/BgMVOClient.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const struct {
    const char* Name;
    const char* Caption;
} Commands[] = {{"", "неуказана"},
                {"VERIFY_SINGLE_PACK", "верифициране"},
                {"REACTIVATE_SINGLE_PACK", "връщане в продажба"},
                {"SUPPLY_SINGLE_PACK", "отпускане"},
                {"ITE_BULK", ""},
                {"RECOVERY_RESULTS", ""},
                {"ITE_BULK", ""},
                {"ITE_BULK_RESULTS", ""},
                {"DECOMMISSION_SINGLE_PACK", "извеждане от продажба"},
                {"GET_HTTP_CALL", ""},
                {"POST_HTTP_CALL", ""}};

void AddProducts(TXMLDocument& Command, const QList<TProductInfo>& Products)
{
    TXMLNode* List = Command.Root()->AddChild("products");
    for (const TProductInfo& Product : Products) {
        TXMLNode* Node = List->AddChild("product");
        Node->SetAttribute("serial", Product.Serial);
        Node->SetAttribute("batch", Product.Batch);
        Node->SetAttribute("product_code", Product.ProductCode);
        Node->SetAttribute("product_code_schema", ProductCodeSchemaName(Product.ProductCodeSchema));
        Node->SetAttribute("product_state", ProductStateName(Product.ProductState));
        Node->SetAttribute("expiry_date", Product.ExpiryDate);
    }
}

} // namespace

TBgMVOClient::TBgMVOClient()
    : Gateway(CreateTVNConnectCommunicator()),
      FAuthServerURL(GeneralOptions->EMVSAuthServerURL()),
      FBaseURL(GeneralOptions->EMVSBaseURL()),
      FClientID(AppOptions->EMVSClientID()),
      FClientSecret(AppOptions->EMVSClientSecret())
{
    Gateway.TotalTimeout = GatewayTimes.VerificationReply;
}

TXMLDocument TBgMVOClient::NewCommand(TCommandType Command, const QString& Address) const
{
    Check(Command != ctNone, "Unknown command!");
    TXMLDocument Document("command");
    Document.Root()->SetAttribute("type", Commands[Command].Name);
    if (!Address.isEmpty())
        Document.Root()->SetAttribute("results_url", Address);
    Document.Root()->SetAttribute("entry_mode_manual", ManualEntryMode ? "true" : "false");
    TXMLNode* Options = Document.Root()->AddChild("server_options");
    Options->SetAttribute("auth_server_url", FAuthServerURL);
    Options->SetAttribute("base_url", FBaseURL);
    Options->SetAttribute("client_id", FClientID);
    Options->SetAttribute("client_secret", FClientSecret.Reveal());
    return Document;
}

TBgMVOServerResponseInfo TBgMVOClient::Send(const TXMLDocument& Command) const
{
    return ParseBgMVOServerResponse(PostTVNConnectXML(Gateway, "bgmvo", Command));
}

TBgMVOServerResponseInfo TBgMVOClient::SendPack(TCommandType Command, const TProductInfo& Product) const
{
    TXMLDocument Document = NewCommand(Command);
    AddProducts(Document, {Product});
    TBgMVOServerResponseInfo Reply = Send(Document);
    Reply.Operations.removeIf([&](const TBgMVOPackOperationInfo& Answer) { // an answer about another pack
        return !Answer.Product.Serial.isEmpty() && Answer.Product.Serial != Product.Serial;
    });
    return Reply;
}

std::optional<TBgMVOServerResponseInfo> TBgMVOClient::FindDone(const TProductInfo& Product,
                                                               TProductState Wanted) const
{
    TBgMVOServerResponseInfo Reply = SendPack(ctVerify, Product);
    if (Reply.Operations.isEmpty())
        return {};
    TBgMVOPackOperationInfo& Answer = Reply.Operations.front();
    if (BgMVOPackStateToProductState(Answer.OperationCodeInfo.PackState) != Wanted)
        return {};
    Answer.Product = Product;
    Answer.Warning.clear();
    Answer.LocalizedDescription = "Командата е изпълнена още при първото изпращане.";
    Answer.OperationCodeInfo.ColorIndex = 0;
    return Reply;
}

TBgMVOServerResponseInfo TBgMVOClient::PostBulk(const QList<TProductInfo>& Products,
                                                TProductState State) const
{
    TXMLDocument Document = NewCommand(State == psUnknown ? ctBulkVerify : ctBulkChange);
    AddProducts(Document, Products);
    if (State != psUnknown)
        Document.Root()->SetAttribute("products_state", ProductStateName(State));
    return Send(Document);
}

TBgMVOServerResponseInfo TBgMVOClient::GetBulkResults(const QString& Location) const
{
    return Send(NewCommand(ctBulkResults, Location));
}

TBgMVOServerResponseInfo TBgMVOClient::HttpCall(TCommandType Command, const QString& Address,
                                                const QByteArray& Data, const QString& AcceptType,
                                                const QString& ContentType) const
{
    TXMLDocument Document = NewCommand(Command, Address);
    Document.Root()->SetAttribute("http_call_data", Data.toBase64());
    Document.Root()->SetAttribute("content_type", ContentType);
    Document.Root()->SetAttribute("accept_type", AcceptType);
    return Send(Document);
}

QString BgMVOCommandCaption(TCommandType Command)
{
    return Commands[Command].Caption;
}
