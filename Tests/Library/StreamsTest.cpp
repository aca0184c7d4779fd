#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Library/values/Value.h"
#include "Platform/values/CodePages.h"

#include <gtest/gtest.h>

namespace {

QByteArray Written(const std::function<void(TDVBinWriter&)>& Write)
{
    QBuffer Stream;
    Stream.open(QIODevice::WriteOnly);
    TDVBinWriter Writer(&Stream);
    Write(Writer);
    return Stream.data();
}

// A reader on bytes given in hexadecimal.
class TBytes {
public:
    explicit TBytes(QByteArray Bytes) : Reader(&FStream)
    {
        FStream.setData(Bytes);
        FStream.open(QIODevice::ReadOnly);
    }
    explicit TBytes(const char* Hex) : TBytes(QByteArray::fromHex(Hex)) {}
    qint64 Place() const { return FStream.pos(); }

private:
    QBuffer FStream;

public:
    TDVBinReader Reader;
};

void TestMidnights(const char* Zone)
{
    const QByteArray Before = qgetenv("TZ");
    qputenv("TZ", Zone);
    tzset();
    for (QDate Date : {QDate(1991, 3, 31), QDate(1996, 3, 31), QDate(1899, 12, 1), QDate(2024, 2, 29)}) {
        TBytes Bytes(Written([&](TDVBinWriter& Writer) {
            Writer.WriteVariant(Date);
            Writer.WriteDate(Date);
        }));
        EXPECT_EQ(Bytes.Reader.ReadVariant(), QVariant(Date)) << Zone;
        EXPECT_EQ(Bytes.Reader.ReadDate().date(), Date) << Zone;
    }
    Before.isNull() ? qunsetenv("TZ") : qputenv("TZ", Before);
    tzset();
}

} // namespace

