#include "Library/exchange/FilePacks.h"
#include "Library/exchange/PackedTextFile.h"
#include "Library/exchange/SizedPacking.h"
#include "Platform/files/Files.h"
#include "Tests/Peers/updates/UpdateServer.h"

#include <QBuffer>
#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// zlib streams that hold their bytes unpacked, written by hand.
const QByteArray ZlibOfNothing = QByteArray::fromHex("7801010000ffff00000001");
const QByteArray ZlibOfAbc = QByteArray::fromHex("7801010300fcff616263024d0127");
const QByteArray ZlibOfXy = QByteArray::fromHex("7801010200fdff7879016b00f2");

QByteArray Int32(int Value)
{
    return QByteArray(1, static_cast<char>(Value)) + QByteArray(3, Value < 0 ? '\xFF' : '\0');
}

QByteArray Unpacked(const QByteArray& Packed)
{
    QBuffer Source, Target;
    Source.setData(Packed);
    Source.open(QIODevice::ReadOnly);
    Target.open(QIODevice::WriteOnly);
    DecompressStreamSized(Source, Target);
    return Target.data();
}

// Unpacks a sized stream by Qt, which expects the bytes of the size in the opposite order.
QByteArray UnpackedByQt(const QByteArray& Packed)
{
    QByteArray Size(Packed.first(4));
    std::ranges::reverse(Size);
    return qUncompress(Size + Packed.sliced(4));
}

class FilePacks : public testing::Test {
protected:
    QString Path(const QString& Name) const { return FFolder.filePath(Name); }

    QString Write(const QString& Name, const QByteArray& Content) const
    {
        WriteFile(Path(Name), [&](QIODevice& File) { WriteAll(File, Content); });
        return Path(Name);
    }

private:
    QTemporaryDir FFolder;
};

} // namespace

