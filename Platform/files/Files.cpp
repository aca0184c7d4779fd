#include "Platform/files/Files.h"

#include "Platform/values/Errors.h"

#include <QDir>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QSaveFile>
#include <QScopeGuard>

#ifdef Q_OS_WIN
#include <qt_windows.h>
#endif

namespace {

const QString CannotCreate = "Файлът %1 не може да бъде създаден: %2";
const QString CannotWrite = "Файлът %1 не може да бъде записан: %2";

[[noreturn]] void Fail(const QString& Sentence, const QFileDevice& File)
{
    throw EError(Sentence.arg(QDir::toNativeSeparators(File.fileName()), File.errorString()));
}

#ifdef Q_OS_WIN
void WriteToDisk(const QString& FileName)
{
    const HANDLE File = CreateFileW(qUtf16Printable(FileName), GENERIC_WRITE, FILE_SHARE_READ, nullptr,
                                    OPEN_EXISTING, 0, nullptr);
    FlushFileBuffers(File);
    CloseHandle(File);
}

// Rights belong to a name here, and QSaveFile doesn't tell that of its unfinished file.
void WriteGuarded(const QString& FileName, const std::function<void(QIODevice&)>& Write,
                  const TFileAccess& Access)
{
    QFile File(FileName + '.' + QString::number(QRandomGenerator::global()->generate(), 36));
    if (!File.open(QIODevice::WriteOnly | QIODevice::NewOnly))
        Fail(CannotCreate, File);
    auto Removing = qScopeGuard([&] { File.remove(); });
    Access.Give(File);
    Write(File);
    if (!File.flush())
        Fail(CannotWrite, File);
    File.close();
    WriteToDisk(File.fileName());
    if (!MoveFileExW(qUtf16Printable(File.fileName()), qUtf16Printable(FileName),
                     MOVEFILE_REPLACE_EXISTING | MOVEFILE_WRITE_THROUGH))
        throw EError(CannotWrite.arg(QDir::toNativeSeparators(FileName), qt_error_string()));
    Removing.dismiss();
}
#endif

} // namespace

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

void WriteFile(const QString& FileName, const std::function<void(QIODevice&)>& Write,
               const std::optional<TFileAccess>& Access)
{
#ifdef Q_OS_WIN
    if (Access)
        return WriteGuarded(FileName, Write, *Access);
#endif
    QSaveFile File(FileName);
    if (!File.open(QIODevice::WriteOnly))
        Fail(CannotCreate, File);
    if (Access)
        Access->Give(File);
    Write(File);
    if (!File.flush() || !File.commit()) // commit alone takes a file that a full disk has cut short
        Fail(CannotWrite, File);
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
