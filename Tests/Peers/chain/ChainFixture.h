#pragma once

#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/chain/ChainServer.h"

// A member of a TOpenPharmacyTest. It makes the pharmacy belong to the chain of this server.
struct TTestChain : TSimulatedChain {
    TTestChain()
    {
        GeneralOptions->SetQuantityCheckServicePort(QString::number(Port()));
        GeneralOptions->SetLoyaltyProgramUserName("loyalty");
        GeneralOptions->SetLoyaltyProgramPassword(TSecret("l0yal"));
        GeneralOptions->SetPHARMACY_NO("2201/5");
        GeneralOptions->WorkingMode.SetUseVirelan(true);
        GeneralOptions->WorkingMode.SetWSServerAddress("127.0.0.1");
        GeneralOptions->WorkingMode.SetWSUserName("store");
        GeneralOptions->WorkingMode.SetWSPassword(TSecret("st0re"));
    }
};
