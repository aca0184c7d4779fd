#pragma once

#include <QString>

// Nobody may move an article while an inventory counts it, or while the chain's centre has locked it. The
// store is a DEL_TYPE_ID; a type of sale takes from the store of the same number.

QString WhyArticleIsFrozen(int ArticleID, int DeliveryType = 1); // empty when it may be moved
void CheckArticleMayMove(int ArticleID, int DeliveryType = 1);   // raises with that sentence

// For what is to come in, or to be ordered: its goods may have been given to another article meanwhile.
void RefuseReplacedArticle(int ArticleID);

inline constexpr char CentrallyLockedText[] =
    "Тази стока е заключена на централно ниво. Всякакви манипулации върху стоката са забранени.";
