#include "Src/nzok-reporting/documents/SentReports.h"

#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/WSLib/XMLText.h"

#include <QRegularExpression>

namespace {

QString SentUnder(int DocumentID)
{
    return GetQueryValue("SELECT RZOK_TRACKING_NO FROM RZOK_SERVICES WHERE ID = :ID", {{"ID", DocumentID}})
        .toString();
}

void DemandSigner()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    if (G.NhifServicesSignatureType() == 0 && G.PHARMACY_NO().trimmed().isEmpty())
        throw EError("Моля, въведете код на аптеката в данните за фирмата!");
    if (G.NhifServicesSignatureType() == 1 && G.NhifServicesSignatureEgn().trimmed().isEmpty())
        throw EError(
            "Избрали сте използване на персонален електронен подпис, но не сте въвели ЕГН.Моля въведете ЕГН на "
            "персоналния електронен подпис преди да продължите!");
}

void Run(const QString& Caption, TLumethToolsRequest& Request)
{
    RunLumethToolsRequest(Caption, Request);
    if (Request.HasError())
        throw EError("Грешка: " + Request.ErrorMessage);
}

// The reply names its columns once; a row that lacks one goes on with that of the row before.
QString StatusText(const QString& Reply)
{
    const QString Rule = "============================\r\n";
    const QStringList Columns = GetXMLTagText(Reply, "columns").split('|');
    static const QRegularExpression Rows("<responserow>(.*?)</responserow>",
                                         QRegularExpression::DotMatchesEverythingOption |
                                             QRegularExpression::CaseInsensitiveOption),
        Cells("<responsecell>(.*?)</responsecell>", Rows.patternOptions());
    QHash<QString, QString> Of;
    QString Text;
    for (const auto& Row : Rows.globalMatch(Reply)) {
        int At = 0;
        for (const auto& Cell : Cells.globalMatch(Row.captured(1)))
            Of[Columns.value(At++).trimmed().toUpper()] = Cell.captured(1).trimmed();
        const auto Day = [&](const char* Column) { return Of[Column].section(' ', 0, 0); };
        const QString Report =
            Of["FILE_PROCESS_REPORT"].replace("#13#10", "\r\n").replace("#13", "\r\n").trimmed();
        Text += "Отчет към НЗОК за период " + Day("REPORT_DATE_FROM") + " - " + Day("REPORT_DATE_TO") +
                "\r\nИзпратен на: " + Day("FILE_DATE") + "\r\nСтатус: " + Of["STATUS_DESCR_BG"] + "\r\n" +
                Rule + "Грешки и забележки: \r\n" +
                (Report.isEmpty() ? "Към момента няма забележки!" : Report) + "\r\n" + Rule;
    }
    return Text;
}

} // namespace

QDate PeriodOfReportFile(const QString& FileName)
{
    static const QRegularExpression FirstDay(" dateFrom=\"(\\d{4}-\\d\\d-\\d\\d)",
                                             QRegularExpression::CaseInsensitiveOption);
    return QDate::fromString(FirstDay.match(TXMLDocument::Decode(ReadFile(FileName))).captured(1),
                             Qt::ISODate);
}

void SendReportFile(int DocumentID, const QString& FileName)
{
    DemandSigner();
    const QString Before = SentUnder(DocumentID);
    if (!Before.isEmpty() && !ConfirmWithCare("Вече сте изпратили отчетен файл за избрания период (номер " +
                                              Before + ")! Желаете ли да изпратите нов?"))
        return;
    TLumethToolsNzokFileRequest Request(FileName);
    Run("Подписване на файла и изпращане към НЗОК", Request);
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE OR INSERT INTO RZOK_SERVICES (ID, RZOK_TRACKING_NO) VALUES (:ID, :NO)",
                {{"ID", DocumentID}, {"NO", Request.DocumentNo.left(200)}});
    });
    ShowInfo(
        "Успешно изпратихте файла към НЗОК! Можете да следите статуса на файла и да проверявате за грешки от "
        "\"Проверка на отчет към НЗОК\"!");
}

void ShowSentReport(int DocumentID)
{
    const QString FundNo = SentUnder(DocumentID);
    if (FundNo.isEmpty())
        throw EError("Не сте изпратили отчетен файл за избрания период!");
    DemandSigner();
    TLumethToolsNzokFileStatusRequest Request(FundNo);
    Run("Извличане на информация от НЗОК", Request);
    TNhifServicesFileStatusDialogForm(StatusText(Request.ReplyText)).ShowModal();
}
