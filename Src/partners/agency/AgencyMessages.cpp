#include "Src/partners/agency/AgencyMessages.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/db/Statement.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/partners/agency/AgencySettings.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"

namespace {

// A time for the agency, with the offset from Greenwich that holds now, whatever the date.
QString AgencyTime(const QDateTime& Time)
{
    const int Offset = QDateTime::currentDateTime().offsetFromUtc();
    const QString Zone =
        Offset == 0
            ? "Z"
            : QString(Offset < 0 ? "-%1" : "+%1").arg(QTime(0, 0).addSecs(qAbs(Offset)).toString("HH:mm"));
    return Time.toString("yyyy-MM-ddTHH:mm:ss.zzz") + Zone;
}

QString TextOrNone(const QString& Text)
{
    return Text.compare("null", Qt::CaseInsensitive) == 0 ? QString() : Text;
}

} // namespace

TIALTransaction::TIALTransaction(const TStatement& Row)
    : Source(Row.Value("LOCAL_TABLE_INDEX").toInt()),
      LineID(Row.Value("LOCAL_DOCUMENT_ITEM_ID").toInt()),
      DocID(Row.Value("DOC_ID")),
      SupplierID(Row.Value("SUPPLIER_ID")),
      ArticleID(Row.Value("ARTICLE_ID").toInt()),
      Moved(Row.Value("MOVED").toInt()),
      ReportDate(Row.Value("P_REPORT_DATE").toDateTime()),
      DrugCode(Row.Value("P_DRUG_CODE").toString()),
      TrnType(Row.Value("P_TRANSACTION_TYPE").toInt()),
      RecipientCode(Row.Value("P_RECIPIENT_CODE").toString()),
      AvailableQty(Row.Value("P_AVAILABLE_QTY").toInt()),
      Notes(Row.Value("P_NOTES").toString()),
      Country(Row.Value("P_COUNTRY").toString()),
      BatchNo(Row.Value("P_BATCH_NO").toString().trimmed()),
      ExportPlannedDate(Row.Value("P_EXPORT_PLANNED_DATE").toDateTime()),
      PostCode(Row.Value("P_POSTCODE").toString()),
      RcptPostCode(Row.Value("P_RCPT_POSTCODE").toString()),
      AtomicFactor(Row.Value("ATOMIC_FACTOR").toInt())
{}

qint64 TIALTransaction::ActorTrnNo() const
{
    return (QString::number(Source) + QString::number(LineID)).toLongLong();
}

void AddSespaCredentials(TXMLNode& Root)
{
    Root.SetAttribute("ws_client_id", SespaWSClientID());
    Root.SetAttribute("ws_client_password", SespaWSClientPassword());
    Root.SetAttribute("sespa_user_name", SespaUsername());
    Root.SetAttribute("sespa_password", SespaPassword());
}

TXMLDocument NewSespaFilterDocument(const QStringList& Lines)
{
    TXMLDocument Filters = BuildIALFiltersDocument(Lines);
    AddSespaCredentials(*Filters.Root());
    return Filters;
}

TXMLDocument NewBulkRequest(const QList<TIALTransaction>& Transactions)
{
    TXMLDocument Request("ial_transactions");
    const QString Actor = SespaActorRegNo();
    for (const TIALTransaction& Told : Transactions) {
        TXMLNode* Node = Request.Root()->AddChild("ial_transaction");
        const auto Add = [&](const char* Name, const auto& Value) {
            if constexpr (std::is_integral_v<std::decay_t<decltype(Value)>>)
                Node->SetAttribute(Name, QString::number(Value));
            else
                Node->SetAttribute(Name, Value);
        };
        Add("p_actor_reg_no", Actor);
        Add("p_report_date", AgencyTime(Told.ReportDate));
        Add("p_drug_code", Told.DrugCode);
        Add("p_quantity", qAbs(Told.Moved));
        Add("p_trn_type", Told.TrnType);
        Add("p_recipient_code", Told.RecipientCode);
        Add("p_available_qty", Told.AvailableQty);
        Add("p_notes", Told.Notes);
        Add("p_drug_product_code", QString(""));
        Add("p_country", Told.Country);
        Add("p_batch_no", Told.BatchNo);
        if (Told.ExportPlannedDate.isValid())
            Add("p_export_planned_date", AgencyTime(Told.ExportPlannedDate));
        Add("p_actor_trn_no", Told.ActorTrnNo());
        Add("trn_id", 0);
        Add("p_postcode", Told.PostCode);
        Add("p_rcpt_postcode", Told.RcptPostCode);
        Add("atomic_factor", Told.AtomicFactor);
    }
    AddSespaCredentials(*Request.Root());
    return Request;
}

QList<TIALBriefTransactionInfo> ReadBulkAnswers(const TXMLDocument& Reply)
{
    QList<TIALBriefTransactionInfo> Answers;
    for (const TXMLNode& Node : Reply.Root()->ChildNodes()) {
        if (Node.Name().compare("ial_transaction", Qt::CaseInsensitive) != 0)
            continue;
        const std::optional<int> Status = OrNone(WholeIn, XMLGetAttributeText("status", &Node));
        if (!Status) // whether the agency has taken it stays unknown
            continue;
        const QString ID = TextOrNone(XMLGetAttributeText("trn_id", &Node).trimmed());
        Answers << TIALBriefTransactionInfo{
            .ActorTransactionNo = XMLGetAttributeText("p_actor_trn_no", &Node).toLongLong(),
            .TransactionID = ID == "0" ? QString() : ID.left(20),
            .Status = *Status,
            .ErrorStatus = TextOrNone(XMLGetAttributeText("error_status", &Node)).left(50)};
    }
    return Answers;
}

TXMLDocument NewStornRequest(const QString& TransactionID, int Quantity, int AtomicFactor)
{
    TXMLDocument Request("ial_storn_transaction");
    TXMLNode& Root = *Request.Root();
    Root.SetAttribute("p_transaction_id", TransactionID);
    Root.SetAttribute("p_actor_reg_no", SespaActorRegNo());
    Root.SetAttribute("p_quantity", QString::number(Quantity));
    Root.SetAttribute("atomic_factor", QString::number(AtomicFactor));
    AddSespaCredentials(Root);
    return Request;
}

TXMLDocument NewZeroReportRequest(QDate Day)
{
    TXMLDocument Request("ial_zero_report");
    TXMLNode& Root = *Request.Root();
    Root.SetAttribute("p_actor_reg_no", SespaActorRegNo());
    Root.SetAttribute("p_report_date", AgencyTime(LocalDateTime(Day)));
    Root.SetAttribute("p_postcode", SespaCompanyPostCode());
    AddSespaCredentials(Root);
    return Request;
}

QDateTime ReadAgencyTime(const QString& Text)
{
    return QDateTime::fromString(Text.section('+', 0, 0).trimmed(), Qt::ISODateWithMs);
}
