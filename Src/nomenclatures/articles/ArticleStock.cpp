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

// With this condition the index leaves out lots that were sold out over the years.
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
    // Lots below 0 count, too: opening stock may have come in so.
    const QString Sum = "SELECT SUM(FN_LOT_PRESENT(DI.ID, CURRENT_CONNECTION))" + SalableLots + R"(
        AND (DI.ARTICLEID = :ARTICLE AND DI.QUANTITY_LEFT > 0 OR DI.ARTICLEID = :ARTICLE AND DI.QUANTITY_LEFT < 0))";
    if (AllKinds)
        return GetQueryValue(Sum, {{"ARTICLE", ArticleID}}).toInt();
    return GetQueryValue(Sum + OfKind, ArticleAndKind(ArticleID, Kind)).toInt();
}

QString HeldBackNote(int ArticleID, TDeliveryKind Kind)
{
    const QVariantList Quantities = GetQueryValue(R"(
        SELECT SUM(IIF(P.IS_BLOCKED = 'T', 0, DI.QUANTITY_LEFT)), SUM(IIF(P.IS_BLOCKED = 'T', DI.QUANTITY_LEFT, 0))
        FROM DELIVERY_ITEM DI
        JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        WHERE (DI.IS_NOT_FOR_SALE = 'T' OR P.IS_BLOCKED = 'T'))" +
                                                      WithStockOfArticle + OfKind,
                                                  ArticleAndKind(ArticleID, Kind))
                                        .toList();
    QStringList Notes;
    const auto Note = [&](const QVariant& Quantity, const char* Text) {
        if (Quantity.toInt() > 0)
            Notes += QString(Text).arg(
                QuantityToMeasuresText(Quantity.toInt(), 0, LoadArticleMeasures(ArticleID)));
    };
    Note(Quantities.value(0), "В доставка, която още не е разрешена за продажба, има %1 оп.");
    Note(Quantities.value(1), "В блокирани партиди има %1 оп.");
    return Notes.join("\r\n");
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

Currency GetArticleMaxSalePrice(int ArticleID, TDeliveryKind Kind)
{
    return GetQueryValue("SELECT MAX(DI.SALE_PRICE)" + SalableLots + WithStockOfArticle + OfKind,
                         ArticleAndKind(ArticleID, Kind))
        .value<Currency>();
}
