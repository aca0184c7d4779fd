#include "Src/WS/gateway/ServiceCheck.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/WS/gateway/GatewayCalls.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QEventLoop>
#include <QTimer>

namespace {

// Asks the workstation that runs the service to do something with it, and lets the user wait for that. False
// when he doesn't wait.
bool PostTVNConnectServiceEvent(const QString& Event, const QString& Text, int Seconds)
{
    PostDatabaseEvent(Event);
    QEventLoop Pause;
    TDVExecWaitForm Wait(Text);
    Wait.acCancel->setText("&Не чакай");
    Wait.OnCancel = [&] { Pause.quit(); };
    Wait.SetAllowCancel(true);
    Wait.Show();
    for (int Left = Seconds + 1; Left > 0 && !Wait.Cancelled(); --Left) {
        Wait.SetMessage(QString("%1\nОстават %2 сек.").arg(Text).arg(Left));
        QTimer::singleShot(GatewayTimes.Second, &Pause, &QEventLoop::quit);
        Pause.exec();
    }
    return !Wait.Cancelled();
}

} // namespace

QString TTVNConnectAvailableMethods::MethodVersion(const QString& Name) const
{
    for (const TTVNConnectServiceMethod& Method : Methods)
        if (Method.Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Method.Version;
    return {};
}

TTVNConnectAvailableMethods GetTVNConnectAvailableMethods(TServiceClient Gateway)
{
    Gateway.TotalTimeout = GatewayTimes.StateReply;
    TXMLDocument Reply;
    try {
        Reply = GetTVNConnectXML(Gateway, "wscmdlist");
    } catch (const EGateway& Error) {
        constexpr int NotFound = 404;
        if (Error.HTTPStatus != NotFound)
            throw;
    }
    TTVNConnectAvailableMethods Available{XMLGetChildText("tvnc_version", Reply.Root()), {}};
    if (const TXMLNode* List = XMLFindChildNode("tvnc_service_methods", Reply.Root()))
        for (const TXMLNode& Node : List->ChildNodes())
            if (Node.Name() == "tvnc_service_method")
                Available.Methods.append({XMLGetChildText("description", &Node),
                                          XMLGetChildText("signature", &Node), XMLGetChildText("name", &Node),
                                          XMLGetChildText("version", &Node)});
    return Available;
}

TGatewayCheck::EState TGatewayCheck::Ask(const QString& Progress, QString& Message)
{
    TServiceWait Wait(Progress);
    try {
        const bool IsRecent =
            !GetTVNConnectAvailableMethods(Wait.Gateway()).MethodVersion("WSMethodsCheck").isEmpty();
        Message = IsRecent ? "" : "Услугата TVNConnect трябва да бъде актуализирана!";
        return IsRecent ? EState::Ready : EState::TooOld;
    } catch (const EGateway& Error) {
        Message = Error.Message();
        return EState::Silent;
    }
}

bool TGatewayCheck::MayBeUsed(QString& Message)
{
    Message.clear();
    const bool IsStateDue = FStateKnown.hasExpired();
    if (FAnswered && !IsStateDue && !FVersionKnown.hasExpired())
        return true;

    const QString Progress = IsStateDue || !FAnswered ? "Проверка на състоянието на TVNConnect..."
                                                      : "Проверка на версията на TVNConnect...";
    EState State = Ask(Progress, Message);
    if (IsStateDue) {
        FStateKnown.setRemainingTime(GatewayTimes.BetweenChecks);
        if (State == EState::Silent &&
            PostTVNConnectServiceEvent("TVNC_START", "Стартиране на услуга TVNConnect...", 10))
            State = Ask(Progress, Message);
    }
    FAnswered = State != EState::Silent;
    if (FAnswered && FVersionKnown.hasExpired()) {
        FVersionKnown.setRemainingTime(GatewayTimes.BetweenChecks);
        if (State == EState::TooOld)
            PostTVNConnectServiceEvent("TNVC_UPDATE", "Актуализиране на услуга TVNConnect...", 30);
    }
    // Between two checks of its state an old gateway goes on serving.
    return State == EState::Ready || (State == EState::TooOld && !IsStateDue);
}

bool TGatewayCheck::IsThere(const TServiceClient& Gateway)
{
    if (FAnswered && !FStateKnown.hasExpired())
        return true;
    try {
        GetTVNConnectAvailableMethods(Gateway);
        FAnswered = true;
    } catch (const EGateway&) {
        FAnswered = false;
    }
    if (!FAnswered && FStateKnown.hasExpired())
        PostDatabaseEvent("TVNC_START");
    if (FStateKnown.hasExpired())
        FStateKnown.setRemainingTime(GatewayTimes.BetweenChecks);
    return FAnswered;
}

static TGatewayCheck& ProgramsCheck()
{
    static TGatewayCheck Check;
    return Check;
}

bool CheckTVNConnectService(QString& Message)
{
    return ProgramsCheck().MayBeUsed(Message);
}

bool IsTVNConnectServiceThere(const TServiceClient& Gateway)
{
    return ProgramsCheck().IsThere(Gateway);
}

bool EnsureTVNConnectService()
{
    QString Message;
    return CheckTVNConnectService(Message);
}

void RequestTVNConnectRestart()
{
    PostTVNConnectServiceEvent("TVNC_RESTART", "Рестартиране на услуга TVNConnect...", 15);
}
