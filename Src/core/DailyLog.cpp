#include "Src/core/DailyLog.h"

#include "Library/files/LogFile.h"
#include "Platform/values/Errors.h"
#include "Src/core/ProgramClock.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

QString GetDailyLogFileName()
{
    const QDir Folder(QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../Logs"));
    Folder.mkpath(".");
    return Folder.filePath(QFileInfo(QCoreApplication::applicationFilePath()).completeBaseName() +
                           N18Date().toString("yyyy-MM-dd") + ".log");
}

void WriteDailyLog(const QString& Line)
{
    try {
        AppendToLogFile(GetDailyLogFileName(), Line);
    } catch (const EError&) { // a log never stops the work
    }
}
