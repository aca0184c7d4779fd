#include "Src/stock/quick-inventory/QuickInventory.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

const char QuickInventoryIsOpen[] = "Протоколът е вече започнат!";
const char NoQuickInventory[] = "Няма започнат протокол за инвентаризация!";

// Conditions for what the protocol C with the quick inventory I counts: an article A, and a delivery D.
static const QString InQuickScope = R"(
    (COALESCE(C.SHELFS, '') = '' OR ',' || C.SHELFS || ',' CONTAINING ',' || COALESCE(A.SHELF_ID, 0) || ',')
    AND (COALESCE(I.ARTICLE_GROUPS, '') = '' OR ',' || I.ARTICLE_GROUPS || ',' CONTAINING ',' || A.GROUP_ID || ','))";
static const QString InQuickStore = "C.DOCUMENT_TYPE_ID IN (14, IIF(D.DEL_TYPE_ID = 2, 13, 12))";

void OpenQuickInventory(const TQuickInventory& Inventory)
{
    TDVExecWaitForm Wait("Моля, изчакайте...");
    Wait.Show();
    RecountAllArticles();
    ChangeDatabase({lkIssueDocuments, lkInventories}, [&] {
        if (QuickInventoryID())
            throw EError(QuickInventoryIsOpen);
        if (Inventorisation.IsActive(true))
            throw EError("Междувременно е започната инвентаризация от друг компютър.");
        ExecStoredProc("SP_ADD_IMEDIATE_INV_COR", {{"USER_ID", GetCurrentUserID()},
                                                   {"DOC_TYPE_ID", Inventory.TypeID},
                                                   {"REMARK", Inventory.Remark},
                                                   {"A_SHELFS", Inventory.Shelves.join(',')},
                                                   {"A_GROUPS", Inventory.Groups.join(',')},
                                                   {"START_DATE", N18Now()}});
        PostDatabaseEvent("IMED_INV_START");
    });
    Inventorisation.IsImmediateActive(true);
}

int QuickInventoryID()
{
    return GetQueryValue("SELECT ID FROM INV_COR WHERE DOCUMENT_TYPE_ID IN (12, 13, 14)").toInt();
}

void FinishQuickInventory(int ID)
{
    ChangeDatabase({lkIssueDocuments, lkInventories}, [&] {
        if (QuickInventoryID() != ID)
            throw EError(NoQuickInventory);
        ExecStoredProc("SP_FINISH_IMEDIATE_INVENTORY", {{"END_DATE", N18Now()}});
        PostDatabaseEvent("IMED_INV_END");
    });
    Inventorisation.IsImmediateActive(true);
}

QString QuickInventoryLotsSql(bool CountedOnly)
{
    const QString Articles = CountedOnly ? R"(LEFT JOIN INVENTORIZED_ITEMS X ON X.INV_COR_ID = C.ID
                                              LEFT JOIN ARTICLE A ON A.ID = X.ARTICLE_ID)"
                                         : R"(LEFT JOIN ARTICLE A ON TRUE
                                              LEFT JOIN INVENTORIZED_ITEMS X ON X.INV_COR_ID = C.ID
                                                                            AND X.ARTICLE_ID = A.ID)";
    return QString(R"(
        SELECT DELIVERY_ITEM_ID, DEL_TYPE_ID, SHELF_NAME, ARTICLE_ID, ARTICLE_NAME, SUPPLIER_NAME, PARCEL_NO,
               EXPIRY_DATE, COUNTED_AS, MOVED INV_COR_ITEM_QUANTITY, QUANTITY_FOUND - COALESCE(MOVED, 0) QUANTITY_LEFT,
               QUANTITY_FOUND, COALESCE(MOVED, 0) QUANTITY_DELTA
        FROM (SELECT L.ID DELIVERY_ITEM_ID, D.DEL_TYPE_ID, H.NAME SHELF_NAME, A.ID ARTICLE_ID, A.CYR_NAME ARTICLE_NAME,
                     S.NAME SUPPLIER_NAME, P.PARCEL_NO, P.EXPIRY_DATE, MAX(X.ID) COUNTED_AS,
                     L.QUANTITY_LEFT QUANTITY_FOUND,
                     MAX((SELECT SUM(QUANTITY) FROM INV_COR_ITEM
                          WHERE DELIVERY_ITEM_ID = L.ID AND INV_COR_ID + 0 = C.ID)) MOVED
              FROM INV_COR C
              LEFT JOIN INVENT_PROCESS_INFO I ON I.ID = C.ID
              %1
              LEFT JOIN DELIVERY_ITEM L ON L.ARTICLEID = A.ID
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
              LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
              LEFT JOIN SHELF H ON H.ID = A.SHELF_ID
              WHERE C.DOCUMENT_TYPE_ID IN (12, 13, 14) AND (X.ID IS NOT NULL OR %2) AND %3
              GROUP BY 1, 2, 3, 4, 5, 6, 7, 8, 10)
        WHERE QUANTITY_FOUND > 0 OR MOVED IS NOT NULL
        ORDER BY %4)")
        .arg(Articles, InQuickScope, InQuickStore,
             CountedOnly ? "COUNTED_AS DESC" : "SHELF_NAME, ARTICLE_NAME");
}

