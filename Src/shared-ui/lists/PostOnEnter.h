#pragma once

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"

#include <QAbstractItemDelegate>

// Helps where the user types one cell of each row: Enter posts the row and stays in its column, instead of
// going on to the next cell that can be edited.
inline void PostOnEnter(TGrid& Grid)
{
    const auto Typed = std::make_shared<QString>();
    const QAbstractItemDelegate* Delegate = Grid.itemDelegate();
    QObject::connect(Delegate, &QAbstractItemDelegate::commitData, &Grid,
                     [&Grid, Typed] { *Typed = Grid.CurrentField(); });
    QObject::connect(Delegate, &QAbstractItemDelegate::closeEditor, &Grid,
                     [&Grid, Typed](QWidget*, QAbstractItemDelegate::EndEditHint Hint) {
                         const QString Field = *Typed;
                         if (Hint != QAbstractItemDelegate::SubmitModelCache ||
                             Field == Grid.CurrentField() || !Grid.CommitEntry())
                             return;
                         Grid.SetCurrentField(Field);
                         Guarded([&] { Grid.DataSet()->CheckBrowse(); });
                     });
}
