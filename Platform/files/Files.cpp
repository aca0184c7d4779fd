#include "Platform/files/Files.h"

#include "Platform/values/Errors.h"

#include <QDir>
#include <QRegularExpression>
#include <QSaveFile>

#ifdef Q_OS_WIN
#include <qt_windows.h>
#endif

namespace {

[[noreturn]] void Fail(const QString& Sentence, const QFileDevice& File)
{
    throw EError(Sentence.arg(QDir::toNativeSeparators(File.fileName()), File.errorString()));
}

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
               std::optional<QFileDevice::Permissions> Mode)
{
    QSaveFile File(FileName);
    if (!File.open(QIODevice::WriteOnly))
        Fail("Файлът %1 не може да бъде създаден: %2", File);
    if (Mode)
        File.setPermissions(*Mode);
    Write(File);
    if (!File.flush() || !File.commit()) // commit alone takes a file that a full disk has cut short
        Fail("Файлът %1 не може да бъде записан: %2", File);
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

void HideFile([[maybe_unused]] const QString& FileName)
{
#ifdef Q_OS_WIN
    SetFileAttributesW(FileName.toStdWString().c_str(), FILE_ATTRIBUTE_HIDDEN | FILE_ATTRIBUTE_ARCHIVE);
#endif
}
