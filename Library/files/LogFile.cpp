#include "Library/files/LogFile.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

#include <QDir>

TLogFile::TLogFile(const QString& FileName, bool KeepOpen) : FKeepOpen(KeepOpen), FFile(FileName)
{
    if (FKeepOpen)
        Open();
}

void TLogFile::Open()
{
    // Without a buffer a line is one write, whole even when another program writes to the same file.
    if (!FFile.open(QIODevice::Append | QIODevice::Unbuffered))
        throw EError("Файлът " + QDir::toNativeSeparators(FFile.fileName()) +
                     " не може да бъде отворен: " + FFile.errorString());
}

void TLogFile::WriteLine(const QString& Text)
{
    const QMutexLocker Lock(&FLock);
    const QByteArray Line = ToWin1251(Text) + "\r\n";
    if (!FKeepOpen)
        Open();
    const bool Written = FFile.write(Line) == Line.size();
    const QString Error = FFile.errorString();
    if (!FKeepOpen)
        FFile.close();
    if (!Written)
        throw EError("Записът във файла " + QDir::toNativeSeparators(FFile.fileName()) +
                     " е неуспешен: " + Error);
}

void AppendToLogFile(const QString& FileName, const QString& Text)
{
    TLogFile(FileName, false).WriteLine(Text);
}
