#pragma once

#include "Src/WS/gateway/GatewayOptions.h"

#include <QDeadlineTimer>
#include <QList>
#include <QString>

struct TTVNConnectServiceMethod {
    QString Description;
    QString Signature;
    QString Name;
    QString Version;
};

// What the gateway says that it can do.
struct TTVNConnectAvailableMethods {
    QString Version;
    QList<TTVNConnectServiceMethod> Methods;

    QString MethodVersion(const QString& Name) const; // empty when it lacks the method
};

// A gateway that is too old to tell has none. Raises EGateway when it doesn't answer.
TTVNConnectAvailableMethods
GetTVNConnectAvailableMethods(TServiceClient Gateway = CreateTVNConnectCommunicator());

// Sees to it that the gateway runs and is recent enough. One that answered is believed for a quarter of an
// hour. Where it doesn't answer or is too old, all workstations are asked, as seldom, to start or update
// theirs.
class TGatewayCheck {
public:
    bool MayBeUsed(QString& Message);

    // For the counter: a silent one is asked to start, too, but not waited for. The gateway's answer is
    // waited for as the caller has it.
    bool IsThere(const TServiceClient& Gateway);

private:
    enum class EState { Silent, TooOld, Ready };
    static EState Ask(const QString& Progress, QString& Message);

    QDeadlineTimer FStateKnown{0};
    QDeadlineTimer FVersionKnown{0};
    bool FAnswered = false;
};

// The program's own check, before work with the gateway.
bool CheckTVNConnectService(QString& Message);
bool EnsureTVNConnectService();
bool IsTVNConnectServiceThere(const TServiceClient& Gateway); // in front of a customer

void RequestTVNConnectRestart();
