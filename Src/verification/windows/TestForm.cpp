#include "Src/verification/windows/TestForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Platform/files/Files.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/verification/windows/BulkInfoForm.h"

#include <QDir>
#include <QGuiApplication>
#include <QUuid>

namespace {

const QString PackRecord = "PACK_OPERATION_ID", BulkRecord = "BULK_OPERATION_ID";

QString GetEMVSEnvironmentName()
{
    static const QHash<QString, QString> ByLoginAddress{
        {"https://auth-postman.bgmvo.example", "Postman Tests"},
        {"https://auth-ite.bgmvo.example", "ITE"},
        {"https://auth-iqe.bgmvo.example", "IQE"},
        {"https://auth.bgmvo.example", "PROD"}};
    return ByLoginAddress.value(GeneralOptions->EMVSAuthServerURL().toLower());
}

QString TestsFolder()
{
    return TAppOptions::ProgramFolder() + "/EMVSTests";
}

int WholeNumber(const QLineEdit& Edit, const QString& Refusal)
{
    bool IsNumber = false;
    const int Number = Edit.text().toInt(&IsNumber);
    if (!IsNumber)
        throw EError(Refusal);
    return Number;
}

bool ShowFullScreenText(const QString& Caption, QString& Text, bool ReadOnly)
{
    TDVMemoDialog Memo{Caption, Text, ReadOnly};
    Memo.FillScreen();
    const bool IsConfirmed = Memo.Execute();
    Text = Memo.Text;
    return IsConfirmed;
}

} // namespace

TBgMVOTestForm::TBgMVOTestForm() : TPacksInHandForm("ВЕРИФИКАЦИЯ")
{
    if (const QString Environment = GetEMVSEnvironmentName(); !Environment.isEmpty())
        setWindowTitle(windowTitle() + " (" + Environment + ")");
    for (QComboBox* States : {cbxDecommissionType, cbxBulkDecommissionType}) {
        States->addItem("Активен", psActive);
        // The test cases call some states by their English names.
        for (const TDecommissionType& Type : DecommissionTypes())
            States->addItem(QList{psLocked, psCheckedOut, psRecalled, psWithdrawn}.contains(Type.State)
                                ? ProductStateName(Type.State)
                                : Type.Name,
                            Type.State);
        States->setCurrentIndex(1);
    }
    cbxBulkType->addItems({"Проверка", "Отпускане", "Извеждане от продажба", "Връщане в продажба"});
    acPreviewResult->setToolTip("Преглед на резултатите");
    acPreviewXML->setToolTip("Преглед на XML-отговора");

    QWidget* TestCase =
        Panel({{"Test Case ID :", edTestCaseID, "Test Step :", edTestStep, acPreviewResult, acPreviewXML}});
    Lay({{Group("Единична операция", {{acVerify, acSupply, acReactivate, acSample, acDestroy},
                                      {"Тип:", cbxDecommissionType, acDecommission}})},
         {Group("Пакетна операция",
                {{"Тип:", cbxBulkType, cbxBulkDecommissionType}, {lstCodes}, {acAdd, acDelete, acSend}})},
         {cbTestMode},
         {TestCase},
         {acRequestLog, acFetchLog, acClose}});
    TestCase->hide();
    cbxBulkDecommissionType->hide();
    connect(cbTestMode, &QCheckBox::toggled, TestCase, &QWidget::setVisible);
    connect(cbxBulkType, &QComboBox::currentIndexChanged, this,
            [this] { cbxBulkDecommissionType->setVisible(BulkType() == Decommission); });
}

TProductState TBgMVOTestForm::AskDecommissionState()
{
    if (cbxDecommissionType->currentIndex() < 0)
        throw EError("Изберете тип!");
    return TProductState(cbxDecommissionType->currentData().toInt());
}

TProductState TBgMVOTestForm::BulkDecommissionState() const
{
    return TProductState(cbxBulkDecommissionType->currentData().toInt());
}

QString TBgMVOTestForm::ResultFile() const
{
    const int TestCase = WholeNumber(*edTestCaseID, "Не е въведен Test Case ID!");
    const int Step = WholeNumber(*edTestStep, "Не е въведен номер на стъпка за теста!");
    return TestsFolder() + QString("/TEST_CASE_ID_%1_STEP_%2.txt").arg(TestCase).arg(Step);
}

