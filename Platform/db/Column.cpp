#include "Platform/db/Column.h"

#include "Platform/db/Database.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Currency.h"
#include "Platform/values/LocalDateTime.h"

#include <cmath>

namespace {

template <typename T>
T Read(const char* Data)
{
    T Value;
    memcpy(&Value, Data, sizeof Value);
    return Value;
}

QDate ToDate(ISC_DATE Days)
{
    constexpr qint64 FirstDay = 2400001; // the server counts from 17 November 1858
    return QDate::fromJulianDay(Days + FirstDay);
}

QTime ToTime(ISC_TIME Ticks)
{
    return QTime::fromMSecsSinceStartOfDay(static_cast<int>(Ticks / 10)); // ticks of 1/10000 s
}

QVariant Scaled(qint64 Value, int Scale)
{
    static constexpr qint64 Powers[] = {10000, 1000, 100, 10, 1};
    if (Scale >= -4)
        return Currency::FromUnits(Value * Powers[-Scale]);
    return static_cast<double>(Value) * std::pow(10.0, Scale);
}

} // namespace

bool TColumn::IsText() const
{
    return Type == SQL_TEXT || Type == SQL_VARYING;
}

TFieldType TColumn::FieldType() const
{
    switch (Type) {
    case SQL_SHORT:
    case SQL_LONG:
    case SQL_INT64:
        if (Scale)
            return Scale >= -4 ? TFieldType::Currency : TFieldType::Float;
        return Type == SQL_INT64 ? TFieldType::LargeInt : TFieldType::Integer;
    case SQL_FLOAT:
    case SQL_DOUBLE:
    case SQL_D_FLOAT:
        return TFieldType::Float;
    case SQL_TYPE_DATE:
        return TFieldType::Date;
    case SQL_TYPE_TIME:
        return TFieldType::Time;
    case SQL_TIMESTAMP:
        return TFieldType::DateTime;
    case SQL_BOOLEAN:
        return TFieldType::Boolean;
    case SQL_BLOB:
        return SubType == 1 ? TFieldType::Memo : TFieldType::Blob;
    default:
        return TFieldType::String;
    }
}

QVariant TColumn::Decode(const char* Data, unsigned Size, TTransaction& Transaction) const
{
    if (IsBytes)
        return QByteArray(Data, Size);
    switch (Type) {
    case SQL_VARYING:
        return FromWin1251(QByteArrayView(Data, Size));
    case SQL_TEXT: {
        while (Size > 0 && Data[Size - 1] == ' ')
            --Size;
        return FromWin1251(QByteArrayView(Data, Size));
    }
    case SQL_SHORT:
        return Scale ? Scaled(Read<qint16>(Data), Scale) : QVariant(static_cast<int>(Read<qint16>(Data)));
    case SQL_LONG:
        return Scale ? Scaled(Read<qint32>(Data), Scale) : QVariant(Read<qint32>(Data));
    case SQL_INT64:
        return Scale ? Scaled(Read<qint64>(Data), Scale) : QVariant(Read<qint64>(Data));
    case SQL_FLOAT:
        return static_cast<double>(Read<float>(Data));
    case SQL_DOUBLE:
    case SQL_D_FLOAT:
        return Read<double>(Data);
    case SQL_TYPE_DATE:
        return ToDate(Read<ISC_DATE>(Data));
    case SQL_TYPE_TIME:
        return ToTime(Read<ISC_TIME>(Data));
    case SQL_TIMESTAMP: {
        const auto Stamp = Read<ISC_TIMESTAMP>(Data);
        return LocalDateTime(ToDate(Stamp.timestamp_date), ToTime(Stamp.timestamp_time));
    }
    case SQL_BOOLEAN:
        return *Data != 0;
    case SQL_BLOB: {
        const QByteArray Bytes = Transaction.ReadBlob(Read<quint64>(Data));
        return SubType == 1 ? QVariant(FromWin1251(Bytes)) : QVariant(Bytes);
    }
    default:
        return {};
    }
}
