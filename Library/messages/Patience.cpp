#include "Library/messages/Patience.h"

#include "Library/messages/WaitForm.h"

#include <QApplication>

TPatience::TPatience(const QString& Message) : FMessage(Message)
{
    FWaited.start();
}

TPatience::~TPatience()
{
    if (FFront)
        FFront->SetAllowCancel(false);
}

bool TPatience::Lasts(qint64 Done, qint64 Total)
{
    constexpr int UnnoticedWait = 500; // ms
    if (FWaited.elapsed() < UnnoticedWait) {
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        return true;
    }
    if (!FFront)
        Offer();
    if (Total > 0)
        FFront->SetProgress(Done, Total);
    QCoreApplication::processEvents();
    return !FFront->Cancelled();
}

void TPatience::Offer()
{
    FFront = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
    if (!FFront) {
        FOwn = std::make_unique<TDVExecWaitForm>(FMessage);
        FOwn->Show();
        FFront = FOwn.get();
    }
    FFront->acCancel->setText("&Прекъсни");
    FFront->SetAllowCancel(true);
}
