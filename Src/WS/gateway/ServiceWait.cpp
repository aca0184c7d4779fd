#include "Src/WS/gateway/ServiceWait.h"

#include "Library/messages/WaitForm.h"

#include <QCoreApplication>

namespace {

constexpr int UnnoticedWait = 500; // ms

} // namespace

TServiceWait::TServiceWait(const QString& Message) : FMessage(Message)
{
    FWaited.start();
}

TServiceWait::~TServiceWait() = default;

TServiceClient TServiceWait::Gateway(TGateway Which)
{
    TServiceClient Gateway = CreateTVNConnectCommunicator(Which);
    Accompany(Gateway);
    return Gateway;
}

void TServiceWait::Accompany(TServiceClient& Client)
{
    Client.WhileWaiting = TWhileWaiting::Block; // keys that it held back would never reach the window
    Client.OnWaiting = [this] { Pulse(); };
}

void TServiceWait::Pulse()
{
    if (FWaited.elapsed() < UnnoticedWait)
        return QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    if (!FForm) {
        FForm = std::make_unique<TDVExecWaitForm>(FMessage);
        FForm->acCancel->setText("&Прекъсни");
        FForm->SetAllowCancel(true);
        FForm->Show();
    }
    QCoreApplication::processEvents();
    if (FForm->Cancelled())
        throw EWaitEnded();
}
