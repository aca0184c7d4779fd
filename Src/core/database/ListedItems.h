#pragma once

#include <QStringList>

// What SP_LISTED takes apart again in a statement: each text holds as many items as a parameter may be long.
QStringList ListItems(const QStringList& Items);
QStringList ListItems(const QList<int>& Numbers);

// An SQL expression: the number that such a text is, or null.
QString NumberFrom(const QString& Column);
