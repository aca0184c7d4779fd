#include "Src/WS/gateway/GatewayOptions.h"

#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptions.h"
#include "Src/WS/gateway/UserSettings.h"

namespace {

QString AddressOf(QString Host, int Port)
{
    Host = Host.trimmed().isEmpty() ? "127.0.0.1" : Host.trimmed();
    return (Host.startsWith("https://") ? "" : "http://") + Host +
           (Port > 0 ? ":" + QString::number(Port) : "");
}

} // namespace

QString GatewayAddress()
{
    // The database's host may be followed by its own port: "server1/3050".
    return AddressOf(GeneralOptions->TVNConnectUseRemoteServer()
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
            Gateway.Server = AddressOf(Own->TvncIPAddress(), Own->TvncPort());
    return Gateway;
}
