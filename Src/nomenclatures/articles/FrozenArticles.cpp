#include "Src/nomenclatures/articles/FrozenArticles.h"

#include "Platform/values/Errors.h"
#include "Src/nomenclatures/articles/Article.h"

QString WhyArticleIsFrozen(int ArticleID, int DeliveryType)
{
    if (TArticle::IsArticleBlockedByInventory(ArticleID, DeliveryType))
        return "Тази стока е в режим на инвентаризация в момента. Всякакви манипулации върху стоката са забранени.";
    return IsArticleCentralLocked(ArticleID) ? CentrallyLockedText : "";
}

void CheckArticleMayMove(int ArticleID, int DeliveryType)
{
    if (const QString Why = WhyArticleIsFrozen(ArticleID, DeliveryType); !Why.isEmpty())
        throw EError(Why);
}