TEST(SizedPacking, PacksFromThePositionToTheEnd)
{
    QByteArray Content;
    for (int Number = 0; Number < 50'000; ++Number)
        Content += QByteArray::number(Number * 7919);
    QBuffer Source(&Content), Target;
    Source.open(QIODevice::ReadOnly);
    Source.seek(1000);
    Target.open(QIODevice::WriteOnly);
    Target.write("before");
    CompressStreamSized(Source, Target);
    EXPECT_EQ(UnpackedByQt(Target.data().mid(6)), Content.mid(1000));
    EXPECT_EQ(Unpacked(Target.data().mid(6)), Content.mid(1000));
}

TEST(SizedPacking, RefusesDamagedData)
{
    EXPECT_EQ(Unpacked(Int32(3) + ZlibOfAbc), "abc");
    EXPECT_EQ(Unpacked(Int32(0) + ZlibOfNothing), "");
    QByteArray Changed = ZlibOfAbc;
    Changed[8] = 'B';
    for (const QByteArray& Packed :
         {QByteArray(), QByteArray("\3\0", 2), Int32(4) + ZlibOfAbc, Int32(2) + ZlibOfAbc,
          Int32(-1) + ZlibOfAbc, Int32(3) + ZlibOfAbc.chopped(1), Int32(3) + Changed})
        EXPECT_THROW(Unpacked(Packed), EPackedData) << Packed.toHex().constData();
}

TEST(SizedPacking, TextsAreStringValuesInside)
{
    const QString Short(255, u'Я'), Long(256, u'Я');
    EXPECT_EQ(UnpackedByQt(CompressString(Short)), "\x06\xFF" + QByteArray(255, '\xDF'));
    EXPECT_EQ(UnpackedByQt(CompressString(Long)),
              QByteArray("\x0C\x00\x01\x00\x00", 5) + QByteArray(256, '\xDF'));
    EXPECT_EQ(DecompressString(CompressString(Short)), Short);
    EXPECT_EQ(DecompressString(CompressString(Long)), Long);
    EXPECT_REFUSAL(DecompressString(Int32(3) + ZlibOfAbc), "Incorrect value"); // they hold no string
}

TEST(SizedPacking, ListsKeepTheirLines)
{
    for (const QStringList& Lines : {QStringList{}, {"ред"}, {"a", "", "б"}, {"a", ""}}) {
        QBuffer Stream;
        Stream.open(QIODevice::ReadWrite);
        Stream.write(QByteArray(1000, 'x'));
        StringsToCompressedStream(Stream, Lines);
        EXPECT_EQ(Stream.pos(), 0);
        EXPECT_LT(Stream.size(), 100);
        EXPECT_EQ(CompressedStreamToStrings(Stream), Lines);
    }
}

TEST_F(FilePacks, HoldFilesOneBehindTheOther)
{
    const QString Pack = Write("pack", Int32(2) + Int32(5) + "a.xml" + Int32(3) + ZlibOfAbc + Int32(1) +
                                           "\xDF" + Int32(2) + ZlibOfXy);
    QDir(Path("")).mkdir("out");
    UnpackFiles(Pack, Path("out"));
    EXPECT_EQ(ReadFile(Path("out/a.xml")), "abc");
    EXPECT_EQ(ReadFile(Path("out/Я")), "xy");

    PackFiles({Path("out/a.xml"), Path("out/Я")}, Path("again"));
    EXPECT_TRUE(ReadFile(Path("again")).startsWith(Int32(2) + Int32(5) + "a.xml" + Int32(3) + "\x78"));
    QFile::remove(Path("out/a.xml"));
    UnpackFiles(Path("again"), Path("out/"));
    EXPECT_EQ(ReadFile(Path("out/a.xml")), "abc");

    PackSingleFile(Path("out/a.xml"), Path("single"), TCompressionLevel::None);
    EXPECT_EQ(ReadFile(Path("single")), Int32(5) + "a.xml" + Int32(3) + ZlibOfAbc);
    UnpackSingleFile(Path("single"), Path("b.xml"));
    EXPECT_EQ(ReadFile(Path("b.xml")), "abc");
    EXPECT_EQ(LoadPackedTextFile(Path("single"), true), QStringList{"abc"});
    EXPECT_FALSE(QFile::exists(Path("single.xml")));
}

TEST_F(FilePacks, WithoutFilesCreateNothing)
{
    PackFiles({}, Path("pack"));
    EXPECT_FALSE(QFile::exists(Path("pack")));
    QDir(Path("")).mkdir("out");
    for (const int Count : {0, -1})
        UnpackFiles(Write("pack", Int32(Count) + Int32(1) + "a" + Int32(3) + ZlibOfAbc), Path("out"));
    EXPECT_TRUE(QDir(Path("out")).isEmpty());
}

TEST_F(FilePacks, WriteNothingOutsideTheFolder)
{
    QDir(Path("")).mkdir("out");
    const QByteArray Absolute = Path("evil").toUtf8();
    for (const QByteArray& Name : {QByteArray("../evil"), QByteArray("..\\evil"), QByteArray("C:evil"),
                                   QByteArray(".."), QByteArray(), Absolute}) {
        const QString Pack = Write("pack", TUpdateServer::Pack({{Name, "abc"}}));
        EXPECT_THROW(UnpackFiles(Pack, Path("out")), EError) << Name.constData();
    }
    EXPECT_THROW(UnpackFiles(Write("pack", Int32(1) + "\xFF\xFF\xFF\x7F"
                                                      "a"),
                             Path("out")),
                 EPackedData);
    EXPECT_EQ(QDir(Path("")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList({"out", "pack"}));
    EXPECT_TRUE(QDir(Path("out")).isEmpty());
}

TEST(PackedFromOutside, HasAnUpperLimit)
{
    try {
        Unpacked(QByteArray::fromHex("00000020") + qCompress(QByteArray(1000, 0)).mid(4));
        ADD_FAILURE() << "512 MB were taken on";
    } catch (const EError& Error) {
        EXPECT_TRUE(Error.Message().contains("128 MB"));
    }
}
