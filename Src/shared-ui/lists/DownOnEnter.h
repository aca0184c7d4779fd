#pragma once

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"

#include <QAbstractItemDelegate>

// Helps where the user types one cell of each row: Enter posts the row and goes to the same cell of the next
// one, instead of the next cell that can be edited.
inline void DownOnEnter(TGrid& Grid)
{
    const auto Typed = std::make_shared<QString>();
    const QAbstractItemDelegate* Delegate = Grid.itemDelegate();
    QObject::connect(Delegate, &QAbstractItemDelegate::commitData, &Grid,
                     [&Grid, Typed] { *Typed = Grid.CurrentField(); });
    QObject::connect(Delegate, &QAbstractItemDelegate::closeEditor, &Grid,
                     [&Grid, Typed](QWidget*, QAbstractItemDelegate::EndEditHint Hint) {
                         const QString Field = *Typed;
                         const bool IsRefused = // the cell's text, or the row behind its last cell
                             Field == Grid.CurrentField() &&
                             (Grid.indexWidget(Grid.currentIndex()) || Grid.DataSet()->IsEditing());
                         if (Hint != QAbstractItemDelegate::SubmitModelCache || IsRefused ||
                             !Grid.CommitEntry())
                             return;
                         Grid.SetCurrentField(Field);
                         Guarded([&] { Grid.DataSet()->Next(); });
                     });
}
