#include "Library/files/Deleting.h"

#include "Library/files/Folders.h"

#include <QDir>

bool DeleteFileForced(const QString& FileName)
{
    if (!QFileInfo(FileName).isSymLink())
        QFile::setPermissions(FileName, QFile::permissions(FileName) | QFile::WriteOwner | QFile::WriteUser);
    return QFile::remove(FileName);
}

bool DeleteDirectoryTree(const QString& Folder)
{
    if (Folder.isEmpty() || !QFileInfo(Folder).isDir()) // an empty name would mean the current folder
        return false;
    QFile::setPermissions(Folder, QFile::permissions(Folder) | QFile::WriteOwner | QFile::ExeOwner);
    for (const QFileInfo& Item : QDir(Folder).entryInfoList(AllEntries)) {
        const bool IsFolder = Item.isDir() && !Item.isSymLink();
        if (!(IsFolder ? DeleteDirectoryTree(Item.filePath()) : DeleteFileForced(Item.filePath())))
            return false;
    }
    return QDir().rmdir(Folder);
}

bool DeleteFilesByMask(const QString& Folder, const QString& Mask)
{
    if (Folder.isEmpty())
        return false;
    const QFileInfoList Files = QDir(Folder).entryInfoList(MaskFilter(Mask), QDir::Files);
    return std::all_of(Files.begin(), Files.end(),
                       [](const QFileInfo& File) { return DeleteFileForced(File.filePath()); });
}

void DeleteFilesByPathMask(const QString& PathMask)
{
    for (const QFileInfo& File : FindFiles(PathMask))
        if (!File.isDir() || File.isSymLink())
            DeleteFileForced(File.filePath());
}
