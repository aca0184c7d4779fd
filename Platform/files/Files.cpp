#include "Platform/files/Files.h"

#include "Platform/values/Errors.h"

#include <QDir>
#include <QElapsedTimer>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QSaveFile>
#include <QScopeGuard>
#include <QThread>

#include <filesystem>

#ifdef Q_OS_WIN
#include <qt_windows.h>

#include <io.h>
#endif

namespace {

const QString CannotCreate = "Файлът %1 не може да бъде създаден: %2";
const QString CannotWrite = "Файлът %1 не може да бъде записан: %2";

[[noreturn]] void Fail(const QString& Sentence, const QFileDevice& File)
{
    throw EError(Sentence.arg(QDir::toNativeSeparators(File.fileName()), File.errorString()));
}

#ifdef Q_OS_WIN

// What keeps the file from being renamed, replaced or deleted: that somebody reads it, or that the user may
// not do so.
DWORD ObstacleAt(const QString& FileName)
{
    const HANDLE File =
        CreateFileW(qUtf16Printable(FileName), DELETE, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE,
                    nullptr, OPEN_EXISTING, 0, nullptr);
    if (File != INVALID_HANDLE_VALUE) {
        CloseHandle(File);
        return ERROR_SUCCESS;
    }
    const DWORD Error = GetLastError();
    const bool IsGoing = // it has been deleted, and stays until the last one has read it
        GetFileAttributesW(qUtf16Printable(FileName)) == INVALID_FILE_ATTRIBUTES;
    return Error == ERROR_ACCESS_DENIED && IsGoing ? ERROR_SHARING_VIOLATION : Error;
}

// Virus scanners and cloud folders open each new file, and while they read it Windows lets nobody rename or
// delete it. An old one that is held is more likely open in another program, and the user waits to hear so.
// Answers what is in the way even after that.
DWORD Insist(const std::function<bool()>& Work, const QString& New, const QString& Old = {})
{
    constexpr int Pause = 50, ForNew = 5000, ForOld = 1000; // ms
    QElapsedTimer Waiting;
    for (Waiting.start(); !Work(); QThread::msleep(Pause)) {
        const DWORD Error = GetLastError();
        if (Error != ERROR_ACCESS_DENIED && Error != ERROR_SHARING_VIOLATION)
            return Error;
        const DWORD AtNew = ObstacleAt(New);
        const bool IsForbidden = AtNew == ERROR_ACCESS_DENIED || ObstacleAt(Old) == ERROR_ACCESS_DENIED;
        if (IsForbidden || Waiting.hasExpired(AtNew == ERROR_SHARING_VIOLATION ? ForNew : ForOld))
            return Error;
    }
    return ERROR_SUCCESS;
}

#endif

} // namespace

QString FreeNameBeside(const QString& FileName)
{
    return FileName + '.' + QString::number(QRandomGenerator::global()->generate(), 36);
}

#ifdef Q_OS_WIN

QString PutInPlaceOf(const QString& Old, const QString& New)
{
    const DWORD Error = Insist(
        [&] {
            return MoveFileExW(qUtf16Printable(New), qUtf16Printable(Old),
                               MOVEFILE_REPLACE_EXISTING | MOVEFILE_WRITE_THROUGH);
        },
        New, Old);
    return Error == ERROR_SUCCESS ? QString() : qt_error_string(int(Error));
}

void RemoveFile(const QString& FileName)
{
    Insist([&] { return DeleteFileW(qUtf16Printable(FileName)); }, FileName);
}

// QSaveFile gives up at once when somebody holds its unfinished file, and doesn't tell the name that rights
// belong to here.
void WriteFile(const QString& FileName, const std::function<void(QIODevice&)>& Write,
               const std::optional<TFileAccess>& Access)
{
    if (const QFileInfo Old(FileName); Old.exists() && !Old.isWritable())
        throw EError(CannotWrite.arg(QDir::toNativeSeparators(FileName), "файлът е само за четене"));
    QFile File(FreeNameBeside(FileName));
    if (!File.open(QIODevice::WriteOnly | QIODevice::NewOnly))
        throw EError(CannotCreate.arg(QDir::toNativeSeparators(FileName), File.errorString()));
    auto Removing = qScopeGuard([&] {
        File.close();
        RemoveFile(File.fileName());
    });
    if (Access)
        Access->Give(File);
    Write(File);
    if (!File.flush())
        Fail(CannotWrite, File);
    _commit(File.handle()); // a power cut must not leave an empty file under the old name
    File.close();
    if (const QString Refusal = PutInPlaceOf(FileName, File.fileName()); !Refusal.isEmpty())
        throw EError(CannotWrite.arg(QDir::toNativeSeparators(FileName), Refusal));
    Removing.dismiss();
}

#else

QString PutInPlaceOf(const QString& Old, const QString& New)
{
    std::error_code Refusal;
    std::filesystem::rename(QFileInfo(New).filesystemFilePath(), QFileInfo(Old).filesystemFilePath(),
                            Refusal);
    return Refusal ? QString::fromStdString(Refusal.message()) : QString();
}

void RemoveFile(const QString& FileName)
{
    QFile::remove(FileName);
}

void WriteFile(const QString& FileName, const std::function<void(QIODevice&)>& Write,
               const std::optional<TFileAccess>& Access)
{
    QSaveFile File(FileName);
    if (!File.open(QIODevice::WriteOnly))
        Fail(CannotCreate, File);
    if (Access)
        Access->Give(File);
    Write(File);
    if (!File.flush() || !File.commit()) // commit alone takes a file that a full disk has cut short
        Fail(CannotWrite, File);
}

#endif

void OpenForReading(QFile& File)
{
    if (!File.open(QIODevice::ReadOnly))
        Fail("Файлът %1 не може да бъде прочетен: %2", File);
}

QByteArray ReadFile(const QString& FileName)
{
    QFile File(FileName);
    OpenForReading(File);
    const QByteArray Content = File.readAll();
    if (File.error() != QFileDevice::NoError)
        Fail("Файлът %1 не може да бъде прочетен: %2", File);
    return Content;
}

QString SafeFileName(QString Name)
{
    static const QRegularExpression Forbidden(R"([<>:"/\\|?*])");
    return Name.remove(Forbidden);
}

void WriteAll(QIODevice& Target, QByteArrayView Bytes)
{
    if (Target.write(Bytes.data(), Bytes.size()) != Bytes.size())
        throw EError("Данните не могат да бъдат записани: " + Target.errorString());
}
