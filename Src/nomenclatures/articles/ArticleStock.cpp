#include "Src/nomenclatures/articles/ArticleStock.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"

namespace {

const QString SalableLots = R"(
    FROM DELIVERY_ITEM DI
    LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
    LEFT JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
    WHERE FN_MAY_BE_SOLD(DI.ID, DI.IS_NOT_FOR_SALE, P.IS_BLOCKED, CURRENT_CONNECTION))";
const QString OfKind = " AND D.DEL_TYPE_ID IN (:TYPE, :ALSO_TYPE)";

// The index finds these without reading the lots that were sold out over the years.
const QString WithStockOfArticle = " AND DI.ARTICLEID = :ARTICLE AND DI.QUANTITY_LEFT > 0";

TParams ArticleAndKind(int ArticleID, TDeliveryKind Kind)
{
    return {{"ARTICLE", ArticleID},
            {"TYPE", StoreID(Kind)},
            {"ALSO_TYPE", StoreID(Kind == dkFreeSale ? dkConsignment : Kind)}};
}

} // namespace

int GetArticleQuantityLeft(int ArticleID, TDeliveryKind Kind, bool AllKinds)
{
    // Opening stock may have come in below zero.
    const QString Sum = "SELECT SUM(FN_LOT_PRESENT(DI.ID, CURRENT_CONNECTION))" + SalableLots + R"(
        AND (DI.ARTICLEID = :ARTICLE AND DI.QUANTITY_LEFT > 0 OR DI.ARTICLEID = :ARTICLE AND DI.QUANTITY_LEFT < 0))";
    if (AllKinds)
        return GetQueryValue(Sum, {{"ARTICLE", ArticleID}}).toInt();
    return GetQueryValue(Sum + OfKind, ArticleAndKind(ArticleID, Kind)).toInt();
}

QString HeldBackNote(int ArticleID, TDeliveryKind Kind)
{
    const int Quantity = GetQueryValue(R"(
        SELECT SUM(DI.QUANTITY_LEFT)
        FROM DELIVERY_ITEM DI
        JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        WHERE DI.IS_NOT_FOR_SALE = 'T')" + WithStockOfArticle +
                                           OfKind,
                                       ArticleAndKind(ArticleID, Kind))
                             .toInt();
    if (Quantity <= 0)
        return {};
    return QString("В доставка, която още не е разрешена за продажба, има %1 оп.")
        .arg(QuantityToMeasuresText(Quantity, 0, LoadArticleMeasures(ArticleID)));
}

int GetLotPresent(int DeliveryItemID)
{
    return GetQueryValue("SELECT FN_LOT_PRESENT(:ID, NULL) FROM RDB$DATABASE", {{"ID", DeliveryItemID}})
        .toInt();
}

int GetLotQuantityLeft(int DeliveryItemID)
{
    return GetQueryValue("SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", DeliveryItemID}})
        .toInt();
}

int GetDeliveryItemQuantityLeft(int DeliveryItemID)
{
    return GetQueryValue("SELECT FN_LOT_PRESENT(DI.ID, CURRENT_CONNECTION)" + SalableLots +
                             " AND DI.ID = :ID",
                         {{"ID", DeliveryItemID}})
        .toInt();
}

Currency GetArticleAvgSalePrice(int ArticleID, TDeliveryKind Kind)
{
    return GetQueryValue("SELECT AVG(DI.SALE_PRICE)" + SalableLots + WithStockOfArticle + OfKind,
                         ArticleAndKind(ArticleID, Kind))
        .value<Currency>();
}
