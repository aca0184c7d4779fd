#include "Library/exchange/FilePacks.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

namespace {

void WriteEntry(QIODevice& Pack, const QString& FileName, TCompressionLevel Level)
{
    const QString Name = QFileInfo(FileName).fileName();
    if (!FitsWin1251(Name))
        throw EError(
            QString("Името на файла \"%1\" съдържа знаци, които не могат да бъдат записани в пакета. "
                    "Преименувайте файла.")
                .arg(Name));
    QFile File(FileName);
    OpenForReading(File);
    const QByteArray Bytes = ToWin1251(Name);
    WriteInt32(Pack, Bytes.size());
    WriteAll(Pack, Bytes);
    WriteInt32(Pack, File.size());
    Deflate(File, File.size(), Pack, Level);
}

QString ReadName(QIODevice& Pack)
{
    return FromWin1251(ReadExactly(Pack, ReadInt32(Pack)));
}

void ReadContent(QIODevice& Pack, const QString& FileName)
{
    const qint32 Size = ReadInt32(Pack);
    WriteFile(FileName, [&](QIODevice& File) { Inflate(Pack, File, Size); });
}

// A name with a folder or a drive in it could write anywhere on the disk.
void CheckPlainName(const QString& Name)
{
    if (Name.isEmpty() || Name == "." || Name == ".." || Name.contains('/') || Name.contains('\\') ||
        Name.contains(':') || Name.contains(QChar(0)))
        throw EError(QString("Пакетът съдържа недопустимо име на файл: \"%1\".").arg(Name));
}

} // namespace

void PackFiles(const QStringList& FileNames, const QString& PackName)
{
    if (FileNames.isEmpty())
        return;
    WriteFile(PackName, [&](QIODevice& Pack) {
        WriteInt32(Pack, FileNames.size());
        for (const QString& FileName : FileNames)
            WriteEntry(Pack, FileName, TCompressionLevel::Best);
    });
}

void PackFile(const QString& FileName, const QString& PackName)
{
    PackFiles({FileName}, PackName);
}

void UnpackFiles(const QString& PackName, const QString& Folder)
{
    QFile Pack(PackName);
    OpenForReading(Pack);
    for (qint32 Count = ReadInt32(Pack); Count > 0; --Count) {
        const QString Name = ReadName(Pack);
        CheckPlainName(Name);
        ReadContent(Pack, QDir(Folder).filePath(Name));
    }
}

void PackSingleFile(const QString& FileName, const QString& PackName, TCompressionLevel Level)
{
    WriteFile(PackName, [&](QIODevice& Pack) { WriteEntry(Pack, FileName, Level); });
}

void UnpackSingleFile(const QString& PackName, const QString& FileName)
{
    QFile Pack(PackName);
    OpenForReading(Pack);
    ReadName(Pack);
    ReadContent(Pack, FileName);
}
