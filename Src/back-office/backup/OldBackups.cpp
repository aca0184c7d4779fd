#include "Src/back-office/backup/OldBackups.h"

#include "Library/files/Deleting.h"

#include <QDateTime>
#include <QDir>

#include <map>

void DeleteOldBackups(const QString& Folder, const QString& Pattern)
{
    constexpr size_t Kept = 5;
    std::multimap<QDateTime, QString> Series;
    for (const QFileInfo& File : QDir(Folder).entryInfoList({"*.gbk", "*.zip"}, QDir::Files | QDir::Hidden))
        if (const QDateTime Made = QDateTime::fromString(File.completeBaseName(), Pattern); Made.isValid())
            Series.emplace(Made, File.filePath());
    for (; Series.size() > Kept; Series.erase(Series.begin()))
        DeleteFileForced(Series.begin()->second);
}
