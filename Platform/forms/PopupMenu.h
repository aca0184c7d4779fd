#pragma once

#include <QMenu>

// A menu that is filled anew each time it opens. It outlives what is chosen in it, which may wait for a device or
// be a whole sale: it goes when its owner makes the next one, or with the owner.
inline QMenu* NewPopupMenu(QWidget* Owner)
{
    static const QString Name = "PopupMenu";
    for (QMenu* Last : Owner->findChildren<QMenu*>(Name, Qt::FindDirectChildrenOnly))
        Last->deleteLater();
    auto* Menu = new QMenu(Owner);
    Menu->setObjectName(Name);
    return Menu;
}
