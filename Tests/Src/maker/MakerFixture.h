#pragma once

#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/windows/MainWindow.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/Windows.h"

#include <map>

// A pharmacy whose maker's server is this computer.
class TMakerTest : public TOpenPharmacyTest, protected IMainWindow {
protected:
    TMakerTest()
    {
        MainWindow = this;
        QCoreApplication::setApplicationVersion("1.0.0");
        Options->SetBackupDir(Folder.Path("backup"));
        GetChainHttpFolderURL.Write(Server.Address());
        GetWhatsNewBaseURL.Write(Server.Address() + "/WNTvnTool");
    }
    ~TMakerTest() override { MainWindow = nullptr; }

    void ShowMDIChild(TForm* Form) override { Shown[Form->objectName()].reset(Form); }
    bool ShowMDIChildByName(const QString& Name) override { return Shown.contains(Name); }
    TForm* FindMDIChildByName(const QString&) const override { return nullptr; }
    void BeginProgress(const QString&) override {}
    void SetProgress(int) override {}
    void SetStatusText(const QString&) override {}
    void EndProgress() override {}

    const TSettingsFolder Folder;
    TUpdateServer Server;
    std::map<QString, std::unique_ptr<TForm>> Shown;
};
