#pragma once

#include <QString>

#include <vector>

class TDataSet;

// The items of a combo or a list, each with the number that is stored for it.
struct TKeyItem {
    QString Text;
    int Key;
};

using TKeyItems = std::vector<TKeyItem>;

// The rest of an open list as such items, read from two of its columns.
TKeyItems ReadKeyItems(TDataSet& Rows, const QString& KeyField = "ID", const QString& NameField = "NAME");
