#include "Library/settings/StoredKinds.h"

#include "Library/streams/Numbers.h"
#include "Platform/settings/Secret.h"
#include "Platform/values/Currency.h"
#include "Platform/values/LocalDateTime.h"

#include <QMetaEnum>

namespace {

QVariant FromOrdinal(const QMetaProperty& Property, const QVariant& Stored)
{
    const std::optional<int> Number = StoredInteger(Stored);
    if (!Number || (Property.isEnumType() && !Property.enumerator().valueToKey(*Number)))
        return {};
    return Property.typeId() == QMetaType::Bool ? QVariant(*Number != 0) : QVariant(*Number);
}

QVariant FromFloat(const QMetaProperty& Property, const QVariant& Stored)
{
    const std::optional<double> Number = StoredFloat(Stored);
    QDate Date;
    QTime Time;
    if (!Number)
        return {};
    switch (Property.typeId()) {
    case QMetaType::QDate:
        return FromDayNumber(*Number, Date, Time) ? Date : QVariant();
    case QMetaType::QTime:
        return FromDayNumber(*Number, Date, Time) ? Time : QVariant();
    case QMetaType::QDateTime:
        return FromDayNumber(*Number, Date, Time) ? LocalDateTime(Date, Time) : QVariant();
    default:
        return *Number;
    }
}

QVariant FromSet(const QMetaProperty& Property, const QString& Text)
{
    if (!Text.startsWith('[') || !Text.endsWith(']'))
        return {};
    bool Ok = true;
    const QByteArray Members = Text.mid(1, Text.size() - 2).replace(',', '|').toLatin1();
    const int Value = Members.isEmpty() ? 0 : Property.enumerator().keysToValue(Members, &Ok);
    return Ok ? Value : QVariant();
}

} // namespace

TPropertyKind KindOf(const QMetaProperty& Property)
{
    if (Property.isFlagType())
        return TPropertyKind::Set;
    if (Property.metaType().flags() & QMetaType::IsEnumeration)
        return TPropertyKind::Ordinal;
    if (Property.metaType().flags() & QMetaType::PointerToQObject)
        return TPropertyKind::Object;
    if (Property.metaType() == QMetaType::fromType<Currency>())
        return TPropertyKind::Float;
    if (Property.metaType() == QMetaType::fromType<TSecret>())
        return TPropertyKind::Secret;
    switch (Property.typeId()) {
    case QMetaType::Int:
    case QMetaType::Bool:
        return TPropertyKind::Ordinal;
    case QMetaType::Double:
    case QMetaType::QDate:
    case QMetaType::QTime:
    case QMetaType::QDateTime:
        return TPropertyKind::Float;
    case QMetaType::QString:
        return TPropertyKind::Text;
    default:
        return TPropertyKind::Other;
    }
}

double PropertyToFloat(const QVariant& Value)
{
    switch (Value.typeId()) {
    case QMetaType::QDate:
        return ToDayNumber(Value.toDate(), {});
    case QMetaType::QTime:
        return Value.toTime().msecsSinceStartOfDay() / 86400000.0;
    case QMetaType::QDateTime:
        return ToDayNumber(Value.toDateTime().date(), Value.toDateTime().time());
    default:
        return Value.toDouble();
    }
}

QString PropertyToText(const QMetaProperty& Property, const QVariant& Value)
{
    switch (KindOf(Property)) {
    case TPropertyKind::Set:
        return '[' + QString::fromLatin1(Property.enumerator().valueToKeys(Value.toInt())).replace('|', ',') +
               ']';
    case TPropertyKind::Secret:
        return Value.value<TSecret>().ToStored();
    default:
        return Value.toString();
    }
}

QVariant StoredToProperty(const QMetaProperty& Property, const QVariant& Stored)
{
    const std::optional<QString> Text = StoredText(Stored);
    TSecret Secret;
    switch (KindOf(Property)) {
    case TPropertyKind::Ordinal:
        return FromOrdinal(Property, Stored);
    case TPropertyKind::Float:
        return FromFloat(Property, Stored);
    case TPropertyKind::Text:
        return Text ? QVariant(*Text) : QVariant();
    case TPropertyKind::Set:
        return Text ? FromSet(Property, *Text) : QVariant();
    case TPropertyKind::Secret:
        return Text && TSecret::FromStored(*Text, Secret) ? QVariant::fromValue(Secret) : QVariant();
    default:
        return {};
    }
}
