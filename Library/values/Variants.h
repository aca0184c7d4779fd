#pragma once

#include "Platform/values/Currency.h"

#include <QVariant>

// A field or control value as a plain number. Null gives the default, a text is read as a number and fails
// with EConvertError when it is none, an unassigned value is 0.
int VarToIntDef(const QVariant& Value, int Default);
qint64 VarToInt64Def(const QVariant& Value, qint64 Default);
double VarToFloatDef(const QVariant& Value, double Default);
Currency VarToCurrDef(const QVariant& Value, Currency Default);

// These read what was typed or stored as text and may be anything. "True" and "False" count as 1 and 0. Null
// and a text that is no such number give the default.
int VarAsIntDef(const QVariant& Value, int Default);
double VarAsFloatDef(const QVariant& Value, double Default);

inline QVariant IfThenVar(bool Condition, const QVariant& A, const QVariant& B)
{
    return Condition ? A : B;
}

enum TVariantRelation : uchar { vrEqual, vrLess, vrGreater, vrNotComparable };

// Two values, or two lists element by element, where the shorter list of equal beginnings is the lesser.
TVariantRelation CompareVariants(const QVariant& A, const QVariant& B);
TVariantRelation CompareVariantArrays(const QVariant& A, const QVariant& B);
inline bool VariantsEqual(const QVariant& A, const QVariant& B)
{
    return CompareVariants(A, B) == vrEqual;
}
