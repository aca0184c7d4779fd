#pragma once

#include "Platform/data/FieldDef.h"

#include <QVariant>

#include <vector>

class TTransaction;

// A column of a result as the server lays it out in a row's buffer, and how its bytes become a value.
struct TColumn {
    TFieldDef Field;
    int Type = 0; // the server's type code, without the null flag
    int SubType = 0;
    bool IsBytes = false; // a text column that holds none: CHARACTER SET OCTETS
    int Scale = 0;
    unsigned Length = 0;
    unsigned Offset = 0;
    unsigned NullOffset = 0;

    bool IsText() const;
    TFieldType FieldType() const;
    QVariant Decode(const char* Data, unsigned Size, TTransaction& Transaction) const;
};

using TColumns = std::vector<TColumn>;
