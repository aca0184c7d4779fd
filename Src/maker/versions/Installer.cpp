#include "Src/maker/versions/Installer.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/Maker.h"
#include "Src/maker/patches/AutoPatcher.h"
#include "Src/maker/versions/Release.h"

#include <QDir>
#include <QProcess>
#include <QUrl>

namespace {

// Answers the installer's digest. A copy that is there
// already serves only while the server still vouches for it.
QByteArray FetchInstaller(const TTVN2ReleaseVersionInfo& Release, const QString& FileName)
{
    const QByteArray Digest = FetchDigest(Release.InstallerAddress);
    if (HasDigest(FileName, Digest) &&
        Confirm("Вече съществува свалено копие на актуализационния файл.\r\nЖелаете ли да бъде използвано?"))
        return Digest;
    TDVExecWaitForm Wait("Сваляне на актуализация: " + VersionText(Release.Latest));
    Wait.SetProgress(0);
    Wait.Show();
    DownloadVouchedFile(Release.InstallerAddress, Digest, FileName);
    return Digest;
}

// Starts the installer detached: so it may ask for the rights of an administrator, which the program hasn't.
bool StartInstaller(const QString& FileName)
{
    QFile::setPermissions(FileName, QFile::permissions(FileName) | QFile::ExeOwner);
    return QProcess::startDetached(FileName, {}, QFileInfo(FileName).path());
}

} // namespace

bool DownloadAndStartUpdate(const TTVN2ReleaseVersionInfo& Release)
{
    const QString Name = QUrl(Release.InstallerAddress).fileName();
    const QDir Folder(AppOptions->BackupFolder());
    const QString FileName = Folder.filePath(Name);
    const QString Shown = QDir::toNativeSeparators(FileName);
    QByteArray Digest;
    try {
        if (Name.isEmpty() || Name == "..")
            throw EError("Сървърът не посочва инсталационен файл.");
        Folder.mkpath(".");
        Digest = FetchInstaller(Release, FileName);
    } catch (const EAbort&) {
        return false;
    } catch (const EError& Error) {
        ShowError("Възникна грешка при свалянето на актуализационния файл: \r\n" + Shown + "\r\n\r\n" +
                  Error.Message());
        return false;
    }
    try {
        ApplyAllPatches(); // only the program of the old version can bring its database to the new one
    } catch (const EError& Error) {
        ShowError("Новата версия не е инсталирана.\r\n\r\n" + Error.Message());
        return false;
    }
    if (!HasDigest(FileName, Digest)) { // the patches may have taken minutes
        ShowError("Новата версия не е инсталирана: файлът ѝ беше променен, след като беше проверен.\r\n" +
                  Shown + "\r\n\r\nОпитайте отново.");
        return false;
    }
    if (!StartInstaller(FileName)) {
        ShowError("Възникна проблем при стартирането на актуализацията.\r\n"
                  "Моля, стартирайте ръчно приложението: \r\n" +
                  Shown);
        return false;
    }
    if (EndForUpdate)
        EndForUpdate();
    return true;
}
