#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/data/DataSet.h"

// The object on which a view of the list stands, however that is sorted; null when it shows none.
template <typename T>
T* CurrentObject(const TObjectList<T>& List, const TDataSet& View)
{
    for (int Row = 0; Row < List.Count(); ++Row)
        if (List.RowId(Row) == View.Bookmark())
            return &List[Row];
    return nullptr;
}

// Shows what was done to the objects, and stays on the current one.
inline void RefreshInPlace(TDataSet& View)
{
    const TDataSet::TBookmark Current = View.Bookmark();
    View.Refresh();
    View.GoTo(Current);
}