bool TBgMVOTestForm::MayBegin()
{
    if (!cbTestMode->isChecked())
        return true;
    if (!QDir().mkpath(TestsFolder()))
        throw EError("Грешка при създаването на директорията за съхранение на тестовите резултати!");
    return !QFile::exists(ResultFile()) ||
           Confirm("Вече съществуват запазени резултати за този номер на тест и стъпка!\r\n"
                   "Желаете ли предишните данни да бъдат презаписани?");
}

void TBgMVOTestForm::Stored(bool IsBulk, int OperationID)
{
    if (!cbTestMode->isChecked())
        return;
    const QString Record = QString("%1\r\n%2:%3\r\n")
                               .arg(QDateTime::currentDateTime().toString("yyyyMMddHHmmss"),
                                    IsBulk ? BulkRecord : PackRecord, QString::number(OperationID));
    WriteFile(ResultFile(), [&](QIODevice& File) { WriteAll(File, Record.toLatin1()); });
    ShowInfo("Резултатите са записани!");
}

TStoredReply TBgMVOTestForm::RecordedReply() const
{
    if (!QFile::exists(ResultFile()))
        throw EError("Не са намерени данни за резултати от тест с този номер / стъпка!");
    const QString Record = QString::fromLatin1(ReadFile(ResultFile())).section('\n', 1, 1).trimmed();
    const QString Name = Record.section(':', 0, 0);
    bool IsNumber = false;
    const int ID = Record.section(':', 1).toInt(&IsNumber);
    if (!IsNumber || ID < 0 || (Name != PackRecord && Name != BulkRecord))
        throw EError("Невалиден формат на файла с резултати от тест!");
    return Name == BulkRecord ? LoadBulkOperationResponse(ID) : LoadPackOperationResponse(ID);
}

void TBgMVOTestForm::acPreviewResultExecute()
{
    TBgMVOBulkInfoForm::ShowStored(RecordedReply());
}

void TBgMVOTestForm::acPreviewXMLExecute()
{
    const TBgMVOServerResponseInfo Reply = RecordedReply().Reply;
    TXMLDocument Document = BgMVOServerResponseToXML(Reply);
    Document.Indented = true;
    QString Text =
        QGuiApplication::keyboardModifiers() & Qt::ControlModifier ? Reply.ResponseText : Document.ToText();
    ShowFullScreenText("XML-данни", Text, true);
}

// Where the client's name is no identifier of its location, the tester writes that into the request.
void TBgMVOTestForm::acRequestLogExecute()
{
    QString Request = QString(R"({
  "report Type Id": "TransactionLogClientReport",
  "name": "98459 - Transaction Log Client Report",
  "requested By": "Tavorin",
  "parameters": {
    "clientLocationId": "%1",
    "startDateTime": "%2T00:00:00Z",
    "endDateTime": "%2T23:59:59Z"
  }
})")
                          .arg(QUuid(AppOptions->EMVSClientID()).toString(QUuid::WithoutBraces),
                               QDate::currentDate().toString(Qt::ISODate));
    if (ShowFullScreenText("Заявка за CSV transaction log", Request, false))
        ShowLog(ctHttpPost, GeneralOptions->EMVSBaseURL() + "/report/report-request", Request,
                "application/json");
}

void TBgMVOTestForm::acFetchLogExecute()
{
    if (QString Address; InputQueryDlg("Въведете URL на резултати", "URL: ", Address))
        ShowLog(ctHttpGet, Address, {}, "text/csv");
}

void TBgMVOTestForm::ShowLog(TCommandType Command, const QString& Address, const QString& Request,
                             const QString& AcceptType)
{
    QString Text;
    QByteArray Log;
    try {
        const TProgressMessage Progress("Изпращане на данни...");
        const auto Reply =
            TBgMVOClient().HttpCall(Command, Address, Request.toUtf8(), AcceptType, "application/json");
        Log = QByteArray::fromBase64(Reply.ResponseText.toLatin1());
        Text =
            Reply == TBgMVOServerResponseInfo() ? "Невалиден формат на отговора от услугата!" : QString(Log);
    } catch (const EGateway& Error) {
        Text = Error.Message();
    }
    ShowFullScreenText("Резултати от заявка", Text, true);
    const QString Folder = AppOptions->BackupFolder() + "/emvs_logs";
    if (!Log.isEmpty() && QDir().mkpath(Folder))
        WriteFile(Folder + QDateTime::currentDateTime().toString("'/emvs_response_'ddMMyyyyHHmmsszzz'.txt'"),
                  [&](QIODevice& File) { WriteAll(File, Log); });
}
