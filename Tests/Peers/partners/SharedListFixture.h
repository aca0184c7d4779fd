#pragma once

#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/partners/SharedListServer.h"

// Makes the open pharmacy ask this server for the shared product list.
struct TTestSharedList : TSharedListServer {
    TTestSharedList()
    {
        GeneralOptions->SetUPLServerURLPrefix(Address());
        GeneralOptions->SetUPLUserName("apteka");
        GeneralOptions->SetUPLPassword(TSecret("parola"));
        GeneralOptions->SetUPLApiCode(TSecret("17"));
    }
};
