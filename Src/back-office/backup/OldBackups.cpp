#include "Src/back-office/backup/OldBackups.h"

#include "Library/files/Deleting.h"

#include <QDateTime>
#include <QDir>

#include <map>

// A program that was ended while it wrote a backup leaves a part, with an ending behind ".gbk". What is just
// being written changes all the time. The folder may lie on another computer, whose clock only its files
// tell.
static void DeleteUnfinished(const QFileInfo& NewOne, const QString& Pattern)
{
    const QDateTime Lately = NewOne.lastModified().addSecs(-3600);
    for (const QFileInfo& File : NewOne.dir().entryInfoList({"*.gbk.*"}, QDir::Files | QDir::Hidden)) {
        const QString Name = File.fileName().section(".gbk.", 0, 0);
        if (QDateTime::fromString(Name, Pattern).isValid() && File.lastModified() < Lately)
            DeleteFileForced(File.filePath());
    }
}

void DeleteOldBackups(const QString& NewOne, const QString& Pattern)
{
    constexpr size_t Kept = 5;
    const QFileInfo New(NewOne);
    DeleteUnfinished(New, Pattern);
    std::multimap<QDateTime, QString> Series;
    for (const QFileInfo& File : New.dir().entryInfoList({"*.gbk", "*.zip"}, QDir::Files | QDir::Hidden))
        if (const QDateTime Made = QDateTime::fromString(File.completeBaseName(), Pattern); Made.isValid())
            Series.emplace(Made, File.filePath());
    for (; Series.size() > Kept; Series.erase(Series.begin()))
        DeleteFileForced(Series.begin()->second);
}
