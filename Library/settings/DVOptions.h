#pragma once

#include "Library/settings/DVIniFile.h"
#include "Library/settings/DVRegIniFile.h"
#include "Platform/values/Published.h"

#include <memory>

class TDVOptionsDialog;

// The settings of a workstation: the published properties of a descendant, and what
// its two hooks read and write. They live in a registry key, or in an INI file when
// the program was given one. Such a file holds the settings of everybody at the
// computer; when it says SameSettingsForAllUsers=0, each user has a copy of his own.
//
//     class TAppOptions : public TDVOptions {
//         Q_OBJECT
//         PUBLISHED(QString, DatabaseFolder)
//         PUBLISHED(int, N18FDComPort, 1)
//         PUBLISHED_OBJECT(TAppAdvancedOptions, AdvancedOptions)
//
//     public:
//         using TDVOptions::TDVOptions;
//     };
//
//     const auto Options = OpenOptions<TAppOptions>(TRegistryRoot::Machine, "Software\\Dravik\\Tavorin",
//     IniFile);
//
// The program has one settings object. It is loaded when it opens and saved when its owner goes.
class TDVOptions : public TPublishedObject {
    Q_OBJECT

public:
    TDVOptions(TRegistryRoot RootKey, const QString& RegistryPath, const QString& IniFileName);
    ~TDVOptions() override;

    bool SameSettingsForAllUsers = true;
    bool UseIniFile() const { return FShared != nullptr; }

    void Load();
    void Save();

    // Shows the settings; true when the user confirmed them.
    bool Execute();
    std::function<std::unique_ptr<TDVOptionsDialog>()> DialogClass;

protected:
    // Override these for settings that are no properties. The store is a TDVRegIniFile or a TDVIniFile.
    virtual void ReadCustomSettings(const TSettings& Store) {}
    virtual void WriteCustomSettings(TSettings& Store) {}

private:
    void LoadFromRegistry();
    void LoadFromIni(const TDVIniFile& Ini);
    void MoveTo(const TDVIniFile& Ini);
    void SaveToIni(TDVIniFile& Ini);

    std::unique_ptr<TDVRegIniFile> FRegistry; // none without the right to read it
    bool FMayWrite = false;
    std::unique_ptr<TDVIniFile> FShared;
    std::unique_ptr<TDVIniFile> FOwn;
    QVariantMap FDefaults;
    QVariantMap FLoaded;
};

struct TOptionsSaver {
    void operator()(TDVOptions* Options) const;
};

template <typename T>
std::unique_ptr<T, TOptionsSaver> OpenOptions(TRegistryRoot RootKey, const QString& RegistryPath,
                                              const QString& IniFileName = {})
{
    auto Options = std::make_unique<T>(RootKey, RegistryPath, IniFileName);
    Options->Load();
    return std::unique_ptr<T, TOptionsSaver>(Options.release());
}
