#include "Src/core/workstation/AppOptions.h"

#include "Library/files/Folders.h"
#include "Library/settings/DVOptionsDialog.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/DisplaySettings.h"

#include <QCoreApplication>
#include <QFile>

TAppOptions* AppOptions = nullptr;

namespace {

const QString LocalSettings = "LocalSettings";

QString BackupCopy()
{
    return GetShellFolderPath("AppData") + "Tavorin/backup_settings.lcfg";
}

} // namespace

TAppOptionsOwner OpenAppOptions(const QString& IniFileName)
{
    return OpenOptions<TAppOptions>(TRegistryRoot::Machine, "Software\\Dravik\\Tavorin", IniFileName);
}

TAppOptions::TAppOptions(TRegistryRoot RootKey, const QString& RegistryPath, const QString& IniFileName)
    : TDVOptions(RootKey, RegistryPath, IniFileName), FDefaults(PropertyValues(*this))
{
    DialogClass = [] { return NewDialog(); };
    AppOptions = this;
}

TAppOptions::~TAppOptions()
{
    AppOptions = nullptr;
}

// Replaces values that can't be meant: no time at all to wait, or a factor of 0.
void TAppOptions::ReadCustomSettings(const TSettings&)
{
    for (const TSetting& Setting : Settings())
        if (Setting.Name.startsWith("TCP", Qt::CaseInsensitive) && Setting.Read().toInt() <= 0)
            Setting.Write(FDefaults[Setting.Name]);
    if (SaleNZOKBuyPriceTotalKoef() == 0)
        SetSaleNZOKBuyPriceTotalKoef(1);
    TakeEffect();
}

void TAppOptions::TakeEffect()
{
    ApplyDisplaySettings(FormScallingFactor(), GridFontSize());
    MessageController().ComponentsFont = MessageFontName().isEmpty()
                                             ? std::nullopt
                                             : std::optional(QFont(MessageFontName(), MessageFontSize()));
    emit Changed();
}

bool TAppOptions::IsLocalHost(const QString& Host)
{
    const QString Name = Host.trimmed();
    return Name.isEmpty() || Name == "127.0.0.1" || Name.compare("localhost", Qt::CaseInsensitive) == 0;
}

QString TAppOptions::MakeDatabasePath(const QString& Host, QString Folder, bool UseLocal)
{
    const QString Server = !IsLocalHost(Host) ? Host.trimmed() + ':' : UseLocal ? "" : "127.0.0.1:";
    if (!Folder.isEmpty() && !Folder.endsWith('/') && !Folder.endsWith('\\'))
        Folder += Folder.contains('\\') || Folder.endsWith(':') ? '\\' : '/';
    return Server + Folder + "TAVORIN.GDB";
}

QString TAppOptions::ProgramFolder()
{
    return QCoreApplication::applicationDirPath();
}

QString TAppOptions::Beside(const QString& Folder)
{
    return QDir::cleanPath(ProgramFolder() + "/../" + Folder);
}

void TAppOptions::SaveWithBackup()
{
    Save();
    if (PropertyValues(*this) != FDefaults) // else nobody has set them up, or they are lost
        TDVIniFile(BackupCopy()).WriteObject(LocalSettings, *this, FDefaults);
}

bool TAppOptions::IsRestoreOffered() const
{
    return PropertyValues(*this) == FDefaults && QFile::exists(BackupCopy());
}

void TAppOptions::RestoreFromBackup()
{
    const TDVIniFile Copy(BackupCopy());
    Copy.ReadObject(LocalSettings, *this);
    Copy.ReadObject("AdvancedOptions", *AdvancedOptions());
    ReadCustomSettings(Copy);
    Save();
}

void TAppOptions::MarkRestoreChecked()
{
    const QString Copy = BackupCopy();
    const QString Checked = Copy + QDateTime::currentDateTime().toString("_yyyyMMddHHmmss");
    if (QFile::exists(Copy) && !QFile::rename(Copy, Checked))
        throw EError("Копието на настройките не може да се премести: " + Copy);
}
