#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/stock/inventory/Inventory.h"

TInventorisationItem::TInventorisationItem(int ArticleID) : TArticleCount(ArticleID)
{
    AddLots(*OpenQuery(R"(SELECT G.*, P.PARCEL_NO, P.EXPIRY_DATE, S.NAME SUPPLIER_NAME
                          FROM SP_INVENTORY_GROUPS(:ID, :STORE) G
                          LEFT JOIN PARCEL P ON P.ID = G.PARCEL_ID
                          LEFT JOIN SUPPLIER S ON S.ID = G.SUPPLIER_ID
                          ORDER BY G.DELIVERY_TYPE_ID, G.QUANTITY_LEFT = 0, G.LOT_ID DESC)",
                       {{"ID", ArticleID}, {"STORE", int(InventoryStore())}}));
}

void TInventorisationItem::FindNothing()
{
    for (TCountedLots& Row : Lots) {
        Row.Found = 0;
        if (Row.Left == 0)
            Row.ShelfID = 0;
    }
}

void TInventorisationItem::FindAsBooked()
{
    for (TCountedLots& Row : Lots) {
        Row.Found = Row.Left;
        Row.ShelfID = 0;
    }
}

bool TInventorisationItem::IsOver() const
{
    return !QueryHasRows("SELECT ID FROM ARTICLE WHERE ID = :ID AND IS_INVENTORISED = 'T'",
                         {{"ID", ArticleID}});
}

void TInventorisationItem::Save()
{
    ChangeDatabase({lkStock, lkInventories}, [this] {
        SaveQuietly();
        PostDatabaseEvent("INV_REFRESH");
    });
}

void TInventorisationItem::SaveQuietly()
{
    ChangeDatabase({lkStock, lkInventories}, [this] {
        RefuseWhenOver();
        const TInventorisationItem Now(ArticleID);
        const auto Present = [&Now](const TCountedLots& Row) {
            for (const TCountedLots& Same : Now.Lots)
                if (Same.LotID == Row.LotID)
                    return Same;
            return Row;
        };
        FollowStock([&](const TCountedLots& Row) { return Present(Row).Left; });
        for (TCountedLots& Row : Lots) {
            const int There = Present(Row).StoredFound;
            Settle(Row.Found, Row.StoredFound, There,
                   Format("намереното от партида %s (там е %s, а тук %s)",
                          {Row.ParcelNo, Text(There), Text(Row.Found)}));
            Row.StoredFound = There;
        }
        if (!QueryHasRows("SELECT ID FROM INVENTORY_CHECK WHERE ARTICLE_ID = :ID", {{"ID", ArticleID}}))
            ExecSQL(
                "INSERT INTO INVENTORY_CHECK (ID, ARTICLE_ID) VALUES (NEXT VALUE FOR INVENTORY_CHECK_ID, :ID)",
                {{"ID", ArticleID}});
        for (const TCountedLots& Row : Lots)
            if (Row.IsChanged())
                Store(Row);
    });
}

void TInventorisationItem::Store(const TCountedLots& Row) const
{
    const TParams Key{{"PARCEL", Row.ParcelID},
                      {"SUPPLIER", Row.SupplierID},
                      {"STORE", Row.DeliveryType},
                      {"BUY", Row.BuyPrice},
                      {"SALE", Row.SalePrice}};
    for (const auto Old =
             OpenQuery("SELECT ID FROM SP_INVENTORY_COUNTS(:PARCEL, :SUPPLIER, :STORE, :BUY, :SALE)", Key);
         !Old->IsEof(); Old->Next())
        ExecSQL("DELETE FROM INVENTORY_TEMP WHERE ID = :ID", {{"ID", Old->Field("ID").Value()}});
    if (Row.Found == Row.Left && Row.ShelfID == 0)
        return;
    ExecSQL(
        R"(INSERT INTO INVENTORY_TEMP (ID, PARCEL_ID, SUPPLIER_ID, DELIVERY_TYPE_ID, BUY_PRICE, SALE_PRICE,
                                       DELTA_PRICE, QUANTITY_DELTA, SHELF_ID)
           VALUES (NEXT VALUE FOR INVENTORY_TEMP_ID, :PARCEL, :SUPPLIER, :STORE, :BUY, :SALE, :DELTA_PRICE,
                   :DELTA, :SHELF))",
        Key + TParams{{"DELTA_PRICE", Row.DeltaPrice},
                      {"DELTA", Row.Found - Row.Left},
                      {"SHELF", Row.ShelfID ? QVariant(Row.ShelfID) : QVariant()}});
}
