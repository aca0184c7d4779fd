#include "Src/nomenclatures/labels/DearerLots.h"

#include "Platform/values/Format.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

void TDearerLots::Compare(int ArticleID, Currency OnLabel)
{
    TArticle Article;
    if (!Article.Load(ArticleID))
        return;
    const Currency Dearest = UsualSalePrice(Article, GetArticleMaxSalePrice(ArticleID, dkFreeSale));
    if (Dearest <= OnLabel)
        return;
    const QString Line =
        Article.CYR_NAME() + Format(": на етикета %.2f, в наличност и по %.2f", {OnLabel, Dearest});
    if (!FArticles.contains(Line))
        FArticles += Line;
}

void TDearerLots::Tell() const
{
    if (!FArticles.isEmpty())
        ShowWarning(
            "От следните стоки има и по-скъпи партиди. Докато не се продадат, касата може да вземе повече, "
            "отколкото пише на етикета:\r\n\r\n" +
            FArticles.join("\r\n"));
}
