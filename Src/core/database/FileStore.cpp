#include "Src/core/database/FileStore.h"

#include "Library/exchange/SizedPacking.h"
#include "Library/exchange/XMLDocuments.h"
#include "Platform/files/Files.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QBuffer>
#include <QFileInfo>

namespace {

EError NoSuchFile()
{
    return EError("Файлът вече не е в базата данни.");
}

QByteArray Pack(QIODevice& Stream)
{
    QByteArray Packed;
    QBuffer Target(&Packed);
    Target.open(QIODevice::WriteOnly);
    Stream.seek(0);
    CompressStreamSized(Stream, Target);
    return Packed;
}

} // namespace

int FileStoreAddFile(const QString& Path)
{
    QFile File(Path);
    OpenForReading(File);
    return FileStoreAddStream(Path, File);
}

int FileStoreAddFileIfExists(const QString& Path)
{
    return QFileInfo::exists(Path) ? FileStoreAddFile(Path) : -1;
}

int FileStoreAddStream(const QString& FileName, QIODevice& Stream)
{
    const QByteArray Packed = Pack(Stream);
    const int ID = NextID("FILE_STORE_ID");
    ChangeDatabase({}, [&] {
        ExecSQL("INSERT INTO FILE_STORE (ID, FILE_ID, FILE_DATA) VALUES (:ID, :FILE_ID, :FILE_DATA)",
                {{"ID", ID}, {"FILE_ID", QFileInfo(FileName).fileName().left(500)}, {"FILE_DATA", Packed}});
    });
    return ID;
}

void FileStoreUpdate(int ID, QIODevice& Stream)
{
    const QByteArray Packed = Pack(Stream);
    ChangeDatabase({}, [&] {
        if (ExecSQL(R"(
            UPDATE FILE_STORE
            SET FILE_DATA = :FILE_DATA, MODIFY_DATE = CURRENT_TIMESTAMP
            WHERE ID = :ID)",
                    {{"FILE_DATA", Packed}, {"ID", ID}}) == 0)
            throw NoSuchFile();
    });
}

bool FileStoreRecordExists(int ID)
{
    return RecordExistsByKey("FILE_STORE", "ID", ID);
}

QString GetStoredFileName(int ID)
{
    return GetQueryValue("SELECT FILE_ID FROM FILE_STORE WHERE ID = :ID", {{"ID", ID}}).toString();
}

QByteArray FileStoreLoadPacked(int ID)
{
    const auto Row = OpenQuery("SELECT FILE_DATA FROM FILE_STORE WHERE ID = :ID", {{"ID", ID}});
    if (Row->IsEmpty())
        throw NoSuchFile();
    return Row->Field(0).AsBytes();
}

QByteArray FileStoreLoad(int ID)
{
    QByteArray Packed = FileStoreLoadPacked(ID), Content;
    QBuffer Source(&Packed), Target(&Content);
    Source.open(QIODevice::ReadOnly);
    Target.open(QIODevice::WriteOnly);
    DecompressStreamSized(Source, Target);
    return Content;
}

void SaveStoredFileToDisk(int ID, const QString& Path)
{
    const QByteArray Content = FileStoreLoad(ID);
    WriteFile(Path, [&](QIODevice& File) { WriteAll(File, Content); });
}

TXMLDocument LoadStoredXMLDocument(int ID)
{
    return LoadXMLDocumentFromText(FileStoreLoad(ID));
}
