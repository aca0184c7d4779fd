#include "Library/streams/DVBinReader.h"

#include "Library/streams/DVTags.h"
#include "Library/streams/Numbers.h"
#include "Library/values/Value.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/LocalDateTime.h"

#include <QtEndian>

#include <bit>

namespace {

void Expect(bool IsRight)
{
    if (!IsRight)
        throw EInvalidValue();
}

} // namespace

template <typename T>
T TDVBinReader::ReadNumber()
{
    return qFromLittleEndian<T>(Read(sizeof(T)).constData());
}

int TDVBinReader::ReadIntegerOf(uchar Tag)
{
    switch (Tag) {
    case dvInt8:
        return ReadNumber<qint8>();
    case dvInt16:
        return ReadNumber<qint16>();
    case dvInt32:
        return ReadNumber<qint32>();
    default:
        throw EInvalidValue();
    }
}

bool TDVBinReader::ReadBoolean()
{
    return ReadValue() == dvTrue;
}

QChar TDVBinReader::ReadChar()
{
    Expect(ReadValue() == dvString);
    Expect(ReadValue() == 1);
    return FromWin1251(Read(1))[0];
}

double TDVBinReader::ReadFloat()
{
    const uchar Tag = ReadValue();
    if (Tag != dvExtended)
        return ReadIntegerOf(Tag);
    TExtended Bytes;
    const QByteArray Stored = Read(Bytes.size());
    std::copy(Stored.begin(), Stored.end(), Bytes.begin());
    return FromExtended(Bytes);
}

float TDVBinReader::ReadSingle()
{
    const uchar Tag = ReadValue();
    return Tag == dvSingle ? std::bit_cast<float>(ReadNumber<quint32>())
                           : static_cast<float>(ReadIntegerOf(Tag));
}

Currency TDVBinReader::ReadCurrency()
{
    const uchar Tag = ReadValue();
    return Tag == dvCurrency ? Currency::FromUnits(ReadNumber<qint64>()) : Currency(ReadIntegerOf(Tag));
}

QDateTime TDVBinReader::ReadDate()
{
    const uchar Tag = ReadValue();
    QDate Date;
    QTime Time;
    Expect(FromDayNumber(Tag == dvDate ? std::bit_cast<double>(ReadNumber<quint64>()) : ReadIntegerOf(Tag),
                         Date, Time));
    return Date.isValid() ? LocalDateTime(Date, Time) : QDateTime();
}

QString TDVBinReader::ReadIdent()
{
    switch (ReadValue() & 0x7F) {
    case dvNull:
        return "Null";
    case dvFalse:
        return "False";
    case dvTrue:
        return "True";
    case dvNil:
        return "nil";
    case dvIdent:
        return FromWin1251(ReadStr());
    default:
        throw EInvalidIdentified();
    }
}

int TDVBinReader::ReadInteger()
{
    return ReadIntegerOf(ReadValue());
}

qint64 TDVBinReader::ReadInt64()
{
    const uchar Tag = ReadValue();
    return Tag == dvInt64 ? ReadNumber<qint64>() : ReadIntegerOf(Tag);
}

QVariant TDVBinReader::ReadVariant()
{
    switch (PeekValue()) {
    case dvNull:
        ReadValue();
        return {};
    case dvNil:
        ReadValue();
        return Unassigned();
    case dvFalse:
    case dvTrue:
        return ReadBoolean();
    case dvIdent:
        return ReadIdent();
    case dvInt8:
    case dvInt16:
    case dvInt32:
        return ReadInteger();
    case dvInt64:
        return ReadInt64();
    case dvExtended:
        return ReadFloat();
    case dvSingle:
        return static_cast<double>(ReadSingle());
    case dvCurrency:
        return ReadCurrency();
    case dvDate: {
        const QDateTime Date = ReadDate();
        if (!Date.isValid())
            return {};
        return Date.date().startOfDay() == Date ? QVariant(Date.date()) : QVariant(Date);
    }
    case dvString:
    case dvLString:
        return ReadString();
    case dvWString:
        return ReadWideString();
    default:
        throw EInvalidValue();
    }
}

QByteArray TDVBinReader::ReadText()
{
    const uchar Tag = ReadValue();
    Expect(Tag == dvString || Tag == dvLString);
    return Tag == dvString ? ReadStr() : Read(ReadNumber<quint32>());
}

QString TDVBinReader::ReadString()
{
    return FromWin1251(ReadText());
}

QString TDVBinReader::ReadWideString()
{
    Expect(ReadValue() == dvWString);
    const QByteArray Bytes = Read(qint64(2) * ReadNumber<quint32>());
    QString Result(Bytes.size() / 2, Qt::Uninitialized);
    qFromLittleEndian<char16_t>(Bytes.constData(), Result.size(), Result.data());
    return Result;
}

std::unique_ptr<QBuffer> TDVBinReader::ReadStringStream()
{
    auto Result = std::make_unique<QBuffer>();
    Result->setData(ReadText());
    Result->open(QIODevice::ReadWrite);
    return Result;
}

QByteArray TDVBinReader::ReadBinary()
{
    Expect(ReadValue() == dvBinary);
    const int Length = ReadInteger();
    Expect(Length >= 0);
    return Read(Length);
}