TEST(TypedStream, WritesTheseBytes)
{
    const QString Long(256, 'x');
    const struct {
        std::function<void(TDVBinWriter&)> Write;
        const char* Bytes;
    } Cases[] = {
        {[](auto& W) { W.WriteInteger(127); }, "02 7F"},
        {[](auto& W) { W.WriteInteger(128); }, "03 80 00"},
        {[](auto& W) { W.WriteInteger(-32769); }, "04 FF 7F FF FF"},
        {[](auto& W) { W.WriteInt64(5); }, "02 05"},
        {[](auto& W) { W.WriteInt64(2147483648); }, "13 00 00 00 80 00 00 00 00"},
        {[](auto& W) { W.WriteFloat(1); }, "05 00 00 00 00 00 00 00 80 FF 3F"},
        {[](auto& W) { W.WriteFloat(-0.1); }, "05 00 D0 CC CC CC CC CC CC FB BF"},
        {[](auto& W) { W.WriteFloat(0); }, "05 00 00 00 00 00 00 00 00 00 00"},
        {[](auto& W) { W.WriteSingle(1.5F); }, "0F 00 00 C0 3F"},
        {[](auto& W) { W.WriteCurrency(Currency(1.5)); }, "10 98 3A 00 00 00 00 00 00"},
        {[](auto& W) { W.WriteDate(QDateTime(QDate(1900, 1, 1), QTime(12, 0))); },
         "11 00 00 00 00 00 00 04 40"},
        {[](auto& W) { W.WriteDate(QDate()); }, "11 00 00 00 00 00 00 00 00"},
        {[](auto& W) { W.WriteString(""); }, "06 00"},
        {[](auto& W) { W.WriteString("Ая"); }, "06 02 C0 FF"},
        {[](auto& W) { W.WriteChar(u'Б'); }, "06 01 C1"},
        {[](auto& W) { W.WriteWideString("Ая"); }, "12 02 00 00 00 10 04 4F 04"},
        {[](auto& W) { W.WriteIdent("TRUE"); }, "09"},
        {[](auto& W) { W.WriteIdent("null"); }, "00"},
        {[](auto& W) { W.WriteIdent("Name"); }, "07 04 4E 61 6D 65"},
        {[](auto& W) { W.WriteBinary("\x01\x02"); }, "0B 02 02 01 02"},
        {[](auto& W) { W.WriteBoolean(false); }, "08"},
        {[](auto& W) { W.WriteVariant(QVariant()); }, "00"},
        {[](auto& W) { W.WriteVariant(Unassigned()); }, "0D"},
        {[](auto& W) { W.WriteVariant(QDate()); }, "00"},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(Written(Case.Write).toHex(' ').toUpper(), QByteArray(Case.Bytes));
    EXPECT_EQ(Written([&](auto& W) { W.WriteString(Long.left(255)); }).left(3), QByteArray("\x06\xFFx"));
    EXPECT_EQ(Written([&](auto& W) { W.WriteString(Long); }).left(6), QByteArray("\x0C\x00\x01\x00\x00x", 6));

    EXPECT_EQ(Written([](auto& W) { EXPECT_REFUSAL(W.WriteVariant(5U), "Unsupported variant type"); }), "");
    EXPECT_THROW(TDVBinWriter(nullptr), EAssertion);
}

TEST(TypedStream, GivesEveryVariantBack)
{
    const QVariantList Values{QVariant(),
                              Unassigned(),
                              -40000,
                              qint64(-1) << 40,
                              0.1,
                              -1.7976931348623157e308,
                              5e-324,
                              Currency(-12.3456),
                              QDate(1875, 3, 16),
                              QDateTime(QDate(2024, 2, 29), QTime(23, 59, 59, 999)),
                              QDateTime(QDate(1875, 3, 16), QTime(6, 0)),
                              true,
                              false,
                              "",
                              QString(70000, u'ж')};
    TBytes Bytes(Written([&](TDVBinWriter& Writer) {
        for (const QVariant& Value : Values)
            Writer.WriteVariant(Value);
        Writer.WriteVariant(0.1F);
    }));
    for (const QVariant& Value : Values)
        EXPECT_EQ(Bytes.Reader.ReadVariant(), Value) << Value.typeName();
    EXPECT_EQ(Bytes.Reader.ReadVariant(), QVariant(double(0.1F)));
    EXPECT_THROW(Bytes.Reader.ReadVariant(), EInvalidValue);

    TestMidnights("Europe/Sofia");
    TestMidnights("UTC");
}

TEST(TypedStream, ReadsAnIntegerAsAnyNumber)
{
    TBytes Bytes("0203 0203 0203 0203 0203 030001 02FF 0B020141");
    EXPECT_EQ(Bytes.Reader.ReadFloat(), 3.0);
    EXPECT_EQ(Bytes.Reader.ReadSingle(), 3.0F);
    EXPECT_EQ(Bytes.Reader.ReadCurrency(), Currency(3));
    EXPECT_EQ(Bytes.Reader.ReadDate().date(), QDate(1900, 1, 2));
    EXPECT_EQ(Bytes.Reader.ReadInt64(), 3);
    EXPECT_EQ(Bytes.Reader.ReadInteger(), 256);
    EXPECT_EQ(Bytes.Reader.ReadInteger(), -1);
    EXPECT_EQ(Bytes.Reader.ReadBinary(), "A");

    // A number with more digits than a double can hold is read as the nearest double.
    EXPECT_EQ(TBytes("05 CDCCCCCCCCCCCCCC FB3F").Reader.ReadFloat(), 0.1);
}

TEST(TypedStream, RefusesWhatItDoesNotHold)
{
    using TRead = std::function<void(TDVBinReader&)>;
    const std::pair<const char*, TRead> Cases[] = {
        {"0D", [](auto& R) { R.ReadInteger(); }},
        {"06024142", [](auto& R) { R.ReadChar(); }},
        {"0203", [](auto& R) { R.ReadString(); }},
        {"0C FFFFFFFF 4142", [](auto& R) { R.ReadString(); }},
        {"12 FFFFFF7F 4142", [](auto& R) { R.ReadWideString(); }},
        {"0B 04FFFFFF7F 41", [](auto& R) { R.ReadBinary(); }},
        {"0B 02FF 41", [](auto& R) { R.ReadBinary(); }},
        {"11 000000000000F07F", [](auto& R) { R.ReadDate(); }},
        {"04 FFFFFF7F", [](auto& R) { R.ReadDate(); }},
    };
    for (const auto& [Hex, Read] : Cases) {
        TBytes Bytes(Hex);
        EXPECT_THROW(Read(Bytes.Reader), EInvalidValue) << Hex;
    }
    EXPECT_THROW(TBytes("05").Reader.ReadIdent(), EInvalidIdentified);

    TBytes Unknown("0E");
    EXPECT_THROW(Unknown.Reader.ReadVariant(), EInvalidValue);
    EXPECT_EQ(Unknown.Place(), 0);

    TBytes Other("04 01000000");
    EXPECT_FALSE(Other.Reader.ReadBoolean());
    EXPECT_EQ(Other.Place(), 1);

    const QByteArray Whole = Written([](TDVBinWriter& Writer) {
        Writer.WriteInt64(1LL << 40);
        Writer.WriteFloat(1.5);
        Writer.WriteString(QString(300, 'x'));
        Writer.WriteBinary("abc");
    });
    for (qsizetype Length = 0; Length < Whole.size(); ++Length) {
        TBytes Cut(Whole.left(Length));
        EXPECT_THROW(
            {
                Cut.Reader.ReadInt64();
                Cut.Reader.ReadFloat();
                Cut.Reader.ReadString();
                Cut.Reader.ReadBinary();
            },
            EInvalidValue)
            << Length;
    }
}

TEST(TypedStream, KeepsBytesOfATextStream)
{
    QByteArray All;
    for (int Code = 0; Code < 300; ++Code)
        All += static_cast<char>(Code);
    QBuffer Text(&All);
    TBytes Bytes(Written([&](TDVBinWriter& Writer) { Writer.WriteStringStream(Text); }));
    EXPECT_EQ(Bytes.Reader.ReadStringStream()->readAll(), All);
}
