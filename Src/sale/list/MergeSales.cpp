#include "Src/sale/list/MergeSales.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/sale/model/SaleArithmetic.h"

namespace {

struct TMergedSale {
    int ID;
    QDateTime Date;
    QVariant IsTaxed, PaymentType, Customer, HasReceipt, ExportedTo;
    Currency Total;
};

Currency TotalOf(int SaleID)
{
    return GetQueryValue("SELECT TOTAL FROM SP_SALE_TOTAL(:ID)", {{"ID", SaleID}}).value<Currency>();
}

// Reads the sale anew, now that the locks are held.
TMergedSale ReadMergedSale(int ID)
{
    const QVariantList Row = GetQueryValue(R"(SELECT SALE_DATE, IS_TAXED, PAYMENT_TYPE_ID, CUSTOMER_ID,
                                                     COALESCE(IS_TICKET_PRINTED, 'F'), (SELECT COUNTRY_CODE FROM SESPA_SALE WHERE ID = S.ID)
                                              FROM SALE S
                                              WHERE ID = :ID AND INVOICE_NO IS NULL
                                                AND NOT EXISTS (SELECT 1 FROM SALE_COR C WHERE C.SALE_ID = S.ID))",
                                           {{"ID", ID}})
                                 .toList();
    if (Row.isEmpty())
        throw EError("Една от продажбите е променена от друго работно място. Изберете продажбите отново.");
    const QVariant Told = GetQueryValue(R"(SELECT DOCUMENT_NO
                                           FROM SALE
                                           WHERE ID = :ID AND ID IN (SELECT ID FROM LOYALTY_SALE
                                                                     UNION SELECT ID FROM PARTNER_SALE
                                                                     UNION SELECT ID FROM FUND_SALE))",
                                        {{"ID", ID}});
    if (!Told.isNull()) // services and partners know this sale by its number
        throw EError(
            Format("Продажба %d е с точки, с карта или по заявка на партньор и не може да се обедини.\n"
                   "Издайте ѝ отделна фактура.",
                   {Told}));
    return {ID, Row[0].toDateTime(), Row[1], Row[2], Row[3], Row[4], Row[5], TotalOf(ID)};
}

// A sale has one line of a lot. Where both sales have one, the second line gets a lot of its own: it is cut
// off the first, credited alike by the supplier, and came by the same transfer.
void SplitSharedLots(int SaleID, int TargetID)
{
    const auto Lines = OpenQuery(R"(SELECT SI.ID, SI.DELIVERY_ITEM_ID, SI.GIVEN_QUANTITY
                                    FROM SALE_ITEM SI
                                    WHERE SI.SALE_ID = :SALE
                                      AND EXISTS (SELECT 1 FROM SALE_ITEM T
                                                  WHERE T.SALE_ID = :TARGET AND T.DELIVERY_ITEM_ID = SI.DELIVERY_ITEM_ID))",
                                 {{"SALE", SaleID}, {"TARGET", TargetID}});
    for (int Row = 0, Count = Lines->RowCount(); Row < Count; ++Row) {
        const QVariant Old = Lines->Value(Row, "DELIVERY_ITEM_ID"),
                       Quantity = Lines->Value(Row, "GIVEN_QUANTITY");
        const int New = NextID("DELIVERY_ITEM_ID");
        ExecSQL(
            QString(R"(INSERT INTO DELIVERY_ITEM (ID, QUANTITY, QUANTITY_LEFT, %1)
                       SELECT :NEW_ID, :QUANTITY, 0, %1 FROM DELIVERY_ITEM WHERE ID = :OLD_ID)")
                .arg(
                    "DELIVERY_ID, PARCEL_ID, ARTICLEID, SHELF_ID, MEASURE_ID, SUPPLIER_UNIT_PRICE, "
                    "SUPPLIER_DISCOUNT, BUY_PRICE, OVERRATE, SALE_PRICE, VAT, CERTIFICATE_NO, CERTIFICATE_DATE, "
                    "STICKER, REBATE, IS_NOT_FOR_SALE"),
            {{"NEW_ID", New}, {"QUANTITY", Quantity}, {"OLD_ID", Old}});
        if (ExecSQL(
                "UPDATE DELIVERY_ITEM SET QUANTITY = QUANTITY - :QUANTITY WHERE ID = :ID AND QUANTITY >= :QUANTITY",
                {{"QUANTITY", Quantity}, {"ID", Old}}) == 0)
            throw EError(
                "Доставката на продадена стока е коригирана и тези продажби не могат да се обединят.\n"
                "Издайте им отделни фактури.");
        ExecSQL(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE, OLD_QUANTITY_LEFT)
                   SELECT NEXT VALUE FOR INV_COR_ITEM_ID, INV_COR_ID, :NEW_ID, DELTA_PRICE, :QUANTITY
                   FROM INV_COR_ITEM
                   WHERE DELIVERY_ITEM_ID = :OLD_ID AND DELTA_PRICE <> 0)",
                {{"NEW_ID", New}, {"QUANTITY", Quantity}, {"OLD_ID", Old}});
        ExecSQL(R"(INSERT INTO SALE_PRICE_COR_ITEM (ID, SALE_PRICE_COR_ID, DELIVERY_ITEM_ID, QUANTITY_LEFT,
                                                OLD_SALE_PRICE, NEW_SALE_PRICE)
                   SELECT NEXT VALUE FOR SALE_PRICE_COR_ITEM_ID, SALE_PRICE_COR_ID, :NEW_ID, 0,
                          OLD_SALE_PRICE, NEW_SALE_PRICE
                   FROM SALE_PRICE_COR_ITEM
                   WHERE DELIVERY_ITEM_ID = :OLD_ID)",
                {{"NEW_ID", New}, {"OLD_ID", Old}});
        ExecSQL(R"(INSERT INTO STORE_TRANSFER_ITEM (ID, STORE_TRANSFER_ID, SRC_DEL_ITEM_ID, DEST_DEL_ITEM_ID)
                   SELECT NEXT VALUE FOR STORE_TRANSFER_ITEM_ID, STORE_TRANSFER_ID, SRC_DEL_ITEM_ID, :NEW_ID
                   FROM STORE_TRANSFER_ITEM
                   WHERE DEST_DEL_ITEM_ID = :OLD_ID)",
                {{"NEW_ID", New}, {"OLD_ID", Old}});
        ExecSQL("UPDATE SALE_ITEM SET DELIVERY_ITEM_ID = :LOT WHERE ID = :ID",
                {{"LOT", New}, {"ID", Lines->Value(Row, "ID")}});
    }
}

