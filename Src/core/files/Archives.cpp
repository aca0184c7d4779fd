#include "Src/core/files/Archives.h"

#include "Platform/system/Process.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDirIterator>
#include <QStandardPaths>

#include <functional>

namespace {

QString ArchiverProgram()
{
    const QString Own = QStandardPaths::findExecutable("SEVENZIP", {TAppOptions::ProgramFolder()});
    if (!Own.isEmpty())
        return Own;
    return QStandardPaths::findExecutable("7zz").isEmpty() ? "7z" : "7zz";
}

bool RunArchiver(const QString& Command, const QStringList& Arguments, const QString& Password = {},
                        const std::function<bool()>& MayGoOn = {})
{
    constexpr int Forever = -1, BetweenLooks = 50; // ms
    TProcess Archiver;
    if (!Password.isEmpty())
        Archiver.Input = Password.toLocal8Bit() + '\n'; // the archiver asks for a password where it needs one
    if (!Archiver.Start(ArchiverProgram(), QStringList{Command, "-bso0", "-bsp0", "-y"} + Arguments,
                        TWindowShow::Hidden))
        return false;
    while (!Archiver.Wait(MayGoOn ? BetweenLooks : Forever))
        if (!MayGoOn())
            Archiver.Kill();
    return Archiver.ExitCode() == 0 && (!MayGoOn || MayGoOn());
}

qint64 SizeOfFolder(const QString& Folder)
{
    qint64 Size = 0;
    for (QDirIterator File(Folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); File.hasNext();)
        Size += QFileInfo(File.next()).size();
    return Size;
}

} // namespace

bool ExtractArchive(const QString& Archive, const QString& Folder, const QString& Password,
                    TArchiveFolders Folders, qint64 SizeLimit)
{
    const auto IsWithinLimit = [&] { return SizeOfFolder(Folder) <= SizeLimit; };
    QStringList Arguments{"-o" + Folder, "-aoa"};
    if (Password.isEmpty())
        Arguments += "-p"; // else the archiver might ask, in a window that nobody sees
    return RunArchiver(Folders == TArchiveFolders::Kept ? "x" : "e", Arguments + QStringList{"--", Archive},
                       Password, SizeLimit ? IsWithinLimit : std::function<bool()>());
}

bool PackArchive(const QString& FileName, const QString& Archive)
{
    return RunArchiver("a", {"--", Archive, FileName});
}
