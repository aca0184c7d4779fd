#include "Src/stock/inventory/InventoryArticles.h"

#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

namespace {

const QString CountableArticles = R"(
    SELECT A.ID, A.CYR_NAME, G.NAME ARTICLE_GROUP_NAME, N.NZOK_CODE, A.BARCODE1
    FROM ARTICLE A
    LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
    LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
    WHERE NOT EXISTS (SELECT 1 FROM ARTICLE_CENTRAL_LOCK WHERE ID = A.ID AND IS_CENTRAL_LOCKED = 'T'))";

const QString OfItsLots = R"(
    FROM DELIVERY_ITEM L
    LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
    WHERE L.ARTICLEID = A.ID AND L.IS_NOT_FOR_SALE IS DISTINCT FROM 'T'
      AND CAST(:STORE AS INTEGER) IN (0, IIF(D.DEL_TYPE_ID = 3, 1, D.DEL_TYPE_ID)))";

const QString HasLots = " AND EXISTS (SELECT 1" + OfItsLots + ")";

std::unique_ptr<TQuery> OneArticle(int ID, TCountedStore Store)
{
    return OpenQuery(CountableArticles + " AND A.ID = :ID" + HasLots, {{"ID", ID}, {"STORE", int(Store)}});
}

QString Enclosed(const QStringList& IDs)
{
    return IDs.isEmpty() ? QString("") : ',' + IDs.join(',') + ',';
}

} // namespace

std::unique_ptr<TQuery> ArticlesToCount(const TInventoryCriteria& Criteria)
{
    return OpenQuery(CountableArticles + R"(
                       AND (A.IS_SALABLE = 'T' OR CAST(:INACTIVE_TOO AS INTEGER) = 1)
                       AND (CAST(:GROUPS AS VARCHAR(8000)) = ''
                            OR CAST(:GROUPS AS VARCHAR(8000)) CONTAINING ',' || A.GROUP_ID || ',')
                       AND (SELECT IIF(CAST(:EMPTY_TOO AS INTEGER) = 1, COUNT(*), SUM(L.QUANTITY_LEFT)))" +
                         OfItsLots + R"(
                              AND (CAST(:SHELVES AS VARCHAR(8000)) = ''
                                   OR CAST(:SHELVES AS VARCHAR(8000)) CONTAINING ',' || COALESCE(L.SHELF_ID, 0) || ',')) > 0
                     ORDER BY A.CYR_NAME)",
                     {{"STORE", int(Criteria.Store)},
                      {"SHELVES", Enclosed(Criteria.Shelves)},
                      {"GROUPS", Enclosed(Criteria.Groups)},
                      {"EMPTY_TOO", int(Criteria.WithoutStockToo)},
                      {"INACTIVE_TOO", int(Criteria.InactiveToo)}});
}

std::unique_ptr<TQuery> ArticleToCount(const QString& Text, TCountedStore Store)
{
    int ID = Text.startsWith('-') ? FindArticleIDByBarcode(Text) : -1;
    if (ID < 0)
        ID = FindArticleIDByText(Text, {.IncludeNotSalable = true});
    const auto Known = OpenQuery(CountableArticles + " AND A.ID = :ID", {{"ID", ID}});
    if (Known->IsEmpty())
        throw EError("Не е намерена стока с Код, Баркод, НЗОК код, или Наименование: " + Text);

    auto Article = OneArticle(ID, Store);
    if (!Article->IsEmpty())
        return Article;
    throw EError(Format(
        OneArticle(ID, csAll)->IsEmpty()
            ? "Стоката %s е намерена, но за нея не са намерени партиди (доставки), които да бъдат инвентаризирани."
            : "Стоката %s е намерена, но за нея не са намерени партиди (доставки) за избраният склад, които да "
              "бъдат инвентаризирани.",
        {Known->Field("CYR_NAME").Value()}));
}

std::unique_ptr<TQuery> SelectArticleToCount(TCountedStore Store, QWidget* Owner)
{
    const TPickedRow Picked = ExecuteDocumentLookup({.Caption = "Стоки",
                                                     .Key = "InventoryArticleSelect",
                                                     .Sql = CountableArticles + HasLots + " ORDER BY A.ID",
                                                     .Params = {{"STORE", int(Store)}},
                                                     .Columns = {{"ID", "Код", 8},
                                                                 {"CYR_NAME", "Наименование", 40},
                                                                 {"ARTICLE_GROUP_NAME", "Група стоки", 22},
                                                                 {"NZOK_CODE", "НЗОК код", 9},
                                                                 {"BARCODE1", "Баркод1", 15}}},
                                                    Owner);
    return Picked ? OneArticle(Picked["ID"].toInt(), Store) : nullptr;
}

std::unique_ptr<TQuery> ArticlesLeftOutOf(int ProtocolNo, TCountedStore Store)
{
    const QVariantList Protocol = GetQueryValue(R"(SELECT C.ID, C.DOCUMENT_DATE, I.START_DATE
                                                   FROM INV_COR C
                                                   LEFT JOIN INVENT_PROCESS_INFO I ON I.ID = C.ID
                                                   WHERE C.DOCUMENT_TYPE_ID = 2 AND C.DOCUMENT_NO = :NO)",
                                                {{"NO", ProtocolNo}})
                                      .toList();
    if (Protocol.isEmpty())
        throw EError(Format("Не е открит инвентаризационен протокол с номер %d!", {ProtocolNo}));
    return OpenQuery(
        CountableArticles + R"(
                       AND NOT EXISTS (SELECT 1 FROM INVENTORIZED_ITEMS WHERE INV_COR_ID = :ID AND ARTICLE_ID = A.ID)
                       AND EXISTS (SELECT 1)" +
            OfItsLots + " AND D.DEL_DATE <= :ENDED) AND EXISTS (SELECT 1" + OfItsLots + R"(
                                     AND L.QUANTITY_LEFT > 0 AND (D.DEL_DATE >= :BEGUN) IS NOT TRUE)
                     ORDER BY A.ID)",
        {{"ID", Protocol[0]}, {"ENDED", Protocol[1]}, {"BEGUN", Protocol[2]}, {"STORE", int(Store)}});
}
