#pragma once

#include <QStringList>

// What SP_LISTED takes apart again in a statement: each text holds as many items as a parameter may be long.
QStringList ListItems(const QStringList& Items);
QStringList ListItems(const QList<int>& Numbers);
