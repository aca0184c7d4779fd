#pragma once

#include <QHash>
#include <QString>

class TGrid;

// What the mouse shows over the titles of columns, by their fields.
void SetTitleHints(TGrid& Grid, const QHash<QString, QString>& Hints);
