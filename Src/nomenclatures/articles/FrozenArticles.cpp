#include "Src/nomenclatures/articles/FrozenArticles.h"

#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/Article.h"

QString WhyArticleIsFrozen(int ArticleID, TDeliveryKind Store)
{
    if (TArticle::IsArticleBlockedByInventory(ArticleID, Store))
        return "Тази стока е в режим на инвентаризация в момента. Всякакви манипулации върху стоката са забранени.";
    return IsArticleCentralLocked(ArticleID) ? CentrallyLockedText : "";
}

void CheckArticleMayMove(int ArticleID, TDeliveryKind Store)
{
    if (const QString Why = WhyArticleIsFrozen(ArticleID, Store); !Why.isEmpty())
        throw EError(Why);
}

void RefuseReplacedArticle(int ArticleID)
{
    const QVariantList Names = GetQueryValue(R"(SELECT A.CYR_NAME, S.CYR_NAME, S.ID
                                                FROM ARTICLE_SUCCESSOR R
                                                JOIN ARTICLE A ON A.ID = R.ID
                                                JOIN ARTICLE S ON S.ID = R.SUCCESSOR_ID
                                                WHERE R.ID = :ID)",
                                             {{"ID", ArticleID}})
                                   .toList();
    if (!Names.isEmpty())
        throw EError(Format("%s вече е прехвърлена към %s (код %d). Изтрийте реда и въведете нея.", Names));
}
