#include "Src/WS/gateway/GatewayOptions.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/UserSettings.h"

QString ServiceAddress(const QString& Host, int Port)
{
    const QString Name = Host.trimmed().isEmpty() ? "127.0.0.1" : Host.trimmed();
    return (Name.startsWith("https://") ? "" : "http://") + Name +
           (Port > 0 ? ":" + QString::number(Port) : "");
}

QString GatewayAddress()
{
    // The database's host may be followed by its own port: "server1/3050".
    return ServiceAddress(GeneralOptions->TVNConnectUseRemoteServer()
                              ? GeneralOptions->TVNConnectServer()
                              : AppOptions->DatabaseHostName().section('/', 0, 0),
                          GeneralOptions->TVNConnectServicePort());
}

TServiceClient CreateTVNConnectCommunicator(TGateway Which)
{
    TServiceClient Gateway;
    Gateway.Server = GatewayAddress();
    Gateway.Token = {GeneralOptions->TVNConnectUserName(), GeneralOptions->TVNConnectPassword().Reveal(),
                     "1"};
    Gateway.ReadTimeout = GatewayTimes.Reply;
    Gateway.TotalTimeout = 2 * GatewayTimes.Reply;
    Gateway.WhileWaiting = TWhileWaiting::Repaint;
    if (Which == TGateway::Personal)
        if (const auto Own = LoadTvncAppUserSettings(); Own->UsePersonalESignature())
            Gateway.Server = ServiceAddress(Own->TvncIPAddress(), Own->TvncPort());
    return Gateway;
}
