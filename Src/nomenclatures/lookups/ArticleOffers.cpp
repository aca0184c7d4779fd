#include "Src/nomenclatures/lookups/ArticleOffers.h"

#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/lookups/LookupID.h"

bool SelectExpiringArticle(int& ID)
{
    return SelectIDFromLookup(ID, {
                                      .Caption = "Стоки с изтичащ срок на годност",
                                      .Key = "ExpiringArticleSelect",
                                      .Sql = QString(
                                                 R"(
                SELECT A.ID, A.CYR_NAME NAME, L.EXPIRY_DATE, CAST(L.QUANTITY AS DOUBLE PRECISION) /
                    (SELECT MAX(M.FACTOR) FROM MEASURE M WHERE M.ARTICLE_ID = A.ID) PACKS
                FROM (SELECT DI.ARTICLEID, P.EXPIRY_DATE, SUM(DI.QUANTITY_LEFT) QUANTITY,
                    ROW_NUMBER() OVER (PARTITION BY DI.ARTICLEID ORDER BY P.EXPIRY_DATE) PLACE
                    FROM DELIVERY_ITEM DI INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                    INNER JOIN PARCEL P ON P.ID = DI.PARCEL_ID WHERE D.DEL_TYPE_ID IN (1, 3)
                    AND P.EXPIRY_DATE IS NOT NULL AND %1 GROUP BY DI.ARTICLEID, P.EXPIRY_DATE) L
                INNER JOIN ARTICLE A ON A.ID = L.ARTICLEID
                WHERE L.PLACE = 1
                ORDER BY L.EXPIRY_DATE)")
                                                 .arg(SalableLot),
                                      .Columns = {{"ID", "Код", 8},
                                                  {"NAME", "Наименование", 44},
                                                  {"EXPIRY_DATE", "Срок на годност", 14},
                                                  {"PACKS", "Кол. (оп.)", 10, "0.##"}},
                                  });
}

bool SelectTargetActionArticle(int& ID, QDate Date)
{
    return SelectIDFromLookup(
        ID, {
                .Caption = "Таргетни стоки",
                .Key = "TargetActionArticleSelect",
                .Sql =
                    R"(
                SELECT A.ID, A.CYR_NAME NAME, T.START_DATE, T.END_DATE, T.TARGET_PACK_QUANTITY,
                    T.AMOUNT, T.AMOUNT * COALESCE((SELECT SUM(CAST(SI.GIVEN_QUANTITY AS DOUBLE PRECISION)
                                                              + COALESCE((SELECT SUM(DELTA_QUANTITY) FROM SALE_COR_ITEM
                                                                          WHERE SALE_ITEM_ID = SI.ID), 0))
                                                   FROM SALE_ITEM SI
                                                   INNER JOIN SALE S ON S.ID = SI.SALE_ID
                                                   WHERE SI.ARTICLE_ID = A.ID AND S.SALE_DATE >= T.START_DATE
                                                     AND S.SALE_DATE < DATEADD(1 DAY TO T.END_DATE)), 0)
                        / (SELECT MAX(M.FACTOR) FROM MEASURE M WHERE M.ARTICLE_ID = A.ID) REACHED, T.REMARK
                FROM ARTICLE_PRODUCER_PROMO T
                INNER JOIN ARTICLE A ON A.ID = T.ARTICLE_ID
                WHERE :DATE BETWEEN T.START_DATE AND T.END_DATE
                ORDER BY A.CYR_NAME)",
                .Params = {{"DATE", Date}},
                .Columns = {{"ID", "Код", 8},
                            {"NAME", "Наименование", 40},
                            {"START_DATE", "Период|От", 11},
                            {"END_DATE", "Период|До", 11},
                            {"TARGET_PACK_QUANTITY", "Таргет (оп.)", 11, "0.##"},
                            {"AMOUNT", "Бонус|За опаковка", 12, "0.00"},
                            {"REACHED", "Бонус|Достигната сума", 15, "0.00", Filtered(false)},
                            {"REMARK", "Забележка", 24}},
            });
}

bool SelectLoyaltyBonusArticle(int& ID)
{
    return SelectIDFromLookup(ID, {
                                      .Caption = "Бонус-стоки по програма \"Лоялност\"",
                                      .Key = "LoyaltyBonusArticleSelect",
                                      .Sql =
                                          R"(
                SELECT A.ID, A.CYR_NAME NAME, A.BARCODE1, A.BARCODE2, B.PACK_QUANTITY, B.BONUS_POINTS
                FROM LOYALTY_BONUS_ARTICLE B
                INNER JOIN ARTICLE A ON A.ID = B.ID
                ORDER BY A.CYR_NAME)",
                                      .Columns = {{"ID", "Код", 7, SortedBy("A.ID")},
                                                  {"NAME", "Наименование", 40, SortedBy("A.CYR_NAME")},
                                                  {"BARCODE1", "Баркод 1", 14},
                                                  {"BARCODE2", "Баркод 2", 14},
                                                  {"PACK_QUANTITY", "Опаковки", 9, "0.##"},
                                                  {"BONUS_POINTS", "Точки", 8, "0.##"}},
                                  });
}
