#include "Library/settings/DVOptions.h"

#include "Library/files/Folders.h"
#include "Library/settings/DVOptionsDialog.h"
#include "Platform/forms/Guard.h"

#include <QFileInfo>

namespace {

const QString MainSection = "MainSection", SameForAll = "SameSettingsForAllUsers",
              LocalSettings = "LocalSettings";

TDVOptions* TheOptions = nullptr;

} // namespace

TDVOptions::TDVOptions(TRegistryRoot RootKey, const QString& RegistryPath, const QString& IniFileName)
    : DialogClass([] { return std::make_unique<TDVOptionsDialog>(); })
{
    Check(!TheOptions, "Options class already instantiated!");
    auto Registry = std::make_unique<TDVRegIniFile>(QString(), RootKey);
    FMayWrite = Registry->OpenKey(RegistryPath + "\\Options", true);
    if (FMayWrite || Registry->OpenKeyReadOnly(RegistryPath + "\\Options"))
        FRegistry = std::move(Registry);
    if (!IniFileName.isEmpty()) {
        const QString Name = QFileInfo(IniFileName).fileName();
        FShared = std::make_unique<TDVIniFile>(IniFileName);
        FOwn = std::make_unique<TDVIniFile>(GetShellFolderPath("AppData") + "Tavorin/" + Name);
    }
    // Two programs that save the same settings leave each other's changes.
    for (TSettings* Store : std::initializer_list<TSettings*>{FRegistry.get(), FShared.get(), FOwn.get()})
        if (Store)
            Store->WriteOnlyChanges();
    TheOptions = this;
}

TDVOptions::~TDVOptions()
{
    TheOptions = nullptr;
}

void TOptionsSaver::operator()(TDVOptions* Options) const
{
    Guarded([&] { Options->Save(); });
    delete Options;
}

void TDVOptions::Load()
{
    if (FDefaults.isEmpty())
        FDefaults = PropertyValues(*this);
    SetPropertyValues(*this, FDefaults);
    const auto Remember = qScopeGuard([this] { FLoaded = PropertyValues(*this); });
    if (!UseIniFile())
        return LoadFromRegistry();

    SameSettingsForAllUsers = StoredInteger(FShared->Value(MainSection, SameForAll)).value_or(true);
    const TDVIniFile& InForce = SameSettingsForAllUsers ? *FShared : *FOwn;
    if (FShared->Sections().size() <= 1) {
        LoadFromRegistry();
        MoveTo(*FShared);
        if (!SameSettingsForAllUsers)
            MoveTo(*FOwn);
    } else if (InForce.Sections().isEmpty()) {
        LoadFromIni(*FShared);
        ReadCustomSettings(*FShared);
        MoveTo(*FOwn);
    }
    if (InForce.Sections().isEmpty())
        return; // the file could not be written
    LoadFromIni(InForce);
    ReadCustomSettings(InForce);
}

void TDVOptions::LoadFromRegistry()
{
    if (!FRegistry)
        return;
    FRegistry->ReadObject({}, *this);
    ReadCustomSettings(*FRegistry);
}

void TDVOptions::LoadFromIni(const TDVIniFile& Ini)
{
    for (const QString& Section : Ini.Sections())
        if (Section == LocalSettings)
            Ini.ReadObject(Section, *this);
        else if (QObject* Inner = Section == MainSection ? nullptr : FindNested(*this, Section))
            Ini.ReadObject(Section, *Inner);
}

// All of the settings, whatever a file held before. A place
// without the right to write keeps nobody from working.
void TDVOptions::MoveTo(const TDVIniFile& Ini)
{
    TDVIniFile New(Ini.FileName());
    Guarded([&] { SaveToIni(New); });
}

void TDVOptions::Save()
{
    if (UseIniFile())
        return SaveToIni(SameSettingsForAllUsers ? *FShared : *FOwn);
    // An ordinary user may have no right to the machine's settings; he hears of it when he changes them.
    if (!FRegistry || (!FMayWrite && PropertyValues(*this) == FLoaded))
        return;
    FRegistry->Together([&] {
        FRegistry->WriteObject({}, *this, FDefaults);
        WriteCustomSettings(*FRegistry);
    });
}

void TDVOptions::SaveToIni(TDVIniFile& Ini)
{
    Ini.Together([&] {
        if (SameSettingsForAllUsers)
            Ini.WriteBool(MainSection, SameForAll, true);
        Ini.WriteObject(LocalSettings, *this, FDefaults);
        WriteCustomSettings(Ini);
    });
}

bool TDVOptions::Execute()
{
    const std::unique_ptr<TDVOptionsDialog> Dialog = DialogClass();
    Dialog->SetOptions(*this);
    return Dialog->Execute();
}
