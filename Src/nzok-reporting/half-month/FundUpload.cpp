#include "Src/nzok-reporting/half-month/FundUpload.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Src/core/AskOnce.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/FileStore.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/e-prescriptions/fund/NHIFServicesParams.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QFileInfo>
#include <QTemporaryDir>

namespace {

struct TSendingState {
    QVariant Since;
    QString FundNo;
};

TSendingState StateOf(const TFundUpload& Upload)
{
    const QVariantList Row =
        GetQueryValue(
            QString("SELECT SENDING_SINCE, %1 FROM %2 WHERE ID = :ID").arg(Upload.NumberColumn, Upload.Table),
            {{"ID", Upload.ID}})
            .toList();
    return {Row.value(0), Row.value(1).toString()};
}

// Stores how far the document came. Raises when another workstation is sending it at the same time, and has
// changed the row.
void StoreState(const TFundUpload& Upload, const TSendingState& From, const TSendingState& To)
{
    ChangeDatabase({}, [&] {
        const qint64 Changed = ExecSQL(QString(R"(UPDATE %1
                                                  SET SENDING_SINCE = :SINCE, %2 = :NO
                                                  WHERE ID = :ID AND %2 IS NULL AND SENDING_SINCE IS NOT DISTINCT FROM :BEFORE)")
                                           .arg(Upload.Table, Upload.NumberColumn),
                                       {{"SINCE", To.Since},
                                        {"NO", To.FundNo.isEmpty() ? QVariant() : To.FundNo},
                                        {"ID", Upload.ID},
                                        {"BEFORE", From.Since}});
        if (Changed == 0)
            throw EError("Документът се изпраща от друго работно място. Отворете периода отново.");
        if (To.FundNo.isEmpty())
            Upload.OnSending(!To.Since.isNull());
        else
            Upload.OnArrived();
    });
}

// Asks the user about a document whose answer was lost. True when it must be sent again; otherwise he has
// given up or entered its number.
bool SettleLostAnswer(const TFundUpload& Upload, const TSendingState& State)
{
    const QString Begun = FormatDateTime("dd.mm.yyyy hh:nn", State.Since.toDateTime());
    // A list without the document proves nothing: the fund may still be at work on it.
    const QString Listed = Upload.FundLacksIt() ? "В списъка на НЗОК още няма такъв документ.\r\n" : "";
    const int Answer = ConfirmYesNoCancel(
        Format("Изпращането на документа е започнало на %s, но отговорът на НЗОК не е получен.\r\n%s"
               "Проверете в портала на НЗОК дали документът е приет.\r\n\r\nПриет ли е документът?",
               {Begun, Listed}));
    if (Answer != mrYes)
        return Answer == mrNo;
    QString FundNo;
    if (InputQueryDlg("Номер на файла", "Въведете номера, под който НЗОК е записала файла:", FundNo) &&
        !FundNo.trimmed().isEmpty())
        StoreState(Upload, State, {{}, FundNo.trimmed()});
    return false;
}

TUploadedFile CopyToGateway(const TFundUpload& Upload)
{
    const QTemporaryDir Folder;
    const QString Path = Folder.filePath(QFileInfo(GetStoredFileName(Upload.FileStoreID)).fileName());
    SaveStoredFileToDisk(Upload.FileStoreID, Path);
    const TUploadedFile Copied = UploadFileToTVNConnect(Path);
    const qint64 Extra = Copied.Length - QFileInfo(Path).size();
    if (Extra != 0 && Extra != 2) // some gateways count a line break, too
        throw EError(
            "Грешка при трансферирането на файла към TVNConnect хост!\r\nРазмерите не съответстват!");
    return Copied;
}

} // namespace

bool SendToFund(const TFundUpload& Upload)
{
    if (!FileStoreRecordExists(Upload.FileStoreID))
        throw EError(Upload.Missing);
    const TSendingState Before = StateOf(Upload);
    if (!Before.FundNo.isEmpty())
        throw EError("Документът вече е изпратен. Отворете периода отново.");
    if (!Before.Since.isNull() && !SettleLostAnswer(Upload, Before))
        return !StateOf(Upload).FundNo.isEmpty();

    const TUploadedFile Copied = CopyToGateway(Upload);
    // In whole seconds, since the stored time must equal this one later.
    const TSendingState Sending{QDateTime(N18Date(), QTime(N18Now().time().hour(), N18Now().time().minute(),
                                                           N18Now().time().second())),
                                {}};
    const QString FundNo =
        AskOnce([&] { StoreState(Upload, Before, Sending); },
                [&] {
                    const TProgressMessage Progress("Подписване и изпращане (PIS)...");
                    return RegisterNhifUploadedFile(BuildUploadFileRequest(Copied.Path, Upload.Purpose));
                },
                [&] { StoreState(Upload, Sending, Before); });
    if (FundNo.trimmed().isEmpty())
        throw EError("НЗОК не е върнала номер на изпратения файл.");
    try {
        StoreState(Upload, Sending, {{}, FundNo.trimmed()});
    } catch (const EError& Error) {
        if (IsLostConnection(Error))
            throw;
        throw EError(Format("НЗОК прие документа под номер %s, но номерът не е записан:\r\n%s\r\n\r\n"
                            "Изпратете го отново. Програмата ще попита дали е приет и ще поиска този номер.",
                            {FundNo.trimmed(), Error.Message()}));
    }
    return true;
}

TFundResult FetchResult(const TFundUpload& Upload)
{
    const TProgressMessage Progress("Проверка на резултати (PIS)...");
    const TNhifFileStatus Status = GetNhifFileStatus(BuildViewFileFullStatusRequest(StateOf(Upload).FundNo));
    const QStringList Lines{Status.StatusText, "$TVN=============================TVN", Status.Report, ""};
    return {Status, ToWin1251(Lines.join("\r\n"))};
}

void ShowFileStatus(const TNhifFileStatus& Status)
{
    TNhifServicesFileStatusDialogForm Form(Status.Report.isEmpty() ? Status.StatusText : Status.Report);
    Form.setWindowTitle("Статус: " + Status.StatusText);
    Form.ShowModal();
}
