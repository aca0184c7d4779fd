#pragma once

#include "Platform/values/Errors.h"

#include <QDate>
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

// The kind for a property or a field of that type; an enumeration is edited by its number.
TDVEditDataType EditTypeOf(QMetaType Type);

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

// Raises for a character that the database could only keep as a question mark.
void CheckStorable(const QString& Text);

// Single values, for whoever takes a text apart himself. A day may be typed as 5.3.26, 05.03.2026, 050326,
// 05032026 or 2026-03-05, an hour as 8:05, 8:05:30 or 0805. A number has a point or a comma as decimal sign;
// what is none raises, unless Ok takes the answer.
QDate TextToDate(const QString& Text);
QTime TextToTime(const QString& Text);
double TextToFloat(const QString& Text, bool* Ok = nullptr);

// The four operations with parentheses, point or comma as decimal sign.
double CalcExpression(const QString& Text);
