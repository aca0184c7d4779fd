#include "Src/stock/transfers/TransferredLot.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/prices/AutomaticPricing.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/parcels/Batches.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

std::optional<Currency> LastSalePriceInStore(int ArticleID, bool IsNZOK)
{
    const QVariant Price =
        GetQueryValue(R"(SELECT FIRST 1 L.SALE_PRICE
                         FROM DELIVERY_ITEM L
                         LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                         WHERE L.ARTICLEID = :ID AND D.DEL_TYPE_ID IN (:STORE, :OTHER_STORE)
                         ORDER BY D.DEL_DATE DESC, L.ID DESC)",
                      {{"ID", ArticleID}, {"STORE", IsNZOK ? 2 : 1}, {"OTHER_STORE", IsNZOK ? 2 : 3}});
    return Price.isNull() ? std::nullopt : std::optional(Price.value<Currency>());
}

std::optional<Currency> SalePriceInOtherStore(const TDelivery& Receipt, TDeliveryItem Lot,
                                              const TArticle& Article)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const bool ToFund = Receipt.IsNZOK();
    if (ToFund ? G.UseLastNZOKDelPriceForStoreTransfer() : G.UseLastFreeDelPriceForBackStoreTransfer())
        return LastSalePriceInStore(Article.ID(), ToFund);
    if (!(ToFund ? G.UseDSADPriceSourceInStoreTransfer() : G.UseNZADPriceSourceInStoreTransfer()))
        return {};
    TAutomaticPricing Pricing(Receipt);
    Pricing.BuyPriceHasVAT = true;
    Pricing.CalculateItemPrices(Lot, Article);
    return Lot.SALE_PRICE;
}

void RepriceForOtherStore(const TDelivery& Receipt, TDeliveryItem& Lot, const TArticle& Article)
{
    const auto Price = SalePriceInOtherStore(Receipt, Lot, Article);
    if (!Price)
        return;
    if (*Price > 0)
        Lot.SALE_PRICE = *Price;
    TDeliveryPriceCalculation Prices(Receipt);
    Prices.SetArticle(Article);
    Prices.ReadFrom(Lot);
    Lot.OVERRATE = Round2(Prices.OverrateFromSalePrice());
    Lot.SALE_PRICE = Currency(Prices.RoundedSalePrice());
}

} // namespace

int ReceiveTransferredLot(TDelivery& Receipt, const TDeliveryItem& Source, TDeliveryKind From,
                          const TArticle& Article, int Quantity)
{
    const size_t Line = Receipt.Items.size();
    TDeliveryItem& Lot = Receipt.AddItem(Article, Quantity);
    if (Article.ID() == Source.ARTICLE_ID || Lot.MEASURE_ID < 1)
        Lot.MEASURE_ID = Article.AtomicMeasureID();
    if (GeneralOptions->UseSrcShelfIDInStoreTransfer())
        Lot.SHELF_ID = Source.SHELF_ID;
    Lot.PARCEL_ID = Source.PARCEL_ID;
    Lot.PARCEL_NO = Source.PARCEL_NO;
    Lot.EXPIRY_DATE = Source.EXPIRY_DATE;
    Lot.CERTIFICATE_NO = Source.CERTIFICATE_NO;
    Lot.CERTIFICATE_DATE = Source.CERTIFICATE_DATE;
    Lot.STICKER = Source.STICKER;
    Lot.IS_NOT_FOR_SALE = Source.IS_NOT_FOR_SALE;
    Lot.SUPPLIER_UNIT_PRICE = Source.SUPPLIER_UNIT_PRICE;
    Lot.SUPPLIER_DISCOUNT = Source.SUPPLIER_DISCOUNT;
    Lot.VAT = Source.VAT;
    Lot.BUY_PRICE = Source.BUY_PRICE;
    Lot.OVERRATE = Source.OVERRATE;
    Lot.SALE_PRICE = Source.SALE_PRICE;
    const std::pair Stores(From, Receipt.DeliveryKind());
    if (Stores == std::pair(dkFreeSale, dkNZOK) || Stores == std::pair(dkNZOK, dkFreeSale))
        RepriceForOtherStore(Receipt, Lot, Article);
    Receipt.Save();

    // A batch stays blocked under another article, too.
    KeepBlocked(Source.PARCEL_ID, Receipt.Items[Line].PARCEL_ID);
    return Receipt.Items[Line].ID;
}
