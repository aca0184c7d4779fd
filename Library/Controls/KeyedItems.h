#pragma once

#include <QString>

#include <vector>

// The items of a combo or a list, each with the number that is stored for it.
struct TKeyItem {
    QString Text;
    int Key;
};

using TKeyItems = std::vector<TKeyItem>;
