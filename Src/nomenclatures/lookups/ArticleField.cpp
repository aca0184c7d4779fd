#include "Src/nomenclatures/lookups/ArticleField.h"

#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"

constexpr int LongestArticleCode = 40;

TArticleField::TArticleField(const QString& Property)
    : TLookupField("Изберете стока"), IObjectControl(*this, Property)
{
    NoCode = "";
    Show({});
    edCode->setMaxLength(LongestArticleCode);
    if (ReadScannedCodes)
        ReadScannedCodes(*edCode);
    Find = [this](const QString& Typed) {
        return Take(Typed.isEmpty() ? 0 : std::max(0, FindArticleIDByText(Typed)));
    };
    Pick = [this](int Current) {
        int ID = Current;
        return SelectArticle(ID) ? Take(ID) : TFound();
    };
}

TLookupField::TFound TArticleField::Take(int ArticleID)
{
    Binding().Write(ArticleID);
    return ArticleID > 0 ? TRecord{ArticleID, GetArticleCyrName(ArticleID)} : TFound();
}

void TArticleField::RefreshFromObject()
{
    const int ID = Binding().Read().toInt();
    if (!Record() ? ID > 0 : Record()->No != ID)
        Show(ID > 0 ? TRecord{ID, GetArticleCyrName(ID)} : TFound());
}
