#pragma once

#include <QStringList>

#include <vector>

// What shall be ordered: an article of ours, or what a supplier calls it.
struct TWanted {
    int ArticleID = 0;
    QString Code = {};
    int Quantity = 1;
    int Order = -1; // the supplier's first, second ... order; -1: the shown one
    int TargetAction = 0;
    QString NZOKCode = {}; // where the supplier's code isn't known
};
