#include "Library/exchange/XMLNodes.h"
#include "Src/verification/commands/BgMVOResponse.h"

namespace {

// Each element is described once, below; a reader and a writer walk the same descriptions.
class TResponseReader {
public:
    explicit TResponseReader(const TXMLNode* Node) : FNode(Node) {}

    TResponseReader Child(const QString& Name) const
    {
        return TResponseReader(XMLFindChildNode(Name, FNode));
    }

    void operator()(const QString& Name, QString& Value) const
    {
        if (const TXMLAttribute* Attribute = XMLFindAttributeNode(Name, FNode))
            Value = Attribute->Value;
    }
    void operator()(const QString& Name, int& Value) const
    {
        bool IsNumber = false;
        if (const int Number = XMLGetAttributeText(Name, FNode).toInt(&IsNumber); IsNumber)
            Value = Number;
    }
    void operator()(const QString& Name, TProductCodeSchema& Value) const
    {
        Value = ProductCodeSchemaFromName(XMLGetAttributeText(Name, FNode));
    }
    void operator()(const QString& Name, TBgMVOPackState& Value) const
    {
        const QString Text = XMLGetAttributeText(Name, FNode);
        for (int State = ppsUnknown; State <= ppsWithdrawn; ++State)
            if (BgMVOPackStateName(TBgMVOPackState(State)) == Text)
                Value = TBgMVOPackState(State);
    }

private:
    const TXMLNode* FNode;
};

class TResponseWriter {
public:
    explicit TResponseWriter(TXMLNode* Node) : FNode(Node) {}

    TResponseWriter Child(const QString& Name) const { return TResponseWriter(FNode->AddChild(Name)); }

    void operator()(const QString& Name, const QString& Value) const { FNode->SetAttribute(Name, Value); }
    void operator()(const QString& Name, int Value) const { (*this)(Name, QString::number(Value)); }
    void operator()(const QString& Name, TProductCodeSchema Value) const
    {
        (*this)(Name, ProductCodeSchemaName(Value));
    }
    void operator()(const QString& Name, TBgMVOPackState Value) const
    {
        (*this)(Name, BgMVOPackStateName(Value));
    }

private:
    TXMLNode* FNode;
};

void DescribeCodeInfo(const auto& Attribute, auto& Info)
{
    Attribute("operation_code", Info.OperationCode);
    Attribute("response_status", Info.ResponseStatus);
    Attribute("api_operation", Info.APIOperation);
    Attribute("info_type", Info.InfoType);
    Attribute("pack_state", Info.PackState);
    Attribute("reason_disambiguator", Info.ReasonDisambiguator);
    Attribute("description", Info.Description);
    Attribute("color_index", Info.ColorIndex);
}

void DescribeOperation(const auto& Attribute, auto& Operation)
{
    const auto OfProduct = Attribute.Child("product");
    OfProduct("serial", Operation.Product.Serial);
    OfProduct("batch", Operation.Product.Batch);
    OfProduct("product_code", Operation.Product.ProductCode);
    OfProduct("product_code_schema", Operation.Product.ProductCodeSchema);
    OfProduct("expiry_date", Operation.Product.ExpiryDate);
    DescribeCodeInfo(Attribute.Child("operation_code_info"), Operation.OperationCodeInfo);
    Attribute("alert_id", Operation.AlertID);
    Attribute("eta", Operation.Eta);
    Attribute("expires", Operation.Expires);
    Attribute("localized_description", Operation.LocalizedDescription);
    Attribute("warning", Operation.Warning);
}

void DescribeResponse(const auto& Attribute, auto& Response)
{
    Attribute("status_code", Response.StatusCode);
    Attribute("response_text", Response.ResponseText);
    Attribute("response_location", Response.ResponseLocation);
    DescribeCodeInfo(Attribute.Child("general_operation_code_info"), Response.GeneralOperationCodeInfo);
}

} // namespace

TBgMVOServerResponseInfo ParseBgMVOServerResponse(const TXMLDocument& Reply)
{
    TBgMVOServerResponseInfo Response;
    const TXMLNode* Info = XMLFindChildNode("server_response_info", Reply.Root());
    DescribeResponse(TResponseReader(Info), Response);
    if (const TXMLNode* List = XMLFindChildNode("pack_operations_info", Info))
        for (const TXMLNode& Node : List->ChildNodes())
            if (Node.Name() == "pack_operation_info")
                DescribeOperation(TResponseReader(&Node), Response.Operations.emplace_back());
    return Response;
}

TXMLDocument BgMVOServerResponseToXML(const TBgMVOServerResponseInfo& Response)
{
    TXMLDocument Document("bgmvo_response_info");
    const TResponseWriter Info(Document.Root()->AddChild("server_response_info"));
    DescribeResponse(Info, Response);
    const TResponseWriter List = Info.Child("pack_operations_info");
    for (const TBgMVOPackOperationInfo& Operation : Response.Operations)
        DescribeOperation(List.Child("pack_operation_info"), Operation);
    return Document;
}
