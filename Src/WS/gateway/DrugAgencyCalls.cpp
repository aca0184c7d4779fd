#include "Src/WS/gateway/DrugAgencyCalls.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/WS/gateway/ServiceWait.h"

namespace {

const char WaitText[] = "Връзка с ИАЛ...";

TXMLDocument AskAgency(const QString& Path, const TXMLDocument& Request)
{
    TServiceWait Wait(WaitText);
    return PostTVNConnectXML(Wait.Gateway(), Path, Request);
}

} // namespace

TXMLDocument GetIALArticlesList(const TXMLDocument& Request)
{
    return AskAgency("ialArticlesListV3", Request);
}

TXMLDocument SendIALBulkTransactions(const TXMLDocument& Request)
{
    TServiceWait Wait(WaitText);
    const TServiceClient Gateway = Wait.Gateway();
    const QByteArray Answer =
        AskGateway([&] { return Gateway.Post({"ialBulkTransactionsV3"}, Request.ToBytes()); });
    try {
        TXMLDocument Reply = TXMLDocument::FromBytes(Answer);
        if (std::ranges::any_of(Reply.Root()->ChildNodes(), [](const TXMLNode& Node) {
                return Node.Name().compare("ial_transaction", Qt::CaseInsensitive) == 0;
            }))
            return Reply;
    } catch (const EXMLError&) {
    }
    return OpenTVNConnectEnvelope(Answer);
}

void SendIALStornTransaction(const TXMLDocument& Request)
{
    AskAgency("ialStornTransactionV3", Request);
}

QString SendIALZeroReport(const TXMLDocument& Request)
{
    return XMLGetChildText("zero_report_no", AskAgency("ialZeroReportV3", Request).Root());
}

QList<TIALErrorStatus> GetIALErrorStatuses()
{
    TServiceWait Wait(WaitText);
    const TXMLDocument Reply = GetTVNConnectXML(Wait.Gateway(), "ialErrorStatusesV3");
    QList<TIALErrorStatus> Statuses;
    for (const TXMLNode& Node : Reply.Root()->ChildNodes())
        if (Node.Name() == "ial_error_status")
            Statuses.append(
                {XMLGetAttributeText("status", &Node), XMLGetAttributeText("description", &Node)});
    return Statuses;
}

TXMLDocument GetIALNomenclatureList(TIALNomenclature Which, const TXMLDocument& Request)
{
    const QString Path =
        QStringList{"ialWholesalerListV3", "ialRecipientListV3", "ialPharmacyListV3"}.value(Which);
    if (Path.isEmpty())
        throw EGateway("Типът номенклатура не се поддържа!");
    return AskAgency(Path, Request);
}

TXMLDocument BuildIALFiltersDocument(const QStringList& Lines)
{
    TXMLDocument Filters("filters");
    for (const QString& Line : Lines) {
        const QStringList Fields = Line.split('\t');
        if (Fields.size() < 2)
            continue;
        TXMLNode* Filter = Filters.Root()->AddChild("filter");
        Filter->SetAttribute("fieldName", Fields[0]);
        Filter->SetAttribute("fieldValue", Fields[1]);
    }
    return Filters;
}
