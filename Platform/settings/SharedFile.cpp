#include "Platform/settings/SharedFile.h"

#include "Platform/files/Files.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/Errors.h"

#include <QDir>
#include <QFileInfo>
#include <QLockFile>

namespace {

std::optional<QByteArray> ReadAll(const QString& Path)
{
    QFile File(Path);
    if (!File.open(QFile::ReadOnly))
        return std::nullopt;
    QByteArray Bytes = File.readAll();
    return File.error() == QFile::NoError ? std::optional(Bytes) : std::nullopt;
}

void WriteWhole(const QString& Path, const QByteArray& Content)
try {
    WriteFile(
        Path, [&](QIODevice& File) { WriteAll(File, Content); },
        TFileAccess::Of(Path).WithoutStrangers()); // settings hold passwords
} catch (const EError&) {
    throw EError("Настройките не са записани. Проверете дали имате право да пишете във файла " +
                 QDir::toNativeSeparators(Path) + " и дали има място на диска.");
}

// A broken disk or an interrupted copy leaves zero bytes
// or the first part of the file, which ends within a line.
bool IsCutShort(const QByteArray& Content, const QByteArray& LastGood)
{
    return Content.contains('\0') ||
           (Content.size() < LastGood.size() && !Content.endsWith('\n') && LastGood.startsWith(Content));
}

} // namespace

bool TSharedFile::IsUnchanged() const
{
    const QFileInfo Info(FPath);
    return FTime.isValid() && Info.size() == FSize && Info.lastModified() == FTime;
}

bool TSharedFile::Renew()
{
    if (IsUnchanged())
        return false;
    // The time of a file tells changes apart only when it has rested for a moment.
    const QFileInfo Info(FPath);
    FTime =
        Info.lastModified().msecsTo(QDateTime::currentDateTime()) > 100 ? Info.lastModified() : QDateTime();
    FSize = Info.size();
    const QByteArray Before = std::exchange(FContent, ReadGood());
    return FContent != Before;
}

QByteArray TSharedFile::ReadGood()
{
    if (!QFileInfo::exists(FPath))
        return {};
    const std::optional<QByteArray> Content = ReadAll(FPath);
    const std::optional<QByteArray> LastGood = ReadAll(FPath + ".bak");
    const bool WasDamaged =
        std::exchange(FIsDamaged, !Content || IsCutShort(*Content, LastGood.value_or("")));
    if (!FIsDamaged)
        return *Content;
    if (!WasDamaged)
        ShowFailure(EError("Файлът с настройки " + QDir::toNativeSeparators(FPath) +
                           " е повреден или не се чете. " +
                           (LastGood ? "В сила остават последните запазени настройки."
                                     : "В сила са първоначалните настройки.")));
    return LastGood.value_or("");
}

void TSharedFile::Change(const std::function<QByteArray(const QByteArray& Content)>& Work)
{
    QDir().mkpath(QFileInfo(FPath).path());
    QLockFile Lock(FPath + ".lock");
    // A lock file that a crash has left empty names no owner, and must count as stale before we give up
    // waiting. A living program's never does.
    Lock.setStaleLockTime(2000);
    if (!Lock.tryLock(5000) && Lock.error() == QLockFile::LockFailedError)
        throw EError("Настройките не са записани, защото друга програма държи файла " +
                     QDir::toNativeSeparators(FPath) + ". Опитайте отново.");
    FTime = {};
    Renew();
    if (FIsDamaged) {
        QFile::remove(FPath + ".damaged");
        QFile::copy(FPath, FPath + ".damaged");
    }
    const QByteArray Content = Work(FContent);
    WriteWhole(FPath, Content);
    WriteWhole(FPath + ".bak", Content);
    FContent = Content;
    FTime = {};
    FIsDamaged = false;
}
