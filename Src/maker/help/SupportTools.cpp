// The programs with which the maker's staff looks at this workstation. Only a program that the maker's server
// vouches for is started. Its digest is kept beside the program, for days when that server doesn't answer.

#include "Src/maker/help/SupportTools.h"

#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/system/Process.h"
#include "Platform/system/RunningPrograms.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/RemoteSupport.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/Maker.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QFileInfo>

namespace {

QString LocalTool(const QString& Name)
{
    return TAppOptions::ProgramFolder() + '/' + Name;
}

void FetchTool(const QString& Name)
{
    TDVExecWaitForm Wait("Изтегляне на приложение за отдалечена поддръжка ...");
    Wait.Show();
    if (Name.isEmpty() || Name != QFileInfo(Name).fileName() || Name == "..")
        throw EError("Името на приложението в общите настройки не е име на файл.");
    const QString Address = GetChainSupportFolderURL.OrDefault() + '/' + Name;
    const QByteArray Digest = FetchDigest(Address);
    const QString FileName = LocalTool(Name);
    if (!HasDigest(FileName, Digest))
        DownloadVouchedFile(Address, Digest, FileName);
    WriteFile(FileName + ".sha256", [&](QIODevice& File) { WriteAll(File, Digest); });
}

bool IsKnownTool(const QString& Name)
{
    const QString Digest = LocalTool(Name) + ".sha256";
    return QFile::exists(Digest) && HasDigest(LocalTool(Name), ReadFile(Digest));
}

// False when the tool can't be had, which the user was told.
bool FetchToolOrTell(const QString& Name, bool MayBeOld)
{
    try {
        FetchTool(Name);
        return true;
    } catch (const EError& Error) {
        if (MayBeOld && IsKnownTool(Name))
            return true;
        ShowError("Грешка при сваляне на файл \"" + Name + "\" от сървъра на КВАРНЕЛ Фарма ЕООД!\r\n" +
                  Error.Message());
    }
    return false;
}

void StartTool(const QString& Name, const QStringList& Arguments = {})
{
    const QString FileName = LocalTool(Name);
    QFile::setPermissions(FileName, QFile::permissions(FileName) | QFile::ExeOwner);
    if (!TProcess().Start(FileName, Arguments))
        ShowError("Грешка при стартиране на файла \"" + QDir::toNativeSeparators(FileName) + "\"!");
}

void CloseVNCModule()
{
    if (TerminateProcessByName(GetChainVNCProcessName.OrDefault()))
        ShowInfo("VNC-модулът е затворен!");
}

} // namespace

QString SanitizeForCommandLine(QString Text)
{
    return Text.replace(' ', '_').replace('\'', '_').replace('"', ' ');
}

bool RunRemoteSupportTool()
{
    const QString Name = GetChainSupportExeName.OrDefault();
    if (!FetchToolOrTell(Name, true))
        return false;
    // Only one of the tools can show this screen.
    TerminateProcessByName(GetChainTeamViewerProcessName.OrDefault());
    if (IsProcessRunning(GetChainSupportProcessName.OrDefault()))
        ShowInfo("Приложението Lumeth Support е вече стартирано!");
    else
        StartTool(Name);
    return true;
}

void RunVNCSupportTool()
{
    const QString Name = GetChainVNCExeName.OrDefault();
    if (!FetchToolOrTell(Name, false))
        return;
    if (IsProcessRunning(GetChainVNCProcessName.OrDefault()))
        CloseVNCModule();
    else
        StartTool(Name, {"-info:" + SanitizeForCommandLine(GeneralOptions ? GeneralOptions->PHARMACY_NAME()
                                                                          : QString())});
}
