#pragma once

#include "Src/WS/gateway/GatewayOptions.h"

#include <QElapsedTimer>

#include <memory>

class TDVExecWaitForm;

// The user didn't want to wait any longer. Whoever goes on to the next request after a failure stops here.
class EWaitEnded : public EError {
public:
    EWaitEnded() : EError("Изчакването на отговора е прекъснато.") {}
};

// Waiting for a service in front of a customer. An answer that comes at once shows nothing; a slow one brings
// a window in which the user may give up.
//
//     PostTVNConnectXML(TServiceWait("Връзка с НЗИС...").Gateway(), "/nhisServices", Request);
class TServiceWait {
public:
    explicit TServiceWait(const QString& Message);
    ~TServiceWait();

    TServiceClient Gateway(TGateway Which = TGateway::Shared); // waits so; must not outlive this
    void Accompany(TServiceClient& Client);                    // lets any other client wait so
    void Pulse(); // keeps the program alive in other waiting; raises when the user has given up

private:
    const QString FMessage;
    QElapsedTimer FWaited;
    std::unique_ptr<TDVExecWaitForm> FForm;
};
