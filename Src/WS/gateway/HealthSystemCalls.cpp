#include "Src/WS/gateway/HealthSystemCalls.h"

#include "Library/dialogs/MemoDialog.h"
#include "Src/core/DailyLog.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/WS/gateway/ServiceWait.h"

std::function<TXMLDocument(const QString& Action, const QString& Data)> BuildNhisSignableCallRequest;
std::function<void(const QString& Request, const QString& Action)> LogNHISRequest;

namespace {

TXMLDocument SignableCall(const QString& Action, const QString& Data)
{
    if (!BuildNhisSignableCallRequest)
        throw EGateway("Връзката с НЗИС не е налична в тази версия на програмата.");
    return BuildNhisSignableCallRequest(Action, Data);
}

} // namespace

TXMLDocument CallTVNConnectNhisServices(const QString& Action, const QString& Data)
{
    const TXMLDocument Request = SignableCall(Action, Data);
    const TXMLDocument Reply = PostTVNConnectXML(TServiceWait("Връзка с НЗИС...").Gateway(TGateway::Personal),
                                                 "nhisServices", Request);
    try {
        if (LogNHISRequest && Action != "preview")
            LogNHISRequest(Request.ToText(), Action);
    } catch (const EError& Error) { // the message has gone out; its answer must not be lost over the log
        WriteDailyLog("NHIS log: " + Error.Message());
    }
    return GetTVNConnectXMLData(Reply);
}

void GetTVNConnectNhisCLData(const QString& Action, const QString& Data, const QString& FileName)
{
    const TXMLDocument Request = SignableCall(Action, Data);
    TServiceWait Wait("Изтегляне на номенклатура от НЗИС...");
    AskGateway([&] {
        Wait.Gateway(TGateway::Personal).PostToFile({"nhisCLData"}, Request.ToBytes(), FileName);
        return QByteArray();
    });
}

TXMLDocument CheckTVNConnectJreVersion()
{
    const TProgressMessage Progress("Подготовка на Java-модулите за връзка с НЗИС...");
    return GetTVNConnectXML(CreateTVNConnectCommunicator(TGateway::Personal), "jreVersionCheck");
}

void ShowNHISTestDialog()
{
    TDVMemoDialog Memo;
    Memo.Caption = "НЗИС тест";
    Memo.FillScreen();
    if (!Memo.Execute())
        return;
    const TXMLDocument Answer = CallTVNConnectNhisServices(
        Memo.Text.isEmpty() ? "test" : Memo.Text.section('\n', 0, 0).trimmed(), Memo.Text.section('\n', 1));
    ShowInfo(Answer.Root() ? Answer.ToText() : "Услугата не е върнала данни.");
}
