#pragma once

#include "Src/core/documents/DeliveryKind.h"

#include <QList>
#include <QString>

// Goods of an article can't be moved while an inventory counts it, or while the chain's centre has locked it.

QString WhyArticleIsFrozen(int ArticleID, TDeliveryKind Store = dkFreeSale); // empty when it may be moved
void CheckArticleMayMove(int ArticleID, TDeliveryKind Store = dkFreeSale);   // raises with the same sentence

// Checks the articles of a whole document. The failure names all that have to wait, so that the user finds
// them among the lines.
void CheckArticlesMayMove(const QList<int>& ArticleIDs, TDeliveryKind Store);

// For articles that are delivered or ordered: raises when
// the article's goods were given to another one meanwhile.
void RefuseReplacedArticle(int ArticleID);

inline constexpr char CentrallyLockedText[] =
    "Тази стока е заключена на централно ниво. Всякакви манипулации върху стоката са забранени.";
