#include "Src/nzok-reporting/half-month/ReportDocumentsForm.h"

#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/FileStore.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-reporting/documents/ReportAtFund.h"
#include "Src/nzok-reporting/documents/SentReports.h"
#include "Src/nzok-reporting/file/FundReport.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/nzok-reporting/notices/FundViews.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include <QBuffer>
#include <QTemporaryDir>

namespace {

const QString MissingReport = "Търсените данни за XML-отчет не са открити в базата!";

void StoreReport(const TReportHead& Head, const TFundReport& Report, const QDateTime& ReadAt)
{
    const int Log = FileStoreAddFileIfExists(Report.LogFileName);
    ExecSQL(R"(INSERT INTO NHIF_REPORT_XML_DATA (
                   ID, FROM_DATE, TO_DATE, XML_FILE_STORE_ID, XML_GENERATE_DATE, XML_LOG_FILE_STORE_ID, XML_TOTAL, XML_TOTAL_REIMB,
                   FUND_REPORT_ID, LAST_NOTICE_ID)
               SELECT NEXT VALUE FOR NHIF_REPORT_XML_DATA_ID, :SINCE, :UNTIL, :FILE, :MADE, :LOG, :TOTAL, :FUND,
                      :REPORT, COALESCE(MAX(ID), 0)
               FROM NHIF_REPORT_MN_DATA)",
            {{"SINCE", Head.First.startOfDay()},
             {"UNTIL", Head.Last.endOfDay()},
             {"FILE", FileStoreAddFile(Report.FileName)},
             {"MADE", ReadAt},
             {"LOG", Log < 0 ? QVariant() : Log},
             {"TOTAL", Report.Totals.GrandTotal},
             {"FUND", Report.Totals.TotalValueOfDrugs},
             {"REPORT", Report.ID}});
}

} // namespace

TReportHead TNZOKReportDocumentsForm::Head() const
{
    return {.InvoiceDate = N18Date(), .IsElectronic = true, .First = First(), .Last = Last()};
}

// Makes or checks the report. The log stays open beside the window, so that the user can mend the
// prescriptions that it names.
void TNZOKReportDocumentsForm::RunReport(bool OnlyCheck)
{
    const TReportHead Head = this->Head();
    const QTemporaryDir Folder;
    const TFundReport Report = MakeFundReport(
        Head, OnlyCheck ? QString() : Folder.path(), *FLog,
        [&, ReadAt = N18Now()](const TFundReport& Written) { StoreReport(Head, Written, ReadAt); });
    FLog->setVisible(false);
    if (!FLog->IsEmpty()) // also when nothing can be reported: the log tells what was left out
        FLog->ShowBeside();
    if (Report.Prescriptions == 0) {
        ShowCustomMessage("Няма данни за рецепти, които да бъдат включени в XML-отчет за избрания период!",
                          2);
        return;
    }
    TellOfFundReport(Report);
    FIsChecked = true;
    ReloadPeriodData();
    GoToDue();
    if (!OnlyCheck && FLog->isVisible()) // the Enter that closes it isn't to send the report
        FLog->TakeKeys();
}

TFundUpload TNZOKReportDocumentsForm::ReportUpload() const
{
    return {.Table = "NHIF_REPORT_XML_DATA",
            .NumberColumn = "PIS_FILE_ID",
            .ID = FReport.ID,
            .FileStoreID = FReport.FileStoreID,
            .Missing = MissingReport,
            .OnArrived = [ID = FReport.FundReportID] { NoteReportAtFund(ID); },
            .OnSending = [ID = FReport.FundReportID](bool IsUnderWay) { NoteReportSending(ID, IsUnderWay); }};
}

void TNZOKReportDocumentsForm::acSendXMLExecute()
{
    if (N18Date() <= Last() &&
        !Confirm("Периодът още не е завършил, и отчетът няма да съдържа следващите рецепти!\r\n"
                 "Желаете ли да го изпратите?",
                 mtWarning))
        return;
    // While an upload is under way the fund may have this very file.
    FReport.IsOutdated =
        !FReport.IsUnderWay && WriteFundReport(TFundClaim(DM->MainTransaction, First(), Last()), Head()) !=
                                   FileStoreLoad(FReport.FileStoreID);
    if (FReport.IsOutdated &&
        !ConfirmWithCare("Отчетът не отговаря на сегашните данни: след генерирането му са променени рецепти "
                         "или самият файл.\r\nЗа да влязат промените в него, го генерирайте отново.\r\n\r\n"
                         "Желаете ли да го изпратите, както е?"))
        return GoToDue();
    if (const QVariant Invoice = EInvoiceAtFund(First(), Last());
        !Invoice.isNull() &&
        !ConfirmWithCare(
            Format("За периода вече е изпратена електронна фактура № %s. След нов отчет същите рецепти може "
                   "да бъдат фактурирани втори път.\r\nКаквото НЗОК е отказала, се връща с кредитно "
                   "известие, без нов отчет.\r\n\r\nЖелаете ли да изпратите отчета?",
                   {Invoice.toString()})))
        return;
    // Only asks about the tool server: SendToFund knows about earlier uploads.
    if (!MaySendReport(First(), false))
        return;
    Send(ReportUpload());
    if (FReport.IsSent())
        FLog->hide(); // the log would cover the notices, and nothing that it names can be mended any more
}

