#pragma once

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"

#include <QAbstractItemDelegate>

// Helps where the user types one cell of each row: Enter posts the row and goes to the same cell of the next
// one, instead of the next cell that can be edited. A list that posts another value than was typed says so by
// IsTaken: then the row stays the current one, for what the user types instead.
inline void DownOnEnter(TGrid& Grid, const std::function<bool()>& IsTaken = {})
{
    struct TPlace {
        QString Field;
        int Row, Count;
    };
    const auto Typed = std::make_shared<TPlace>();
    const QAbstractItemDelegate* Delegate = Grid.itemDelegate();
    QObject::connect(Delegate, &QAbstractItemDelegate::commitData, &Grid, [&Grid, Typed] {
        *Typed = {Grid.CurrentField(), Grid.DataSet()->Row(), Grid.DataSet()->KnownRows()};
    });
    QObject::connect(Delegate, &QAbstractItemDelegate::closeEditor, &Grid,
                     [&Grid, Typed, IsTaken](QWidget*, QAbstractItemDelegate::EndEditHint Hint) {
                         const TPlace Place = *Typed;
                         TDataSet& Rows = *Grid.DataSet();
                         const bool IsRefused = // the cell's text, or the row behind its last cell
                             Place.Field == Grid.CurrentField() &&
                             (Grid.indexWidget(Grid.currentIndex()) || Rows.IsEditing());
                         if (Hint != QAbstractItemDelegate::SubmitModelCache || IsRefused ||
                             !Grid.CommitEntry())
                             return;
                         Grid.SetCurrentField(Place.Field);
                         Guarded([&] {
                             Rows.CheckBrowse();
                             if (IsTaken && !IsTaken())
                                 return;
                             // A sorted or filtered list may have given the row's place to the next one.
                             const bool HasLeft = Rows.Row() > Place.Row || Rows.KnownRows() < Place.Count;
                             Rows.MoveTo(Place.Row + (HasLeft ? 0 : 1)); // a long list is read on
                         });
                     });
}
