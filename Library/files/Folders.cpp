#include "Library/files/Folders.h"

#include "Platform/files/Files.h"
#include "Platform/system/SystemInfo.h"

QStringList MaskFilter(const QString& Mask)
{
    return {Mask == "*.*" ? "*" : Mask};
}

QFileInfoList FindFiles(const QString& PathMask)
{
    const QFileInfo Path(PathMask);
    return QDir(Path.path()).entryInfoList(MaskFilter(Path.fileName()), AllEntries);
}

QStringList ListFileNames(const QString& PathMask)
{
    QStringList Result;
    for (const QFileInfo& File : FindFiles(PathMask))
        Result += File.fileName();
    return Result;
}

qint64 GetFileSizeByName(const QString& FileName)
{
    QFile File(FileName);
    OpenForReading(File);
    return File.size();
}

QString GetTempFolder(const QString& Default)
{
    const QString Folder = QDir::tempPath();
    return Folder.isEmpty() ? Default : Folder + '/';
}

QString GetShellFolderPath(const QString& Name)
{
    return ShellFolder(Name) + '/';
}
