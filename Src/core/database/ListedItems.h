#pragma once

#include <QStringList>

// Joins items to texts for statements with SP_LISTED, which takes them apart again. Each text is as long as a
// parameter may be.
QStringList ListItems(const QStringList& Items);
QStringList ListItems(const QList<int>& Numbers);

// An SQL expression for the number that an item is; null when it is none.
QString NumberFrom(const QString& Column);
