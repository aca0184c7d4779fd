#include "Src/maker/patches/PatchFiles.h"

#include "Library/files/Deleting.h"
#include "Library/files/Folders.h"
#include "Platform/files/Files.h"
#include "Src/maker/patches/PatchCommands.h"

namespace {

void PutFile(const QString& Source, const QString& Target)
{
    WriteFile(Target, [&](QIODevice& File) { WriteAll(File, ReadFile(Source)); });
    QFile::setPermissions(Target, QFile::permissions(Source) | QFile::WriteOwner);
}

void ReplaceFile(const QString& Source, const QString& Target, TPatchRun& Patch)
{
    if (QFile::exists(Target)) {
        const QString Saved = Patch.SavedFiles + '/' + QString::number(Patch.Undos.size());
        QDir().mkpath(Patch.SavedFiles);
        PutFile(Target, Saved);
        Patch.Undos.emplace_back([=] { PutFile(Saved, Target); });
    } else {
        Patch.Undos.emplace_back([=] { DeleteFileForced(Target); });
    }
    PutFile(Source, Target);
}

void CopyEntries(const QFileInfoList& Entries, const QDir& Folder, TPatchRun& Patch)
{
    if (!Folder.mkpath("."))
        throw EError(Folder.path());
    for (const QFileInfo& Entry : Entries) {
        const QString Target = Folder.filePath(Entry.fileName());
        if (Entry.isDir())
            CopyEntries(FindFiles(Entry.filePath() + "/*.*"), Target, Patch);
        else
            ReplaceFile(Entry.filePath(), Target, Patch);
    }
}

} // namespace

QString LocalPath(QString Path)
{
    return Path.replace('\\', '/');
}

void CopyWithUndo(const QString& Source, const QString& Folder, TPatchRun& Patch)
try {
    const auto Entries = FindFiles(QFileInfo(Source).isDir() ? Source + "/*.*" : Source);
    if (Entries.isEmpty())
        throw EError("няма такива файлове");
    CopyEntries(Entries, Folder, Patch);
} catch (const EError& Error) {
    throw EError(QString("Unable to copy \"%1\" to \"%2\" : %3").arg(Source, Folder, Error.Message()));
}
