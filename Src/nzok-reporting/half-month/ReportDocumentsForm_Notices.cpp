#include "Src/nzok-reporting/half-month/ReportDocumentsForm.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/FileStore.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/e-prescriptions/fund/NHIFServicesParams.h"
#include "Src/nzok-reporting/notices/EDocumentInfo.h"
#include "Src/nzok-reporting/notices/FundViews.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/nzok-reporting/notices/SettingsForms.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/shared-ui/messages/WSOrderResponseForm.h"

static const QString MissingInvoice = "Търсените данни за е-документ не са открити в базата!";

void TNZOKReportDocumentsForm::acRefreshMNDataExecute()
{
    TProgressMessage Progress("Проверка за месечни известия...");
    try {
        RefreshNotices(First(), Last(), [&](int At, int Count) {
            Progress.SetDetail(Format("Получаване на детайлни данни (%d / %d) ...", {At, Count}));
        });
    } catch (const EError&) {
        ReloadPeriodData(); // shows the notices that came before the failure
        throw;
    }
    Progress.Hide();
    ReloadPeriodData();
    if (FNotices->IsEmpty())
        ShowInfo("НЗОК още не е издала месечно известие за този период.");
    GoToDue();
}

void TNZOKReportDocumentsForm::acGenerateEInvoiceExecute()
{
    TSeenRows Seen;
    Seen.See({"NHIF_REPORT_MN_DATA"}, Notice("ID").Value());
    ReloadPeriodData();
    const bool IsAgain = IsTrueOfNotice("E_INV_FILE_EXISTS");
    if (IsInvoiceSent() && !IsInvoiceRefused() &&
        !ConfirmWithCare(Notice("E_INV_PIS_RESULTS_STATUS_CODE").AsString() == "63_6"
                             ? "Е-документът вече е подписан от НЗОК!\r\nЖелаете ли да го издадете отново?"
                             : "Е-документът вече е изпратен към НЗОК!\r\nЖелаете ли да го издадете отново?"))
        return;
    // The invoice may be issued again while its arrival is
    // uncertain: when the fund refuses it, only another one helps.
    if (!Notice("SENDING_SINCE").IsNull() &&
        !ConfirmWithCare("Не е известно дали НЗОК е получила предишния е-документ.\r\n"
                         "Проверете в портала на НЗОК: ако е приет, не го издавайте отново!\r\n\r\n"
                         "Желаете ли да го издадете отново?"))
        return;

    TEDocumentInvoiceInfo Info;
    Info.SetMonthlyNotificationID(Notice("ID").AsInteger());
    const qint64 OwnNo = OwnFundDocumentNo(Notice("ID").AsInteger());
    Info.SetEDocumentInvoiceNo(QString::number(OwnNo > 0 ? OwnNo : GetMaxRZOKInvoiceNo() + 1));
    Info.SetEDocumentDate(IsAgain ? Notice("E_INV_DATE").AsDate() : N18Date());
    Info.SetPharmacyContractNo(Notice("CONTRACT_NO").AsString());
    Info.SetPharmacyContractDate(Notice("CONTRACT_DATE").AsDate());
    Info.SetNZOKPharmacyNo(Notice("MSP_CODE").AsString());
    if (!Info.Execute(this))
        return;
    try {
        const TProgressMessage Progress("Генериране на Е-документ...");
        IssueEInvoice(Notice("ID").AsInteger(), Seen,
                      {Info.EDocumentInvoiceNo().toLongLong(), Info.EDocumentDate(), Info.NZOKPharmacyNo(),
                       Info.PharmacyContractNo(), Info.PharmacyContractDate()},
                      Format("ED_%s_%s.XML", {PeriodInFileNames(), Notice("COUNTRY_TYPE").AsString()}));
    } catch (const EError&) {
        ReloadPeriodData(); // another workstation may have dealt with the notice
        throw;
    }
    ReloadPeriodData();
    GoToDue();
}

TFundUpload TNZOKReportDocumentsForm::InvoiceUpload() const
{
    const QString No = Notice("E_INV_NUMBER").AsString();
    return {.Table = "NHIF_REPORT_MN_DATA",
            .NumberColumn = "MONTHNOTIF_PIS_FILE_ID",
            .ID = Notice("ID").AsInteger(),
            .FileStoreID = Notice("E_INV_FILE_STORE_ID").AsInteger(),
            .Purpose = EInvoicePurpose(Notice("ID").AsInteger()),
            .Missing = "Търсените данни за е-документа не са открити в базата!",
            .FundLacksIt = [No] { return GetNhifTable(BuildClaimsFilesListRequest(No))->IsEmpty(); }};
}

