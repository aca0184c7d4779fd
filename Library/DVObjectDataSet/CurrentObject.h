#pragma once

#include "Library/DVObjectDataSet/ObjectDataSet.h"
#include "Library/DVObjectDataSet/ObjectList.h"

// The object behind a row of a view of the list, however
// the view is sorted; null when the list has dropped it.
template <typename T>
T* ObjectAt(const TObjectList<T>& List, const TObjectDataSet& View, int Row)
{
    return List.Find(View.RowId(Row));
}

// The object behind the current row; null when there is none.
template <typename T>
T* CurrentObject(const TObjectList<T>& List, const TDataSet& View)
{
    return List.Find(View.Bookmark());
}

// Shows what was done to the objects, and stays on the current one.
inline void RefreshInPlace(TDataSet& View)
{
    const TDataSet::TBookmark Current = View.Bookmark();
    View.Refresh();
    View.GoTo(Current);
}
