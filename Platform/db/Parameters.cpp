#include "Platform/db/Parameters.h"

#include "Platform/db/Database.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QDateTime>

namespace {

template <typename T>
QByteArray Raw(T Value)
{
    return QByteArray(reinterpret_cast<const char*>(&Value), sizeof Value);
}

// One value as the server reads it; a text's length stands in front of it.
struct TPacked {
    unsigned Type;
    QByteArray Bytes;
    int Scale = 0;
    bool IsNull = false;

    unsigned Length() const { return static_cast<unsigned>(Bytes.size()) - (Type == SQL_VARYING ? 2 : 0); }
};

ISC_DATE FromDate(QDate Date)
{
    return static_cast<ISC_DATE>(Date.toJulianDay() - 2400001);
}

ISC_TIME FromTime(QTime Time)
{
    return static_cast<ISC_TIME>(Time.msecsSinceStartOfDay()) * 10;
}

TPacked PackText(const QByteArray& Bytes)
{
    if (Bytes.size() > 32765)
        throw EError("Текстът е твърде дълъг за това поле.");
    return {SQL_VARYING, Raw(static_cast<unsigned short>(Bytes.size())) + Bytes};
}

TPacked Pack(TTransaction& Transaction, const QVariant& Value, unsigned DescribedType)
{
    const int Kind = Value.typeId();
    if (DescribedType == SQL_BLOB) {
        const QByteArray Bytes =
            Kind == QMetaType::QByteArray ? Value.toByteArray() : ToWin1251(Value.toString());
        return {SQL_BLOB, Raw(Transaction.WriteBlob(Bytes))};
    }
    if (Kind == qMetaTypeId<Currency>())
        return {SQL_INT64, Raw(Value.value<Currency>().Units()), -4};
    switch (Kind) {
    case QMetaType::Bool:
        if (DescribedType == SQL_BOOLEAN)
            return {SQL_BOOLEAN, Raw(Value.toBool())};
        if (DescribedType == SQL_TEXT || DescribedType == SQL_VARYING)
            return PackText(Value.toBool() ? "T" : "F");
        return {SQL_INT64, Raw<qint64>(Value.toBool())};
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::Long:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
        return {SQL_INT64, Raw(Value.toLongLong())};
    case QMetaType::Float:
    case QMetaType::Double:
        return {SQL_DOUBLE, Raw(Value.toDouble())};
    case QMetaType::QDate:
        return {SQL_TYPE_DATE, Raw(FromDate(Value.toDate()))};
    case QMetaType::QTime:
        return {SQL_TYPE_TIME, Raw(FromTime(Value.toTime()))};
    case QMetaType::QDateTime: {
        const QDateTime Moment = Value.toDateTime();
        return {SQL_TIMESTAMP, Raw(ISC_TIMESTAMP{FromDate(Moment.date()), FromTime(Moment.time())})};
    }
    case QMetaType::QByteArray:
        return PackText(Value.toByteArray());
    default:
        Check(Value.canConvert<QString>(), QString("No parameter can hold a ") + Value.typeName());
        return PackText(ToWin1251(Value.toString()));
    }
}

bool IsNull(const QVariant& Value)
{
    if (Value.isNull())
        return true;
    switch (Value.typeId()) {
    case QMetaType::QDate:
        return !Value.toDate().isValid();
    case QMetaType::QTime:
        return !Value.toTime().isValid();
    case QMetaType::QDateTime:
        return !Value.toDateTime().isValid();
    default:
        return false;
    }
}

} // namespace

TParameters::TParameters(TTransaction& Transaction, Fb::IMessageMetadata& Described,
                         const std::vector<QVariant>& Values)
{
    Fb::TStatus Status;
    Fb::TRef<Fb::IMetadataBuilder> Builder(Described.getBuilder(&Status));
    std::vector<TPacked> Packed;
    Packed.reserve(Values.size());
    for (unsigned At = 0; At < Values.size(); ++At) {
        const unsigned Type = Described.getType(&Status, At);
        if (IsNull(Values[At]) || Type == SQL_NULL) {
            Packed.push_back({Type, {}, 0, IsNull(Values[At])});
            continue;
        }
        const TPacked& Value = Packed.emplace_back(Pack(Transaction, Values[At], Type));
        Builder->setType(&Status, At, Value.Type);
        Builder->setLength(&Status, At, Value.Length());
        Builder->setScale(&Status, At, Value.Scale);
    }
    FMetadata.reset(Builder->getMetadata(&Status));
    FData = std::make_unique<char[]>(FMetadata->getMessageLength(&Status));
    for (unsigned At = 0; At < Packed.size(); ++At) {
        const short Null = Packed[At].IsNull ? -1 : 0;
        memcpy(FData.get() + FMetadata->getNullOffset(&Status, At), &Null, sizeof Null);
        memcpy(FData.get() + FMetadata->getOffset(&Status, At), Packed[At].Bytes.constData(),
               Packed[At].Bytes.size());
    }
}
