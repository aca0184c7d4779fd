#include "Src/stock/availability/StockList.h"

#include "Src/nomenclatures/lookups/ArticleConditions.h"

static const char LotsInStock[] = R"(
    SELECT L.ARTICLEID, D.DEL_TYPE_ID, L.SHELF_ID, L.QUANTITY_LEFT,
           CAST(L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID))
                AS NUMERIC(15,2)) BUY_PRICE,
           CAST(L.SALE_PRICE AS NUMERIC(15,2)) SALE_PRICE, L.ID LOT_ID, L.DELIVERY_ID, L.PARCEL_ID
    FROM DELIVERY_ITEM L
    LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
    WHERE L.QUANTITY_LEFT <> 0 AND CAST(:STORE AS INTEGER) IN (0, D.DEL_TYPE_ID))";

static const char StockByArticle[] = R"(
    SELECT ARTICLEID, DEL_TYPE_ID, SHELF_ID, SUM(QUANTITY_LEFT) QUANTITY_LEFT, AVG(BUY_PRICE * 1.00) BUY_PRICE,
           AVG(SALE_PRICE * 1.00) SALE_PRICE, MIN(LOT_ID) LOT_ID, CAST(NULL AS INTEGER) DELIVERY_ID,
           CAST(NULL AS INTEGER) PARCEL_ID
    FROM (%1)
    GROUP BY 1, 2, 3)";

QString StockListSql(bool PerLot)
{
    return QString(R"(
        SELECT S.ARTICLEID ARTICLE_ID, A.CYR_NAME ARTICLE_CYR_NAME, AN.NZOK_CODE ANZOK_NZOK_CODE,
               S.QUANTITY_LEFT * 1E0 / COALESCE(M.FACTOR, 1) QUANTITY_LEFT_IN_PACK, S.QUANTITY_LEFT,
               MN.SHORT_NAME MEASURE_SHORT_NAME, M.FACTOR MEASURE_FACTOR,
               CAST(S.BUY_PRICE AS NUMERIC(15,2)) DELIVERY_ITEM_BUY_PRICE,
               CAST(S.SALE_PRICE AS NUMERIC(15,2)) DELIVERY_ITEM_SALE_PRICE, D.DOCUMENT_NO DELIVERY_DOCUMENT_NO,
               D.DEL_DATE DELIVERY_DEL_DATE, U.NAME DELIVERY_SUPPLIER_NAME, T.NAME N_DELIVERY_TYPE_NAME,
               P.PARCEL_NO PARCEL_PARCEL_NO, P.EXPIRY_DATE PARCEL_EXPIRY_DATE, COALESCE(H.MAX_PRICE, AN.MAX_PRICE) ANZOK_MAX_PRICE,
               COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT) ANZOK_REINBURSEMENT,
               CAST(MAXVALUE(S.SALE_PRICE - COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT, 0), 0) AS NUMERIC(15,2)) PATIENT_PRICE,
               G.NAME ARTICLE_GROUP_NAME, A.IS_SALABLE, A.ATC_CODE, A.GENERICA, A.IS_DRUG, COALESCE(H.IS_ACTIVE, AN.IS_ACTIVE) ANZOK_IS_ACTIVE,
               COALESCE(H.IS_FULLY_PAID, AN.IS_FULLY_PAID) ANZOK_IS_FULLY_PAID, R.NAME PRODUCER_NAME, SH.NAME SHELF_NAME, A.BARCODE1, A.BARCODE2,
               S.LOT_ID
        FROM (%1) S
        LEFT JOIN ARTICLE A ON A.ID = S.ARTICLEID
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        LEFT JOIN NHIF_ART_NZOK_HIST H ON %2
        LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
        LEFT JOIN PRODUCER R ON R.ID = A.PRODUCER_ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        LEFT JOIN N_DELIVERY_TYPE T ON T.ID = S.DEL_TYPE_ID
        LEFT JOIN SHELF SH ON SH.ID = S.SHELF_ID
        LEFT JOIN DELIVERY D ON D.ID = S.DELIVERY_ID
        LEFT JOIN SUPPLIER U ON U.ID = D.SUPPLIER_ID
        LEFT JOIN PARCEL P ON P.ID = S.PARCEL_ID
        ORDER BY S.ARTICLEID)")
        .arg(PerLot ? QString(LotsInStock) : QString(StockByArticle).arg(LotsInStock),
             InFundListOf("CURRENT_DATE"));
}

TGridColumns StockListColumns()
{
    return {
        {"ARTICLE_ID", "Код", 7},
        {"ARTICLE_CYR_NAME", "Наименование", 32},
        {"ANZOK_NZOK_CODE", "НЗОК код", 7},
        {"QUANTITY_LEFT_IN_PACK", "Нал. кол. (опак.)", 9, "0.00"},
        {"QUANTITY_LEFT", "Нал. кол. (табл.)", 9},
        {"MEASURE_SHORT_NAME", "Мярка", 7},
        {"MEASURE_FACTOR", "Бр. в опак.", 6},
        {"DELIVERY_ITEM_BUY_PRICE", "Пок. цена", 8, "0.00"},
        {"DELIVERY_ITEM_SALE_PRICE", "Прод. цена", 8, "0.00"},
        {"DELIVERY_DOCUMENT_NO", "Дост. номер", 7},
        {"DELIVERY_DEL_DATE", "Дост. дата", 10, "dd.mm.yyyy"},
        {"DELIVERY_SUPPLIER_NAME", "Доставчик", 20},
        {"N_DELIVERY_TYPE_NAME", "Тип склад", 14},
        {"PARCEL_PARCEL_NO", "Партида", 11},
        {"PARCEL_EXPIRY_DATE", "Срок на годност", 10},
        {"ANZOK_MAX_PRICE", "Макс. цена", 8, "0.00"},
        {"ANZOK_REINBURSEMENT", "Реимбурсация", 13, "0.00"},
        {"PATIENT_PRICE", "Цена пациент", 9, "0.00"},
        {"ARTICLE_GROUP_NAME", "Група", 20},
        {"IS_SALABLE", "Активна", 8, CheckBox()},
        {"ATC_CODE", "АТЦ код", 9},
        {"GENERICA", "Генерика", 20},
        {"IS_DRUG", "Опиат", 7, CheckBox()},
        {"ANZOK_IS_ACTIVE", "НЗОК Активна", 8, CheckBox()},
        {"ANZOK_IS_FULLY_PAID", "НЗОК Заплаща се напълно", 14, CheckBox()},
        {"PRODUCER_NAME", "Производител", 20},
        {"SHELF_NAME", "Рафт", 14},
        {"BARCODE1", "Баркод 1", 14},
        {"BARCODE2", "Баркод 2", 14},
    };
}
