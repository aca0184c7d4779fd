#pragma once

#include "Src/core/named-settings/NamedSettings.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/ShownForms.h"
#include "Tests/Support/Windows.h"

// A pharmacy whose maker's server is this computer.
class TMakerTest : public TOpenPharmacyTest {
protected:
    TMakerTest()
    {
        Options->SetBackupDir(Folder.Path("backup"));
        GetChainHttpFolderURL.Write(Server.Address());
        GetWhatsNewBaseURL.Write(Server.Address() + "/WNTvnTool");
    }

    const TSettingsFolder Folder;
    TUpdateServer Server;
    TShownForms Shown;
};
