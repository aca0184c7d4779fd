#include "Tests/Support/Books.h"

#include "Platform/db/Database.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"

namespace {

const char* const BookChecks[] = {
    R"(SELECT 'lot ' || LOT_ID || ' holds ' || SUM(IN_LOT) || ', its movements give ' || SUM(MOVED)
       FROM (SELECT LOT_ID, 0 IN_LOT, QUANTITY MOVED FROM STOCK_MOVE
             UNION ALL
             SELECT ID, QUANTITY_LEFT, 0 FROM DELIVERY_ITEM)
       GROUP BY LOT_ID
       HAVING SUM(IN_LOT) <> SUM(MOVED))",

    R"(SELECT 'the totals of article ' || A.ID || ' are not those of its lots'
       FROM ARTICLE A
       LEFT JOIN ARTICLE_STOCK S ON S.ID = A.ID
       LEFT JOIN DELIVERY_ITEM L ON L.ARTICLEID = A.ID AND L.QUANTITY_LEFT > 0
                                AND L.IS_NOT_FOR_SALE IS DISTINCT FROM 'T'
       LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID AND P.IS_BLOCKED = 'F'
       LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID AND P.ID IS NOT NULL
       GROUP BY A.ID, S.FREE_LEFT, S.NZOK_LEFT
       HAVING S.FREE_LEFT IS DISTINCT FROM SUM(IIF(D.DEL_TYPE_ID IN (1, 3), L.QUANTITY_LEFT, 0))
           OR S.NZOK_LEFT IS DISTINCT FROM SUM(IIF(D.DEL_TYPE_ID = 2, L.QUANTITY_LEFT, 0)))",

    R"(SELECT 'sale ' || S.ID || ' has no lines'
       FROM SALE S
       WHERE NOT EXISTS (SELECT 1 FROM SALE_ITEM WHERE SALE_ID = S.ID)
         AND NOT EXISTS (SELECT 1 FROM N18_SALE WHERE ID = S.ID AND IS_STORNED = 'T'))",

    R"(SELECT 'delivery ' || D.ID || ' has no lines'
       FROM DELIVERY D
       WHERE NOT EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE DELIVERY_ID = D.ID))",

    // Unique indexes check the numbers of all other documents.
    R"(SELECT 'sales of type ' || SALE_TYPE_ID || ' share the number ' || DOCUMENT_NO
       FROM SALE
       WHERE DOCUMENT_NO > 0
       GROUP BY SALE_TYPE_ID, DOCUMENT_NO
       HAVING COUNT(*) > 1)",
};

} // namespace

QStringList FaultsInBooks(TDatabase& Database)
{
    TTransaction Reading(Database, TTransaction::EWait::Snapshot);
    QStringList Faults;
    for (const char* Sql : BookChecks)
        ForEachRow(Reading, Sql, {}, [&](const TStatement& Row) { Faults += Row.Value(0).toString(); });
    return Faults;
}
