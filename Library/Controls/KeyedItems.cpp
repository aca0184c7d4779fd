#include "Library/Controls/KeyedItems.h"

#include "Platform/data/DataSet.h"

TKeyItems ReadKeyItems(TDataSet& Rows, const QString& KeyField, const QString& NameField)
{
    TKeyItems Items;
    for (; !Rows.IsEof(); Rows.Next())
        Items.push_back({Rows[NameField].AsString(), Rows[KeyField].AsInteger()});
    return Items;
}
