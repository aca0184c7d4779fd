#pragma once

#include "Platform/settings/Secret.h"
#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QVariant>

// A value of the same type that differs from this one.
inline QVariant AnotherValue(const QVariant& Value)
{
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return Value.value<Currency>() + Currency::FromUnits(12500);
    if (Value.metaType() == QMetaType::fromType<TSecret>())
        return QVariant::fromValue(TSecret("парола-7"));
    switch (Value.typeId()) {
    case QMetaType::Bool:
        return !Value.toBool();
    case QMetaType::Int:
        return Value.toInt() + 7;
    case QMetaType::LongLong:
        return Value.toLongLong() + 7;
    case QMetaType::Double:
        return Value.toDouble() + 0.25;
    case QMetaType::QDate:
        return QDate(2026, 2, 28);
    case QMetaType::QTime:
        return QTime(13, 45);
    case QMetaType::QDateTime:
        return QDateTime(QDate(2026, 2, 28), QTime(13, 45));
    default:
        return Value == "щ" ? "ъ" : "щ";
    }
}
