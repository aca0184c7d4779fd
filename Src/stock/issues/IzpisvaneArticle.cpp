#include "Src/stock/issues/IzpisvaneArticle.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"

TIzpisvaneArticle::TIzpisvaneArticle(int ArticleID) : ArticleID(ArticleID)
{
    const auto Row = OpenQuery(R"(SELECT A.CYR_NAME, A.VAT, N.NZOK_CODE, I.EMVS_PRODUCT
                                  FROM ARTICLE A
                                  LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
                                  LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
                                  WHERE A.ID = :ID)",
                               {{"ID", ArticleID}});
    if (Row->IsEmpty())
        throw EError(Format("Няма стока с код %d.", {ArticleID}));
    ArticleName = Row->Field("CYR_NAME").AsString();
    NZOKCode = Row->Field("NZOK_CODE").AsString();
    VAT = GeneralOptions->IS_TAX_REGISTERED() ? Row->Field("VAT").AsFloat() : 0;
    IsEMVSProduct = Row->Field("EMVS_PRODUCT").AsBoolean();
    Measures = LoadArticleMeasures(ArticleID);
}

TArticleMeasure TIzpisvaneArticle::AtomicMeasure() const
{
    const TArticleMeasure* Atomic = FindAtomicMeasure(Measures);
    return Atomic ? *Atomic : TArticleMeasure();
}

TArticleMeasure TIzpisvaneArticle::PackMeasure() const
{
    return Measures.empty() ? TArticleMeasure() : Measures.front();
}

QString TIzpisvaneArticle::QuantityText(int Quantity) const
{
    return QuantityToMeasuresText(Quantity, PackMeasure().ID, Measures);
}

int TIzpisvaneArticle::GivenQuantity() const
{
    int Sum = 0;
    for (const TIzpisvaneArticleItem& Lot : Items)
        Sum += Lot.GivenQuantity;
    return Sum;
}

bool TIzpisvaneArticle::IsStored() const
{
    return std::ranges::any_of(Items, &TIzpisvaneArticleItem::StoredQuantity);
}

bool TIzpisvaneArticle::IsChanged() const
{
    return std::ranges::any_of(Items, &TIzpisvaneArticleItem::QuantityToTake);
}

void TIzpisvaneArticle::Remove()
{
    for (TIzpisvaneArticleItem& Lot : Items)
        Lot.GivenQuantity = 0;
    EMVSInfo.Clear();
}

Currency TIzpisvaneArticle::TotalAt(Currency TIzpisvaneArticleItem::*Price) const
{
    Currency Sum;
    for (const TIzpisvaneArticleItem& Lot : Items)
        Sum += Lot.*Price * Lot.GivenQuantity;
    return RoundCurrencyTo2(rmHalfUp, Sum / PackFactor());
}

Currency TIzpisvaneArticle::TotalBuyPriceNoVAT() const
{
    return RoundCurrencyTo2(rmHalfUp, TotalBuyPrice() / (1 + VAT / 100));
}

int TIzpisvaneArticle::EMVSPacksNeeded() const
{
    const int Factor = PackFactor();
    int Packs = 0;
    for (const TIzpisvaneArticleItem& Lot : Items)
        Packs += (Lot.GivenQuantity + Factor - 1) / Factor;
    return Packs;
}