void TNZOKReportDocumentsForm::acCheckXMLExecute()
{
    const TFundResult Result = FetchResult(ReportUpload());
    QString Code = Result.Status.StatusCode.trimmed().left(10);
    if (FReport.IsAnswered && Code == RefusedByFund && ReportBesides(FReport.FundReportID) == 0)
        Code.clear(); // its notice has come, so the fund has taken it
    ChangeDatabase({lkSales}, [&] {
        ExecSQL(R"(UPDATE NHIF_REPORT_XML_DATA
                   SET PIS_RESULTS_FILE_STORE_ID = :LOG, PIS_RESULTS_STATUS_CODE = :CODE
                   WHERE ID = :ID)",
                {{"LOG", StoreFundFile(PeriodInFileNames() + "_PIS_RESPONSE.log", Result.Log)},
                 {"CODE", Code},
                 {"ID", FReport.ID}});
        if (Code == RefusedByFund)
            NoteReportRefused(FReport.FundReportID);
        else if (FReport.IsRefused) // the fund has changed its mind
            NoteReportAtFund(FReport.FundReportID);
    });
    ShowFileStatus(Result.Status);
    ReloadPeriodData();
    GoToDue();
}

bool TNZOKReportDocumentsForm::SaveStoredFileAs(int FileStoreID, const QString& Missing)
{
    if (!FileStoreRecordExists(FileStoreID))
        throw EError(Missing);
    const QString FileName = AskSaveFile("Запазване на файл", GetStoredFileName(FileStoreID));
    if (FileName.isEmpty())
        return false;
    SaveStoredFileToDisk(FileStoreID, FileName);
    ShowInfo("Файлът е запазен успешно!");
    return true;
}

// Lets experts choose an older report when the period has several.
void TNZOKReportDocumentsForm::acSaveXMLFileExecute()
{
    int FileStoreID = FReport.FileStoreID;
    if (FIsAdvanced) {
        const TPickedRow Chosen = ExecuteDocumentLookup(
            {.Caption = "Изберете XML-файл",
             .Key = "SelectXMLReport",
             .Sql = R"(SELECT XML_FILE_STORE_ID ID, XML_GENERATE_DATE, XML_TOTAL_REIMB, XML_FILE_STORE_ID
                       FROM NHIF_REPORT_XML_DATA
                       WHERE CAST(FROM_DATE AS DATE) = :FIRST_DAY AND CAST(TO_DATE AS DATE) = :LAST_DAY
                       ORDER BY XML_GENERATE_DATE DESC)",
             .Params = {{"FIRST_DAY", First()}, {"LAST_DAY", Last()}},
             .Columns = {{"XML_GENERATE_DATE", "Дата на генериране", 16, "dd.mm.yyyy hh:nn"},
                         {"XML_TOTAL_REIMB", "Общо реимбурсация", 16, "0.00"},
                         {"XML_FILE_STORE_ID", "Код на файл", 10}}},
            this);
        if (!Chosen)
            return;
        FileStoreID = Chosen["ID"].toInt();
    }
    if (SaveStoredFileAs(FileStoreID, MissingReport))
        ChangeDatabase({}, [&] {
            ExecSQL(R"(UPDATE FUND_REPORT
                       SET IS_SAVED = 'T'
                       WHERE ID = (SELECT FUND_REPORT_ID FROM NHIF_REPORT_XML_DATA WHERE XML_FILE_STORE_ID = :FILE))",
                    {{"FILE", FileStoreID}});
        });
}

void TNZOKReportDocumentsForm::EditStoredXMLFile(int FileStoreID)
{
    QString Text = TXMLDocument::Decode(FileStoreLoad(FileStoreID));
    if (!EditXMLText(GetStoredFileName(FileStoreID), Text))
        return;
    QBuffer Stream;
    Stream.setData(Text.toUtf8());
    Stream.open(QIODevice::ReadOnly);
    FileStoreUpdate(FileStoreID, Stream);
    ShowInfo("Данните са актуализирани!");
}

void TNZOKReportDocumentsForm::acUpdateXMLReportFileExecute()
{
    if (FReport.IsSent() &&
        !Confirm("Отчетът вече е изпратен към НЗОК!\r\nЖелаете ли да промените копието му?", mtWarning))
        return;
    EditStoredXMLFile(FReport.FileStoreID);
}

void TNZOKReportDocumentsForm::RunSpecification(bool OfForeigners, bool IsCorrection)
{
    FundReportingHooks.RunSpecification(OfForeigners, IsCorrection, First(), Last());
}
