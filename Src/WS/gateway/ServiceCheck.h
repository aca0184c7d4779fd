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

// A gateway that is too old to tell its methods has none. Raises EGateway when the gateway doesn't answer.
TTVNConnectAvailableMethods
GetTVNConnectAvailableMethods(TServiceClient Gateway = CreateTVNConnectCommunicator());

// Sees to it that the gateway runs and is recent enough. After an answer it isn't asked again for a quarter
// of an hour. When it doesn't answer or is too old, all workstations are asked to start or update theirs,
// also once in a quarter of an hour.
class TGatewayCheck {
public:
    bool MayBeUsed(QString& Message);

    // The counter asks this way: a silent gateway is asked to start, too, but not waited for. While it is
    // asked, the program waits as the client says.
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
