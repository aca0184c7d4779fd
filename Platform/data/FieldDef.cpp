#include "Platform/data/FieldDef.h"

#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QDateTime>

namespace {

QMetaType TypeOf(TFieldType Type)
{
    switch (Type) {
    case TFieldType::Integer:
        return QMetaType::fromType<int>();
    case TFieldType::LargeInt:
        return QMetaType::fromType<qint64>();
    case TFieldType::Float:
        return QMetaType::fromType<double>();
    case TFieldType::Currency:
        return QMetaType::fromType<Currency>();
    case TFieldType::Boolean:
        return QMetaType::fromType<bool>();
    case TFieldType::Date:
        return QMetaType::fromType<QDate>();
    case TFieldType::Time:
        return QMetaType::fromType<QTime>();
    case TFieldType::DateTime:
        return QMetaType::fromType<QDateTime>();
    case TFieldType::Blob:
        return QMetaType::fromType<QByteArray>();
    default:
        return QMetaType::fromType<QString>();
    }
}

bool IsInvalidDate(TFieldType Type, const QVariant& Value)
{
    return (Type == TFieldType::Date && !Value.toDate().isValid()) ||
           (Type == TFieldType::Time && !Value.toTime().isValid()) ||
           (Type == TFieldType::DateTime && !Value.toDateTime().isValid());
}

} // namespace

QVariant FitValue(const TFieldDef& Def, const QVariant& Value)
{
    if (Value.isNull())
        return {};
    QVariant Result = Value;
    if (const QMetaType Wanted = TypeOf(Def.Type); Result.metaType() != Wanted)
        Check(Result.convert(Wanted), "Incorrect value for field " + Def.Name);
    if (IsInvalidDate(Def.Type, Result))
        return {};
    if (Def.Type == TFieldType::String && Def.Size > 0 && Result.toString().size() > Def.Size)
        Result = Result.toString().left(Def.Size);
    return Result;
}
