#include "Src/orders/distributor/DistributorTalk.h"

#include "Src/core/Messages.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"

#include <QCoreApplication>

TDistributorTalk::TDistributorTalk(const QString& Message) : Server(ReadDistributorAccess()), FWait(Message)
{
    if (DistributorChannelBusy)
        throw EError("В момента каналът за връзка се използва!\r\nМоля, опитайте след малко.");
    if (Server.Access().Hosts.first().isEmpty())
        throw EError("Липсва адресът на сървъра за заявки. Въведете го в общите настройки.");
    DistributorChannelBusy = true;
    FWait.acCancel->setText("&Прекъсни");
    FWait.SetAllowCancel(true);
    FWait.Show();
    Server.OnStep = [this](const QString& Text) { FWait.SetMessage(Text); };
    Server.OnWaiting = [this](bool MayGiveUp) {
        if (FWait.acCancel->isVisible() != MayGiveUp)
            FWait.SetAllowCancel(MayGiveUp);
        QCoreApplication::processEvents();
        if (MayGiveUp && FWait.Cancelled())
            throw EAbort();
    };
    Server.OnStatusUnknown = [this] {
        return Ask(
            "Не може да бъде осъществена проверка на статуса! Желаете ли да бъде направен още един опит?");
    };
}

TDistributorTalk::~TDistributorTalk()
{
    DistributorChannelBusy = false;
}

bool TDistributorTalk::Ask(const QString& Question)
{
    FWait.Hide();
    const bool Answer = Confirm(Question);
    FWait.Show();
    return Answer;
}

TDistributorServer BackgroundServer()
{
    TDistributorServer Server(ReadDistributorAccess());
    Server.OnWaiting = [](bool) {
        if (DistributorChannelBusy)
            throw EAbort();
    };
    return Server;
}
