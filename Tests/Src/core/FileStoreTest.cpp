#include "Src/core/database/FileStore.h"
#include "Platform/files/Files.h"
#include "Src/core/database/CompressedBlob.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Tests/Support/Pharmacy.h"

#include <QBuffer>
#include <QTemporaryDir>

namespace {

class FileStore : public TPharmacyTest {
protected:
    static int Add(const QString& Name, QByteArray Content)
    {
        QBuffer Stream(&Content);
        Stream.open(QIODevice::ReadOnly);
        Stream.readAll(); // moves to the end; the whole content must be kept all the same
        return FileStoreAddStream(Name, Stream);
    }

    QTemporaryDir Folder;
};

} // namespace

TEST_F(FileStore, GivesBackWhatItTook)
{
    for (const QByteArray& Content : {QByteArray(), QByteArray("\0\xFF\n", 3), QByteArray(200'000, 'x')}) {
        const int ID = Add("/tmp/отчет.xml", Content);
        EXPECT_EQ(GetStoredFileName(ID), "отчет.xml");
        EXPECT_EQ(FileStoreLoad(ID), Content);
        EXPECT_TRUE(There("SELECT 1 FROM FILE_STORE WHERE ID = " + QString::number(ID)).isValid());
    }
    EXPECT_EQ(GetStoredFileName(Add(QString(600, 'n'), "")), QString(500, 'n'));
    EXPECT_EQ(LoadStoredXMLDocument(Add("a.xml", "<лек>аспирин</лек>")).Root()->Text(), "аспирин");
}

TEST_F(FileStore, WorksWithFilesOnTheDisk)
{
    const QString Path = Folder.filePath("рецепта.xml");
    EXPECT_EQ(FileStoreAddFileIfExists(Path), -1);
    WriteFile(Path, [](QIODevice& File) { WriteAll(File, "първа"); });
    const int ID = FileStoreAddFileIfExists(Path);
    QByteArray Second = "втора";
    QBuffer Stream(&Second);
    Stream.open(QIODevice::ReadOnly);
    FileStoreUpdate(ID, Stream);
    SaveStoredFileToDisk(ID, Path);
    EXPECT_EQ(ReadFile(Path), Second);
}

TEST_F(FileStore, SaysWhenAFileIsNotThere)
{
    QByteArray Content = "x";
    QBuffer Stream(&Content);
    Stream.open(QIODevice::ReadOnly);
    EXPECT_FALSE(FileStoreRecordExists(77));
    EXPECT_REFUSAL(FileStoreUpdate(77, Stream), "Файлът вече не е в базата данни");
    EXPECT_REFUSAL(FileStoreLoad(77), "Файлът вече не е в базата данни");

    const int ID = Add("a", "b");
    EXPECT_REFUSAL(SaveStoredFileToDisk(ID, Folder.filePath("няма/а")), "не може да бъде създаден");
    Change("UPDATE FILE_STORE SET FILE_DATA = 'nothing packed'");
    const QString Kept = Folder.filePath("a");
    WriteFile(Kept, [](QIODevice& File) { WriteAll(File, "старо"); });
    EXPECT_REFUSAL(SaveStoredFileToDisk(ID, Kept), "MB и няма да бъдат разархивирани");
    EXPECT_EQ(ReadFile(Kept), "старо");
}

TEST_F(FileStore, APackedTextComesBackFromItsColumn)
{
    const QString Text = QString("<рецепта/>\r\n").repeated(100);
    EXPECT_TRUE(CompressedBlob(Text).startsWith(QByteArray::fromHex("b004000078")))
        << "1200 bytes, then zlib";
    Change("INSERT INTO E_PRESCRIPTION (ID, RAW_DATA) VALUES (9001, :DATA)",
           {{"DATA", CompressedBlob(Text)}});
    EXPECT_EQ(
        GetDecompressedBlobText(There("SELECT RAW_DATA FROM E_PRESCRIPTION WHERE ID = 9001").toByteArray()),
        Text);
    EXPECT_EQ(GetDecompressedBlobText({}), "");
}
