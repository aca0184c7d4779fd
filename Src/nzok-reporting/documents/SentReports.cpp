#include "Src/nzok-reporting/documents/SentReports.h"

#include "Library/exchange/XMLText.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/AskOnce.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/FundReports.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/nzok-reporting/documents/ReportAtFund.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/FundCalls.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace {

struct TSentReport {
    QString FundNo;  // empty when nobody knows whether the report arrived
    QDateTime Since; // when it was sent without an answer
};

// The last report that was sent for the half-month.
std::optional<TSentReport> FindSent(QDate First, bool ByGatewayToo)
{
    const auto Sent = OpenQuery(R"(SELECT S.RZOK_TRACKING_NO, S.SENDING_SINCE, 1, S.ID
                                   FROM RZOK_SERVICES S
                                   JOIN RZOK_INVOICE I ON I.ID = S.ID
                                   WHERE CAST(I.PERIOD_START AS DATE) = :FIRST
                                         AND (S.RZOK_TRACKING_NO IS NOT NULL OR S.SENDING_SINCE IS NOT NULL)
                                   UNION ALL
                                   SELECT PIS_FILE_ID, SENDING_SINCE, 2, ID
                                   FROM NHIF_REPORT_XML_DATA
                                   WHERE CAST(FROM_DATE AS DATE) = :FIRST AND :BOTH = 1
                                         AND PIS_RESULTS_STATUS_CODE IS DISTINCT FROM :REFUSED
                                         AND (PIS_FILE_ID IS NOT NULL OR SENDING_SINCE IS NOT NULL)
                                   ORDER BY 3, 4 DESC)",
                                {{"FIRST", First}, {"BOTH", int(ByGatewayToo)}, {"REFUSED", RefusedByFund}});
    if (Sent->IsEmpty())
        return {};
    return TSentReport{Sent->Field(0).AsString(), Sent->Field(1).AsDateTime()};
}

QDate PeriodOf(int DocumentID)
{
    return GetQueryValue("SELECT PERIOD_START FROM RZOK_INVOICE WHERE ID = :ID", {{"ID", DocumentID}})
        .toDate();
}

QString Unanswered(const TSentReport& Sent)
{
    return Format(
        "Отчетът за периода е изпратен на %s, но отговорът на НЗОК не е получен, и тя може да го има. "
        "Проверете в портала ѝ.",
        {Sent.Since.toString("dd.MM.yyyy HH:mm")});
}

QVariantList StateOf(int DocumentID)
{
    return GetQueryValue("SELECT SENDING_SINCE, RZOK_TRACKING_NO FROM RZOK_SERVICES WHERE ID = :ID",
                         {{"ID", DocumentID}})
        .toList();
}

void StoreState(int DocumentID, const QVariant& Since, const QVariant& FundNo)
{
    ChangeDatabase({}, [&] {
        ExecSQL(
            "UPDATE OR INSERT INTO RZOK_SERVICES (ID, SENDING_SINCE, RZOK_TRACKING_NO) VALUES (:ID, :SINCE, :NO)",
            {{"ID", DocumentID}, {"SINCE", Since}, {"NO", FundNo}});
    });
}

// How many prescriptions the fund knows from its last report and the next one would lack: those that came
// back, and those that the fund has refused.
int CountTakenOut(QDate First, QDate Last)
{
    if (IsAnsweredByFund(First, Last))
        return 0;
    return GetQueryValue(R"(
        SELECT COUNT(DISTINCT S.ID)
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        JOIN SALE_ITEM I ON I.SALE_ID = S.ID AND I.IS_STORNED = 'T'
        LEFT JOIN ARTICLE_NZOK A ON A.ID = I.ARTICLE_ID
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL
          AND (EXISTS (SELECT 1 FROM LINE_AT_FUND WHERE SALE_ID = S.ID AND NZOK_CODE = COALESCE(I.SOLD_AS, A.NZOK_CODE, ''))
               OR N.IS_STORNED = 'T' AND NOT EXISTS (SELECT 1 FROM FUND_REPORT WHERE FIRST_DAY = :SINCE AND IS_AT_FUND = 'T')))",
                         {{"SINCE", First}, {"UNTIL", Last.addDays(1)}})
        .toInt();
}

// The report with that file, or else the one that the user has saved last.
int FindReport(QDate First, const QString& FileName = {})
{
    return GetQueryValue(R"(SELECT FIRST 1 ID
                            FROM FUND_REPORT
                            WHERE FIRST_DAY = :FIRST AND (FILE_NAME = :NAME OR IS_SAVED = 'T')
                            ORDER BY IIF(FILE_NAME = :NAME, 0, 1), ID DESC)",
                         {{"FIRST", First}, {"NAME", FileName}})
        .toInt();
}

