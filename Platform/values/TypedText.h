#pragma once

#include "Platform/values/Errors.h"

#include <QVariant>

// The kinds of value that an edit can hold. The numbers stand in stored window definitions.
enum TDVEditDataType {
    etUnknown,
    etString,
    etInteger,
    etLargeInt,
    etFloat,
    etBoolean,
    etDate,
    etTime,
    etDateTime,
    etVariant
};

// A sum that can't be worked out.
class ECalcError : public EConvertError {
public:
    using EConvertError::EConvertError;
};

// A value as the edit shows it, and the value of what the user typed. Blank text is Null. Numbers and dates
// are written as the locale writes them; a number of floating kind may be a sum to work out: "3*12,50+1".
// Current is the value that the edit held before; a variant keeps its kind.
QString ValueToText(const QVariant& Value, TDVEditDataType Type, const QString& DisplayFormat);
QVariant TextToValue(const QString& Text, TDVEditDataType Type, const QVariant& Current = {});

// The four operations with parentheses, point or comma as decimal sign.
double CalcExpression(const QString& Text);
