#include "Src/core/documents/DocumentQueries.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"

bool SaleHasPayments(int SaleID)
{
    return QueryHasRows("SELECT FIRST 1 ID FROM SALE_PAYMENT WHERE SALE_ID = :ID", {{"ID", SaleID}});
}

bool SaleHasInventoriedArticles(int SaleID)
{
    constexpr int AllStores = 0, FreeSale = 1, Consignment = 3;
    const int Store = GetQueryValue("SELECT INVENTORY_INFO FROM COMPANY_DATA").toString().toInt();
    return QueryHasRows(R"(SELECT FIRST 1 A.ID
                           FROM SALE S
                           JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
                           LEFT JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
                           WHERE S.ID = :ID AND A.IS_INVENTORISED = 'T'
                             AND (S.SALE_TYPE_ID = :SALE_TYPE_ID OR CAST(:ALL_STORES AS INTEGER) = 1))",
                        {{"ID", SaleID},
                         {"SALE_TYPE_ID", Store == Consignment ? FreeSale : Store},
                         {"ALL_STORES", Store == AllStores ? 1 : 0}});
}

bool IsStoreCounted(TDeliveryKind Store)
{
    constexpr int AllStores = 0;
    const int Counted = GetQueryValue("SELECT INVENTORY_INFO FROM COMPANY_DATA").toInt();
    return Counted == AllStores || Counted == StoreID(Store) ||
           (Store == dkConsignment && Counted == StoreID(dkFreeSale)); // which is counted for both
}

bool InventoryHasFullInfo(int InvCorID)
{
    return QueryHasRows("SELECT FIRST 1 ID FROM INVENTORY_FULL_INFO WHERE INV_COR_ID = :ID",
                        {{"ID", InvCorID}});
}

QString GetCustomerName(int CustomerID)
{
    return GetQueryValue("SELECT NAME FROM CUSTOMER WHERE ID = :ID", {{"ID", CustomerID}}).toString();
}

int GetDistributorSupplierID()
{
    const QVariant ID = GetQueryValue("SELECT ID FROM SUPPLIER WHERE STICKER = 'LA'");
    return ID.isNull() ? -1 : ID.toInt();
}

void GetMonthToDatePeriod(QDate& First, QDate& Last)
{
    Last = N18Date();
    First = QDate(Last.year(), Last.month(), 1);
}

void GetHalfMonthPeriod(QDate Day, QDate& First, QDate& Last)
{
    const bool IsFirstHalf = Day.day() <= 15;
    First = QDate(Day.year(), Day.month(), IsFirstHalf ? 1 : 16);
    Last = QDate(Day.year(), Day.month(), IsFirstHalf ? 15 : Day.daysInMonth());
}
