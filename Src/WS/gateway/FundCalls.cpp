#include "Src/WS/gateway/FundCalls.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/texts/Splitting.h"
#include "Src/WS/gateway/ServiceWait.h"

namespace {

QStringList ColumnNames(const TXMLDocument& Answer)
{
    if (!Answer.Root())
        throw EGateway("Тагът с XML-данните е с невалиден формат!");
    const QString Columns = XMLGetChildText("columns", Answer.Root());
    if (Columns.isEmpty())
        throw EGateway("Не е открита валидна таблична структура в XML-отговора!");
    QStringList Names = SplitQuotedTextToList(Columns, "|");
    for (QString& Name : Names)
        Name = Name.trimmed();
    return Names;
}

// A name may stand behind those of its owners: "REPORT\STATUS_CODE", "pis:STATUS_CODE".
int IndexOfColumnName(const QStringList& Names, const QString& Column)
{
    const auto Found = std::ranges::find_if(Names, [&](const QString& Name) {
        return Name.section('\\', -1).section(':', -1).compare(Column, Qt::CaseInsensitive) == 0;
    });
    return Found == Names.end() ? -1 : int(Found - Names.begin());
}

const TXMLNode& FirstRow(const TXMLDocument& Answer)
{
    const TXMLNode* Row = XMLFindChildNode("responserow", Answer.Root());
    if (!Row)
        throw EGateway("Отговорът на НЗОК не съдържа данни!");
    return *Row;
}

} // namespace

TXMLDocument CallTVNConnectNhifServices(const TXMLDocument& Request, TGateway Which)
{
    TServiceWait Wait("Връзка с НЗОК...");
    TXMLDocument Answer =
        GetTVNConnectXMLData(PostTVNConnectXML(Wait.Gateway(Which), "nhifServices", Request));
    if (!Answer.Root())
        throw EGateway("Тагът за XML-данните е с невалиден формат!");
    if (const TXMLNode* Error = XMLFindChildNode("error", Answer.Root()))
        throw EGateway(Error->Text());
    return Answer;
}

QString ReadTVNConnectTableCell(const TXMLDocument& Answer, const QString& Column)
{
    if (IndexOfColumnName(ColumnNames(Answer), Column) < 0)
        throw EGateway("В XML-отговора не е открита колона с име " + Column + "!");
    return ReadTVNConnectTableRow(Answer, {Column}).front();
}

QStringList ReadTVNConnectTableRow(const TXMLDocument& Answer, const QStringList& Columns)
{
    const QStringList Names = ColumnNames(Answer);
    const QStringList Cells = GetXMLChildTexts(&FirstRow(Answer));
    QStringList Values;
    for (const QString& Column : Columns)
        Values << Cells.value(IndexOfColumnName(Names, Column));
    return Values;
}

std::unique_ptr<TMemTable> GetNhifTable(const TXMLDocument& Request, TGateway Which)
{
    const TXMLDocument Answer = CallTVNConnectNhifServices(Request, Which);
    TFieldDefs Fields;
    for (const QString& Name : ColumnNames(Answer))
        Fields.push_back({Name, TFieldType::String, 200});
    auto Table = std::make_unique<TMemTable>(Fields);
    Table->Open();
    for (const TXMLNode& Row : Answer.Root()->ChildNodes()) {
        if (Row.Name() != "responserow")
            continue;
        QStringList Cells = GetXMLChildTexts(&Row);
        Cells.resize(std::ssize(Fields));
        Table->AppendRow({Cells.begin(), Cells.end()});
    }
    Table->First();
    return Table;
}

QByteArray GetNhifMonthNotificationFile(const TXMLDocument& Request, TGateway Which)
{
    const TXMLDocument Answer = CallTVNConnectNhifServices(Request, Which);
    return QByteArray::fromBase64(XMLGetChildText("responsecell", &FirstRow(Answer)).toLatin1());
}

QString RegisterNhifUploadedFile(const TXMLDocument& Request, TGateway Which)
{
    return XMLGetChildText("documentno", CallTVNConnectNhifServices(Request, Which).Root());
}

TNhifFileStatus GetNhifFileStatus(const TXMLDocument& Request, TGateway Which)
{
    const TXMLDocument Answer = CallTVNConnectNhifServices(Request, Which);
    const QString Report = ReadTVNConnectTableCell(Answer, "FILE_PROCESS_REPORT");
    const QStringList Status = ReadTVNConnectTableRow(Answer, {"STATUS_DESCR_BG", "STATUS_CODE"});
    return {Report, Status[0], Status[1]};
}
