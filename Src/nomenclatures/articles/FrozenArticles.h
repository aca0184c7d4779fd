#pragma once

#include "Src/core/documents/DeliveryKind.h"

#include <QList>
#include <QString>

// Nobody may move an article while an inventory counts it, or while the chain's centre has locked it.

QString WhyArticleIsFrozen(int ArticleID, TDeliveryKind Store = dkFreeSale); // empty when it may be moved
void CheckArticleMayMove(int ArticleID, TDeliveryKind Store = dkFreeSale);   // raises with that sentence

// The same for the lines of a document, among which the user couldn't tell them: names all that have to wait.
void CheckArticlesMayMove(const QList<int>& ArticleIDs, TDeliveryKind Store);

// For what is to come in, or to be ordered: its goods may have been given to another article meanwhile.
void RefuseReplacedArticle(int ArticleID);

inline constexpr char CentrallyLockedText[] =
    "Тази стока е заключена на централно ниво. Всякакви манипулации върху стоката са забранени.";
