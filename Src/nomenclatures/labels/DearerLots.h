#pragma once

#include "Platform/values/Currency.h"

#include <QStringList>

// Finds articles whose labels name a lower price than the counter takes, since a dearer lot is left.
//
//     TDearerLots Dearer;
//     for (...)
//         Dearer.Compare(ArticleID, PriceOnTheLabel);
//     Printer.Print();
//     Dearer.Tell(); // once for all labels
class TDearerLots {
public:
    void Compare(int ArticleID, Currency OnLabel);
    void Tell() const;

private:
    QStringList FArticles;
};
