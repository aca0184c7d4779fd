#pragma once

#include <QString>
#include <QVariant>

#include <vector>

enum class TFieldType {
    String,
    Integer,
    LargeInt,
    Float,
    Currency,
    Boolean,
    Date,
    Time,
    DateTime,
    Memo,
    Blob
};

// What a data set tells of one of its columns. A name is upper case in query results and compared without
// regard to case everywhere.
struct TFieldDef {
    QString Name;
    TFieldType Type = TFieldType::String;
    int Size = 0; // of a text, in characters; 0 where there is no limit
    bool Required = false;
};

using TFieldDefs = std::vector<TFieldDef>;

// The value as the column keeps it: of the column's type, a longer text cut to its size, an invalid date as null.
// Raises when the value can't be read as that type.
QVariant FitValue(const TFieldDef& Def, const QVariant& Value);
