#include "Src/nomenclatures/articles/ArticlePrices.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

TDeliveryPrices GetDeliveryPrices(int ArticleID, TDeliveryKind Store, int Before)
{
    const auto Lot = OpenQuery(QString(R"(
        SELECT FIRST 1 SKIP %1 DI.SUPPLIER_UNIT_PRICE, DI.SALE_PRICE
        FROM DELIVERY_ITEM DI
        INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        WHERE DI.ARTICLEID = :ID AND D.DEL_TYPE_ID IN (:TYPE, :OTHER)
        ORDER BY DI.ID DESC)")
                                   .arg(Before),
                               {{"ID", ArticleID},
                                {"TYPE", StoreID(Store)},
                                {"OTHER", StoreID(Store == dkConsignment ? dkFreeSale : Store)}});
    return Lot->IsEmpty() ? TDeliveryPrices()
                          : TDeliveryPrices{Lot->Field(0).AsCurrency(), Lot->Field(1).AsCurrency()};
}

// The fund's figures of one medicine: those of a period, or the present ones.
std::unique_ptr<TQuery> OpenFundFigures(const QString& NZOKCode, int PeriodID)
{
    return PeriodID > 0
               ? OpenQuery(
                     "SELECT * FROM NHIF_ART_NZOK_HIST WHERE NHIF_PERIOD_ID = :PERIOD AND NZOK_CODE = :CODE",
                     {{"PERIOD", PeriodID}, {"CODE", NZOKCode}})
               : OpenQuery("SELECT * FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE", {{"CODE", NZOKCode}});
}

} // namespace

TDeliveryPrices GetArticleLastDeliveryPrices(int ArticleID, TDeliveryKind Store)
{
    return GetDeliveryPrices(ArticleID, Store, 0);
}

TDeliveryPrices GetArticleBeforeLastDeliveryPrices(int ArticleID, TDeliveryKind Store)
{
    return GetDeliveryPrices(ArticleID, Store, 1);
}

TDefaultSalePrices GetArticleDefaultSalePrices(int ArticleID)
{
    const QVariantList Prices =
        GetQueryValue("SELECT DEFAULT_DIRECT_SALE_PRICE, DEFAULT_NZOK_SALE_PRICE FROM ARTICLE WHERE ID = :ID",
                      {{"ID", ArticleID}})
            .toList();
    return {Prices.value(0).value<Currency>(), Prices.value(1).value<Currency>()};
}

Currency GetArticleDefaultSalePrice(int ArticleID, TDeliveryKind Store)
{
    const TDefaultSalePrices Prices = GetArticleDefaultSalePrices(ArticleID);
    return Store == dkFreeSale ? Prices.DirectSale : Prices.NZOK;
}

TNZOKPriceLimits GetNZOKPriceLimits(const QString& NZOKCode, int PeriodID, bool UseOld)
{
    const auto Figures = OpenFundFigures(NZOKCode, PeriodID);
    if (Figures->IsEmpty())
        return {};
    return {(*Figures)[UseOld && PeriodID < 1 ? "MAX_PRICE_OLD" : "MAX_PRICE"].AsCurrency(),
            (*Figures)["MAX_PATIENT_PRICE"].AsCurrency()};
}

Currency GetNZOKReimbursementByCode(const QString& NZOKCode, int PeriodID, bool UseOld)
{
    const auto Figures = OpenFundFigures(NZOKCode, PeriodID);
    if (Figures->IsEmpty())
        return {};
    return (*Figures)[UseOld && PeriodID < 1 ? "REINBURSEMENT_OLD" : "REINBURSEMENT"].AsCurrency();
}

Currency GetMaxDeliveryPrice(Currency BasePrice)
{
    if (BasePrice > Currency(214.28)) // for dearer medicines the supplier adds a fixed sum
        return BasePrice + 15;
    const TAppGeneralOptions& Limits = *GeneralOptions;
    const Currency Overrate =
        BasePrice <= Limits.UpperLimitPriceGroupA()   ? Limits.MaxSupplierOverrateMinistryGroupA()
        : BasePrice <= Limits.UpperLimitPriceGroupB() ? Limits.MaxSupplierOverrateMinistryGroupB()
        : BasePrice <= Limits.UpperLimitPriceGroupC() ? Limits.MaxSupplierOverrateMinistryGroupC()
                                                      : Limits.MaxSupplierOverrateMinistryGroupD();
    return BasePrice + BasePrice * Overrate / 100;
}

Currency UsualSalePrice(const TArticle& Article, Currency LotPrice)
{
    const Currency Default = Article.DEFAULT_DIRECT_SALE_PRICE();
    return GeneralOptions->UseStrictDefauktDirectSalePrice() && Default > 0 ? Default : LotPrice;
}

Currency SalePriceAt(const QDateTime& Moment, const TArticle& Article, Currency LotPrice)
{
    const Currency Usual = UsualSalePrice(Article, LotPrice);
    const auto Promotion = Article.GetPromotionForDate(Moment);
    if (!Promotion)
        return Usual;
    const Currency Price = Promotion->SalePrice > 0 ? std::min(Promotion->SalePrice, Usual) : Usual;
    const double Off = Promotion->DiscountPercent / 100;
    return GeneralOptions->SALE_DISCOUNT_METHOD() == 1
               ? Price - RoundCurrencyTo2(rmHalfUp, Price * Off)
               : Currency(RoundByMode(rmHalfUp, Price.ToDouble() / (1 + Off), 100));
}
