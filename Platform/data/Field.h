#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QVariant>

class TDataSet;
struct TFieldDef;

// One column of the current row: Lines["PRICE"].AsCurrency(), Lines["NAME"] = "Аспирин". A null reads as
// zero, as an empty text or as an invalid date; ask IsNull() where the difference matters.
class TField {
public:
    TField(TDataSet& DataSet, int Index) : FDataSet(&DataSet), FIndex(Index) {}

    const TFieldDef& Def() const;
    int Index() const { return FIndex; }

    QVariant Value() const;
    bool IsNull() const { return Value().isNull(); }
    QString AsString() const { return Value().toString(); }
    int AsInteger() const { return Value().toInt(); }
    qint64 AsInt64() const { return Value().toLongLong(); }
    double AsFloat() const { return Value().toDouble(); }
    Currency AsCurrency() const { return Value().value<Currency>(); }
    QDate AsDate() const { return Value().toDate(); }
    QDateTime AsDateTime() const { return Value().toDateTime(); }
    QByteArray AsBytes() const { return Value().toByteArray(); }
    bool AsBoolean() const; // a flag column holds 'T' or 'F'

    void Set(const QVariant& Value);
    TField& operator=(const QVariant& Value)
    {
        Set(Value);
        return *this;
    }

private:
    TDataSet* FDataSet;
    int FIndex;
};
