#pragma once

#include "Platform/db/Query.h"
#include "Src/stock/counting/ArticleCount.h"

// The ways to choose what a full inventory counts. Each answers with rows of ID, CYR_NAME,
// ARTICLE_GROUP_NAME, NZOK_CODE and BARCODE1; none offers what the chain has locked.

struct TInventoryCriteria {
    TCountedStore Store = csAll;
    QStringList Shelves = {}; // IDs; none: all
    QStringList Groups = {};
    bool WithoutStockToo = false;
    bool InactiveToo = true;
};

std::unique_ptr<TQuery> ArticlesToCount(const TInventoryCriteria& Criteria);

// By its number, a barcode, the fund's code or its name. Raises why there is nothing to count.
std::unique_ptr<TQuery> ArticleToCount(const QString& Text, TCountedStore Store);

// From a list; null when the user gave up.
std::unique_ptr<TQuery> SelectArticleToCount(TCountedStore Store, QWidget* Owner);

// What was in stock when that inventory began, is still, and was not counted in it. Raises for an unknown
// one.
std::unique_ptr<TQuery> ArticlesLeftOutOf(int ProtocolNo, TCountedStore Store);
