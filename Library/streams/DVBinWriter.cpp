#include "Library/streams/DVBinWriter.h"

#include "Library/streams/DVTags.h"
#include "Library/streams/Numbers.h"
#include "Library/values/Value.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

#include <QtEndian>

#include <bit>

template <typename T>
void TDVBinWriter::WriteNumber(T Value)
{
    const T Bytes = qToLittleEndian(Value);
    Write(QByteArrayView(reinterpret_cast<const char*>(&Bytes), sizeof Bytes));
}

void TDVBinWriter::WriteStr(QByteArrayView Text)
{
    const qsizetype Length = std::min<qsizetype>(Text.size(), 255);
    WriteNumber(static_cast<quint8>(Length));
    Write(Text.first(Length));
}

void TDVBinWriter::WriteBoolean(bool Value)
{
    WriteValue(Value ? dvTrue : dvFalse);
}

void TDVBinWriter::WriteFloat(double Value)
{
    WriteValue(dvExtended);
    const TExtended Bytes = ToExtended(Value);
    Write(QByteArrayView(Bytes.data(), Bytes.size()));
}

void TDVBinWriter::WriteSingle(float Value)
{
    WriteValue(dvSingle);
    WriteNumber(std::bit_cast<quint32>(Value));
}

void TDVBinWriter::WriteCurrency(Currency Value)
{
    WriteValue(dvCurrency);
    WriteNumber(Value.Units());
}

void TDVBinWriter::WriteDate(QDate Date, QTime Time)
{
    WriteValue(dvDate);
    WriteNumber(std::bit_cast<quint64>(ToDayNumber(Date, Time)));
}

void TDVBinWriter::WriteIdent(const QString& Name)
{
    const std::pair<const char*, TDVTag> Words[] = {
        {"False", dvFalse}, {"True", dvTrue}, {"Null", dvNull}, {"nil", dvNil}};
    for (const auto& [Word, Tag] : Words)
        if (Name.compare(QLatin1String(Word), Qt::CaseInsensitive) == 0)
            return WriteValue(Tag);
    WriteValue(dvIdent);
    WriteStr(ToWin1251(Name));
}

void TDVBinWriter::WriteInteger(int Value)
{
    if (Value == static_cast<qint8>(Value)) {
        WriteValue(dvInt8);
        WriteNumber(static_cast<qint8>(Value));
    } else if (Value == static_cast<qint16>(Value)) {
        WriteValue(dvInt16);
        WriteNumber(static_cast<qint16>(Value));
    } else {
        WriteValue(dvInt32);
        WriteNumber(Value);
    }
}

void TDVBinWriter::WriteInt64(qint64 Value)
{
    if (Value == static_cast<int>(Value))
        return WriteInteger(static_cast<int>(Value));
    WriteValue(dvInt64);
    WriteNumber(Value);
}

void TDVBinWriter::WriteVariant(const QVariant& Value)
{
    if (Value.isNull())
        return WriteValue(dvNull);
    if (IsUnassigned(Value))
        return WriteValue(dvNil);
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return WriteCurrency(Value.value<Currency>());
    switch (Value.typeId()) {
    case QMetaType::SChar:
    case QMetaType::Short:
    case QMetaType::Int:
        return WriteInteger(Value.toInt());
    case QMetaType::LongLong:
        return WriteInt64(Value.toLongLong());
    case QMetaType::Float:
        return WriteSingle(Value.toFloat());
    case QMetaType::Double:
        return WriteFloat(Value.toDouble());
    case QMetaType::Bool:
        return WriteBoolean(Value.toBool());
    case QMetaType::QDate:
        return Value.toDate().isValid() ? WriteDate(Value.toDate()) : WriteValue(dvNull);
    case QMetaType::QDateTime:
        return Value.toDateTime().isValid() ? WriteDate(Value.toDateTime()) : WriteValue(dvNull);
    case QMetaType::QString:
        return WriteString(Value.toString());
    default:
        throw EError("Unsupported variant type");
    }
}

void TDVBinWriter::WriteText(QByteArrayView Bytes)
{
    if (Bytes.size() < 256) {
        WriteValue(dvString);
        WriteStr(Bytes);
    } else {
        WriteValue(dvLString);
        WriteNumber(static_cast<quint32>(Bytes.size()));
        Write(Bytes);
    }
}

void TDVBinWriter::WriteString(const QString& Text)
{
    WriteText(ToWin1251(Text));
}
void TDVBinWriter::WriteStringStream(const QBuffer& Text)
{
    WriteText(Text.data());
}

void TDVBinWriter::WriteWideString(const QString& Text)
{
    WriteValue(dvWString);
    WriteNumber(static_cast<quint32>(Text.size()));
    for (QChar Char : Text)
        WriteNumber(Char.unicode());
}

void TDVBinWriter::WriteBinary(QByteArrayView Bytes)
{
    WriteValue(dvBinary);
    WriteInteger(static_cast<int>(Bytes.size()));
    Write(Bytes);
}