bool IsOnCountedShelves(int ArticleID)
{
    return QueryHasRows(R"(SELECT 1
                           FROM INV_COR C
                           LEFT JOIN INVENT_PROCESS_INFO I ON I.ID = C.ID
                           LEFT JOIN ARTICLE A ON A.ID = :ID
                           WHERE C.DOCUMENT_TYPE_ID IN (12, 13, 14) AND )" +
                            InQuickScope,
                        {{"ID", ArticleID}});
}

TQuickCount::TQuickCount(int ArticleID) : TArticleCount(ArticleID)
{
    AddLots(*OpenQuery(
        R"(SELECT L.ID LOT_ID, L.PARCEL_ID, D.SUPPLIER_ID, D.DEL_TYPE_ID DELIVERY_TYPE_ID, L.BUY_PRICE,
                  L.SALE_PRICE, X.DELTA_PRICE, P.PARCEL_NO, P.EXPIRY_DATE, S.NAME SUPPLIER_NAME,
                  FN_LOT_PRESENT(L.ID, NULL) QUANTITY_LEFT, 0 QUANTITY_DELTA, L.SHELF_ID
           FROM DELIVERY_ITEM L
           LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
           LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
           LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
           LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID) X ON TRUE
           LEFT JOIN INV_COR C ON C.ID = :PROTOCOL
           WHERE L.ARTICLEID = :ID AND )" +
            InQuickStore + " ORDER BY L.QUANTITY_LEFT = 0, D.DEL_TYPE_ID, L.ID DESC",
        {{"ID", ArticleID}, {"PROTOCOL", FProtocolID}}));
}

int TQuickCount::CountedAs() const
{
    return GetQueryValue(
               "SELECT MAX(ID) FROM INVENTORIZED_ITEMS WHERE INV_COR_ID = :PROTOCOL AND ARTICLE_ID = :ID",
               {{"PROTOCOL", FProtocolID}, {"ID", ArticleID}})
        .toInt();
}

void TQuickCount::Save()
{
    ChangeDatabase({lkStock, lkIssueDocuments, lkInventories}, [this] {
        RefuseWhenOver();
        FollowStock([](const TCountedLots& Row) { return GetLotPresent(Row.LotID); },
                    CountedAs() != FWasCountedAs);
        for (const TCountedLots& Row : Lots) {
            if (Row.Found != Row.Left &&
                !TakeWithInvCor(FProtocolID, Row.LotID, Row.Left - Row.Found, N18Now()))
                throw EError("Количеството на партидата не може да бъде под нулата.");
            if (Row.ShelfID != Row.StoredShelfID)
                ExecSQL("UPDATE DELIVERY_ITEM SET SHELF_ID = :SHELF WHERE ID = :ID",
                        {{"SHELF", Row.ShelfID}, {"ID", Row.LotID}});
        }
        const TParams Counted{{"PROTOCOL", FProtocolID}, {"ID", ArticleID}};
        ExecSQL("DELETE FROM INVENTORIZED_ITEMS WHERE INV_COR_ID = :PROTOCOL AND ARTICLE_ID = :ID", Counted);
        ExecSQL(R"(INSERT INTO INVENTORIZED_ITEMS (ID, INV_COR_ID, ARTICLE_ID)
                   VALUES (NEXT VALUE FOR INVENTORIZED_ITEMS_ID, :PROTOCOL, :ID))",
                Counted);
        PostDatabaseEvent("INV_REFRESH");
    });
}
