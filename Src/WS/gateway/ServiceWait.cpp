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
    Gateway.WhileWaiting = TWhileWaiting::Block; // keys that it held back would never reach the window
    Gateway.OnWaiting = [this] { Pulse(); };
    return Gateway;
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
        throw EError("Изчакването на отговора е прекъснато.");
}
