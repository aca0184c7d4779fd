#include "Src/nomenclatures/articles/FrozenArticles.h"

#include "Library/texts/Texts.h"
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

void CheckArticlesMayMove(const QList<int>& ArticleIDs, TDeliveryKind Store)
{
    QStringList Names;
    QString Reason;
    for (const int ID : ArticleIDs)
        if (const QString Why = WhyArticleIsFrozen(ID, Store); !Why.isEmpty()) {
            Names += GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", {{"ID", ID}}).toString();
            Reason = Why;
        }
    Names.removeDuplicates();
    if (!Names.isEmpty())
        throw EError(FirstFew(Names).join("\r\n") + "\r\n\r\n" + Reason);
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
