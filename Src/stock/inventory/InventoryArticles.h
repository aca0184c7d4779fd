#pragma once

#include "Platform/db/Query.h"
#include "Src/stock/counting/ArticleCount.h"

// Ways to choose the articles of a full inventory. Each answers rows of ID, CYR_NAME, ARTICLE_GROUP_NAME,
// NZOK_CODE and BARCODE1; none offers what the chain has locked.

struct TInventoryCriteria {
    TCountedStore Store = csAll;
    QStringList Shelves = {}; // the shelves' IDs; empty for all
    QStringList Groups = {};
    bool WithoutStockToo = false;
    bool InactiveToo = true;
};

std::unique_ptr<TQuery> ArticlesToCount(const TInventoryCriteria& Criteria);

// Finds an article by its number, a barcode, the fund's code or its name. Raises the reason when there is
// nothing to count.
std::unique_ptr<TQuery> ArticleToCount(const QString& Text, TCountedStore Store);

// Lets the user choose from a list. Null when he gave up.
std::unique_ptr<TQuery> SelectArticleToCount(TCountedStore Store, QWidget* Owner);

// Articles that were in stock when another inventory began and still are, but were not counted in it. Raises
// when there is no protocol with this number.
std::unique_ptr<TQuery> ArticlesLeftOutOf(int ProtocolNo, TCountedStore Store);
