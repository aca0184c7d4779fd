#include "Src/nomenclatures/articles/ArticleIdentity.h"

#include "Library/texts/Texts.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"

QString FormatArticleIdentity(int ArticleID)
{
    TArticle Article;
    if (!Article.Load(ArticleID))
        return {};
    const QString FundCode = Article.HasNZOKData() ? " " + Article.NZOK_CODE() + ", " : "";
    return QString::number(ArticleID) + ", " + FundCode + " " + Article.CYR_NAME();
}

bool ConfirmArticleNames(const QStringList& Names)
{
    if (IsVirelanMode()) // there each article becomes a request, which asks by itself
        return true;
    QSet<QString> Known;
    ForEachRow(DM->MainTransaction, "SELECT CYR_NAME, NAME FROM ARTICLE", {}, [&](const TStatement& Row) {
        Known << Row.Value(0).toString().toUpper() << Row.Value(1).toString().toUpper();
    });
    QStringList Taken;
    for (const QString& Name : Names)
        if (Known.contains(Name.toUpper()) && !Taken.contains(Name))
            Taken += Name;
    return Taken.isEmpty() || ConfirmWithCare("Вече има други стоки с тези наименования:\r\n\r\n" +
                                              FirstFew(Taken).join("\r\n") +
                                              "\r\n\r\nСигурни ли сте, че желаете да създадете и тези?");
}