bool IsAtFund(int ReportID)
{
    return QueryHasRows("SELECT 1 FROM FUND_REPORT WHERE ID = :ID AND IS_AT_FUND = 'T'", {{"ID", ReportID}});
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
    if (!Request.HasError())
        return;
    if (Request.IsAnswerLost)
        throw EError("Грешка: " + Request.ErrorMessage);
    throw ENotDone("Грешка: " + Request.ErrorMessage);
}

// Makes a text of the reply. It names its columns once.
// When a row lacks a value, that of the row before holds.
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
    return Text.isEmpty() ? "НЗОК не съобщава нищо за този отчет. Проверете отново по-късно." : Text;
}

} // namespace

QDate PeriodOfReportFile(const QString& FileName)
{
    static const QRegularExpression FirstDay(" dateFrom=\"(\\d{4}-\\d\\d-\\d\\d)",
                                             QRegularExpression::CaseInsensitiveOption);
    return QDate::fromString(FirstDay.match(TXMLDocument::Decode(ReadFile(FileName))).captured(1),
                             Qt::ISODate);
}

bool MaySendReport(QDate First, bool ByGatewayToo)
{
    const auto Sent = FindSent(First, ByGatewayToo);
    return !Sent || ConfirmWithCare(Sent->FundNo.isEmpty()
                                        ? Unanswered(*Sent) + "\r\n\r\nЖелаете ли да изпратите отчета отново?"
                                        : "Вече сте изпратили отчетен файл за избрания период (номер " +
                                              Sent->FundNo + ")! Желаете ли да изпратите нов?");
}

void SendReportFile(int DocumentID, const QString& FileName)
{
    DemandSigner();
    const QVariantList Before = StateOf(DocumentID);
    if (!MaySendReport(PeriodOf(DocumentID), true))
        return;
    const int ReportID = FindReport(PeriodOf(DocumentID), QFileInfo(FileName).fileName());
    const bool WasAtFund = IsAtFund(ReportID);
    TLumethToolsNzokFileRequest Request(FileName);
    const auto Begin = [&] {
        ChangeDatabase({lkSales}, [&] {
            if (StateOf(DocumentID) != Before)
                throw EError("Отчетът се изпраща от друго работно място. Проверете го оттук, преди да го "
                             "изпратите отново.");
            StoreState(DocumentID, N18Now(), {});
            NoteReportSending(ReportID, true);
        });
    };
    const auto Forget = [&] {
        ChangeDatabase({}, [&] {
            StoreState(DocumentID, Before.value(0), Before.value(1));
            NoteReportSending(ReportID, WasAtFund);
        });
    };
    AskOnce(
        Begin, [&] { Run("Подписване на файла и изпращане към НЗОК", Request); }, Forget);
    ChangeDatabase({lkSales}, [&] {
        StoreState(DocumentID, {}, Request.DocumentNo.left(200));
        NoteReportAtFund(ReportID);
    });
    ShowInfo(
        "Успешно изпратихте файла към НЗОК! Можете да следите статуса на файла и да проверявате за грешки от "
        "\"Проверка на отчет към НЗОК\"!");
}

void ShowSentReport(int DocumentID)
{
    const auto Sent = FindSent(PeriodOf(DocumentID), true);
    if (!Sent)
        throw EError("Не сте изпратили отчетен файл за избрания период!");
    if (Sent->FundNo.isEmpty())
        throw EError(Unanswered(*Sent));
    DemandSigner();
    TLumethToolsNzokFileStatusRequest Request(Sent->FundNo);
    Run("Извличане на информация от НЗОК", Request);
    TNhifServicesFileStatusDialogForm(StatusText(Request.ReplyText)).ShowModal();
}

void AskWhetherReportIsHandedIn(QDate First)
{
    QDate Start, End;
    GetHalfMonthPeriod(First, Start, End);
    // Asks only when no report was sent from here. One that
    // was made long before the half-month's end was a trial.
    if (FindSent(First, true) || !IsNZOKHalfMonthReportDoneFor(End.addDays(1), Start, End))
        return;
    const int Missing = CountTakenOut(Start, End);
    if (Missing == 0 ||
        Confirm(Format("Рецепти, сторнирани след предишния отчет: %d. В новия ги няма.\r\n"
                       "Ще предадете ли на НЗОК новия вместо предишния?\r\n\r\n"
                       "Ако да, отпечатайте отново и документа за периода: сумата му вече е друга.\r\n"
                       "Ако не, сумите им се връщат с коригиращата спецификация и кредитното известие.",
                       {Missing})))
        NoteReportAtFund(FindReport(First));
}
