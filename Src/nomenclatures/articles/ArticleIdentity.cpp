#include "Src/nomenclatures/articles/ArticleIdentity.h"

#include "Src/nomenclatures/articles/Article.h"

QString FormatArticleIdentity(int ArticleID)
{
    TArticle Article;
    if (!Article.Load(ArticleID))
        return {};
    const QString FundCode = Article.HasNZOKData() ? " " + Article.NZOK_CODE() + ", " : "";
    return QString::number(ArticleID) + ", " + FundCode + " " + Article.CYR_NAME();
}
