#pragma once

#include "Library/messages/WaitForm.h"
#include "Src/orders/distributor/DistributorServer.h"

// An exchange of the user with the distributor's server. He sees how far it is, and may give it up unless an
// order is on its way. Questions that are asked in the background give way to it.
//
//     const auto Rebate = TDistributorTalk("Проверка на рабат...").Server.Rebate(From, To);
class TDistributorTalk {
public:
    explicit TDistributorTalk(const QString& Message); // raises while another exchange goes on
    ~TDistributorTalk();
    Q_DISABLE_COPY(TDistributorTalk)

    bool Ask(const QString& Question); // hides the wait window meanwhile

    TDistributorServer Server;

private:
    TDVExecWaitForm FWait;
};

// A server for questions in the background, which end with EAbort when the user's own exchange begins.
TDistributorServer BackgroundServer();
