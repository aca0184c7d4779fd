#pragma once

#include "Platform/settings/Settings.h"

#include <QMetaProperty>

// How the kinds of properties look in a store.
enum class TPropertyKind {
    Ordinal, // whole numbers, truth values, enumerations
    Float,   // doubles, money, dates as days since 30.12.1899
    Text,
    Set,    // [fsBold,fsItalic]
    Secret, // encrypted
    Object,
    Other // can't be stored
};

TPropertyKind KindOf(const QMetaProperty& Property);

// Each is only for properties of the kind in its name.
double PropertyToFloat(const QVariant& Value);
QString PropertyToText(const QMetaProperty& Property, const QVariant& Value);

// The value for the property, invalid when what is stored makes no sense for it.
QVariant StoredToProperty(const QMetaProperty& Property, const QVariant& Stored);