void MoveSaleInto(int SaleID, int TargetID)
{
    const TParams Both = {{"SALE", SaleID}, {"TARGET", TargetID}};
    SplitSharedLots(SaleID, TargetID);
    ExecSQL(R"(UPDATE SALE_ITEM
               SET SOLD_AT = COALESCE(SOLD_AT, (SELECT SALE_DATE FROM SALE WHERE ID = :SALE))
               WHERE SALE_ID = :SALE)",
            {{"SALE", SaleID}});
    for (const QString Table : {"SALE_ITEM", "SALE_PAYMENT", "FUND_SALE_ITEM", "NHIS_SALE"})
        ExecSQL("UPDATE " + Table + " SET SALE_ID = :TARGET WHERE SALE_ID = :SALE", Both);
    ExecSQL(R"(MERGE INTO SALE_MIXED_PAYMENT T
               USING (SELECT PAYMENT_TYPE_ID, PAYMENT_AMOUNT FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :SALE) M
               ON T.SALE_ID = :TARGET AND T.PAYMENT_TYPE_ID = M.PAYMENT_TYPE_ID
               WHEN MATCHED THEN UPDATE SET PAYMENT_AMOUNT = T.PAYMENT_AMOUNT + M.PAYMENT_AMOUNT
               WHEN NOT MATCHED THEN INSERT (ID, SALE_ID, PAYMENT_TYPE_ID, PAYMENT_AMOUNT)
                   VALUES (NEXT VALUE FOR SALE_MIXED_PAYMENT_ID, :TARGET, M.PAYMENT_TYPE_ID, M.PAYMENT_AMOUNT))",
            Both);
    ExecSQL("EXECUTE PROCEDURE SP_DELETE_SALE(:SALE, :USER_ID)",
            {{"SALE", SaleID}, {"USER_ID", GetCurrentUserID()}});
}

} // namespace

void RefuseOtherPayment(const QVariant& PaymentType, const QVariant& Wanted)
{
    if (PaymentType != Wanted)
        throw EError("Избрани са продажби с различни типове плащания!\r\n"
                     "Можете да обедините само продажби с един и същи тип плащане.");
}

int MergeSales(const QList<int>& SaleIDs)
{
    int TargetID = -1;
    ChangeDatabase({lkSales, lkStock, lkArticles, lkMoves}, [&] {
        std::vector<TMergedSale> Sales;
        std::ranges::transform(SaleIDs, std::back_inserter(Sales), ReadMergedSale);
        const TMergedSale& Target = *std::ranges::max_element(Sales, {}, &TMergedSale::Date);
        for (const TMergedSale& Sale : Sales) {
            if (Sale.IsTaxed != Target.IsTaxed)
                throw EError("Избрани са продажби с различно облагане с ДДС!\r\n"
                             "Издайте им отделни фактури.");
            RefuseOtherPayment(Sale.PaymentType, Target.PaymentType);
            if (Sale.HasReceipt != Target.HasReceipt) // the receipt would be printed twice, or never
                throw EError("Избрани са продажби с издадена и без издадена касова бележка!\r\n"
                             "Издайте първо бележките или отделни фактури.");
            if (Sale.ExportedTo != Target.ExportedTo) // the drug agency is told of each export
                throw EError("Избрани са продажби за различни държави!\r\nИздайте им отделни фактури.");
            if (Sale.Customer != Target.Customer) // changed elsewhere since they were listed
                throw EError("Избрани са продажби на различни клиенти. Изберете продажбите отново.");
            if (Sale.ID != Target.ID)
                MoveSaleInto(Sale.ID, Target.ID);
        }
        const Currency Paid = SumOf(Sales, &TMergedSale::Total), Merged = TotalOf(Target.ID);
        if (Merged != Paid)
            throw EError(
                Format("Обединени, избраните продажби биха имали обща сума %m, а по бележките им тя е "
                       "%m!\r\nИздайте им отделни фактури или изберете други продажби.",
                       {Merged, Paid}));
        TargetID = Target.ID;
    });
    return TargetID;
}
