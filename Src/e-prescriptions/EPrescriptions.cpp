#include "Src/e-prescriptions/EPrescriptions.h"

#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/fund/NHIFServicesParams.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/WS/gateway/HealthSystemCalls.h"

TEPrescriptionEditors EPrescriptionEditors;

void ConnectEPrescriptions()
{
    BuildNhisSignableCallRequest = BuildNhisCallRequest;
    LogNHISRequest = LogNHISGatewayRequest;
    SettingsWindows.TestPrescriberCheck = TestPrescriberCheck;
}