void TNZOKReportDocumentsForm::acSendEInvoiceExecute()
{
    Send(InvoiceUpload());
}

// The status of an invoice that waits for a signature, completed from the fund's list of claims. Its own
// status stays when that can't be read.
QString TNZOKReportDocumentsForm::RefineEInvoiceStatus(const QString& Code) const
{
    if (!Code.startsWith("63"))
        return Code;
    try {
        const TProgressMessage Progress("Проверка на статус на документ...");
        const auto Claims = GetNhifTable(BuildClaimsFilesListRequest(Notice("E_INV_NUMBER").AsString()));
        return Claims->IsEmpty() ? Code : "63_" + (*Claims)["FILE_STATUS_CODE"].AsString().trimmed();
    } catch (const EError& Failure) {
        ShowError(Failure.Message());
        return Code;
    }
}

void TNZOKReportDocumentsForm::acCheckEInvoiceExecute()
{
    const TFundResult Result = FetchResult(InvoiceUpload());
    const QString Code = RefineEInvoiceStatus(Result.Status.StatusCode.trimmed()).left(10);
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE NHIF_REPORT_MN_DATA
                   SET E_INV_PIS_RESULTS_FILE_STORE_ID = :LOG, E_INV_PIS_RESULTS_STATUS_CODE = :CODE
                   WHERE ID = :ID)",
                {{"LOG", StoreFundFile("EDOC_" + PeriodInFileNames() + "_PIS_RESPONSE.log", Result.Log)},
                 {"CODE", Code},
                 {"ID", Notice("ID").Value()}});
    });
    ShowFileStatus(Result.Status);
    ReloadPeriodData();
    GoToDue();
}

void TNZOKReportDocumentsForm::acSaveEDocumentFileExecute()
{
    SaveStoredFileAs(Notice("E_INV_FILE_STORE_ID").AsInteger(), MissingInvoice);
}

void TNZOKReportDocumentsForm::acSaveMNFileExecute()
{
    const QString Field = MNGrid->CurrentField();
    if (Field == "MN_FILE_EXISTS" && IsTrueOfNotice(Field))
        SaveStoredFileAs(Notice("MONTHNOTIF_FILE_STORE_ID").AsInteger(), MissingInvoice);
    else if (Field == "E_INV_FILE_EXISTS" && IsTrueOfNotice(Field))
        acSaveEDocumentFileExecute();
}

void TNZOKReportDocumentsForm::OpenRow()
{
    const QString Field = MNGrid->CurrentField();
    const QString Type = Notice("MN_FILE_TYPE_NAME").AsString();
    if (Field.startsWith("E_INV") && !IsTrueOfNotice("E_INV_FILE_EXISTS"))
        ShowCustomMessage(
            Format("Няма създаден електронен документ от тип \"%s\" към посоченото известие!", {Type}));
    else if (Field.startsWith("E_INV"))
        TWSOrderResponseForm::ShowResponse(
            EInvoiceToHTML(LoadStoredXMLDocument(Notice("E_INV_FILE_STORE_ID").AsInteger()), Type), Type);
    else if (IsTrueOfNotice("MN_FILE_EXISTS"))
        TWSOrderResponseForm::ShowResponse(
            MonthNotificationToHTML(LoadStoredXMLDocument(Notice("MONTHNOTIF_FILE_STORE_ID").AsInteger())),
            "Месечно известие");
}

void TNZOKReportDocumentsForm::acLoadMNFileExecute()
{
    const QString FileName =
        AskOpenFile("Изберете XML-файл от ПИС за мес.известие", {}, {"XML-файл - мес. известие (*.xml)"});
    if (FileName.isEmpty())
        return;
    try {
        SetPeriod(LoadNoticeFile(FileName));
        ShowCustomMessageOK("Данните са заредени успешно!");
    } catch (const ENoticeExists& Known) {
        SetPeriod(Known.From);
        ShowCustomMessage(Known.Message());
    }
}

void TNZOKReportDocumentsForm::acUpdateEInvoiceFileExecute()
{
    if (IsInvoiceSent() &&
        !Confirm("Е-документът вече е изпратен към НЗОК!\r\nЖелаете ли да промените копието му?", mtWarning))
        return;
    EditStoredXMLFile(Notice("E_INV_FILE_STORE_ID").AsInteger());
}

void TNZOKReportDocumentsForm::acEDocumentsSettingsExecute()
{
    ShowEDocumentSettingsWindow();
}
