#pragma once

#include <QStringList>

#include <vector>

// Goods that shall be ordered: an article of ours, or a supplier's code.
struct TWanted {
    int ArticleID = 0;
    QString Code = {};
    int Quantity = 1;
    int Order = -1; // the number of the order among several, from 0 on; -1 for the shown one
    int TargetAction = 0;
    QString NZOKCode = {}; // used when the supplier's code isn't known
};
