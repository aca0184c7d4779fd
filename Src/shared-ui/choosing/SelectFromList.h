#pragma once

#include <QStringList>

// Lets the user pick one of a few items, in letters large
// enough for a finger. Answers its index, -1 when he gave up.
int SelectFromList(const QString& Caption, const QStringList& Items);
