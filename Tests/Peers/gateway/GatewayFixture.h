#pragma once

#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/GatewayOptions.h"
#include "Tests/Peers/gateway/SimulatedGateway.h"

#include <QScopedValueRollback>

// A member of a TOpenPharmacyTest. It becomes the pharmacy's gateway, and makes all waiting short.
struct TTestGateway : TSimulatedGateway {
    TTestGateway() { GeneralOptions->SetTVNConnectServicePort(Port()); }

    const QScopedValueRollback<TGatewayTimes> Hurried{GatewayTimes, {.Second = 1, .BulkPoll = 5, .Rest = 0}};
};

// The product code of the sample pharmacy's verified article,
// and the code of one of its packs as an edit shows it.
inline const QString SampleProductCode = "03809991000016";
inline QString SamplePackCode(const QString& Serial, const QString& ProductCode = SampleProductCode)
{
    return "01" + ProductCode + "1729123110L7a-1·21" + Serial;
}
