#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"

// One column of a list, found once and read for many rows.
class TColumnReader {
public:
    TColumnReader(const IDataView& List, const QString& Name)
        : FList(List), FName(Name), FField(FindFieldDef(List.FieldDefs(), Name))
    {}

    EPropKind Kind() const { return FField < 0 ? EPropKind::None : FList.FieldDefs()[FField].Kind; }

    // Unassigned for a name that is no column and that the list doesn't know either.
    TValue Read(int Row) const
    {
        if (FField >= 0)
            return FList.ReadValue(Row, FField);
        const QVariant Value = FList.GetValue(Row, FName);
        return Value.isNull() ? TValue() : TValue(Value);
    }

private:
    const IDataView& FList;
    QString FName;
    int FField;
};
