#include "Src/core/documents/InvCor.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/DocumentNumbers.h"

int NextInvCorNo(int DocumentTypeID)
{
    return NextNumber("INV_COR", {{"DOCUMENT_TYPE_ID", DocumentTypeID}});
}

TInsertedInvCor InsertInvCor(const TInvCorHeader& Header)
{
    const TInsertedInvCor New{NextID("INV_COR_ID"), NextInvCorNo(Header.TypeID)};
    ExecSQL(
        R"(INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, DOCUMENT_DATE, USER_ID, REMARK, CUSTOMER_ID,
                                DELIVERY_ID)
           VALUES (:ID, :TYPE, :NO, :MOMENT, :USER_ID, :REMARK, :CUSTOMER, :DELIVERY))",
        {{"ID", New.ID},
         {"TYPE", Header.TypeID},
         {"NO", New.No},
         {"MOMENT", Header.Date},
         {"USER_ID", Header.UserID},
         {"REMARK", Header.Remark},
         {"CUSTOMER", Header.CustomerID},
         {"DELIVERY", Header.DeliveryID}});
    return New;
}

bool TakeWithInvCor(int InvCorID, int DeliveryItemID, int Quantity, const QVariant& CountedAt)
{
    if (!TakeQuantity(DeliveryItemID, Quantity))
        return false;
    const TParams Line{{"DOC", InvCorID}, {"LOT", DeliveryItemID}};
    const QVariant ID = GetQueryValue(R"(SELECT MIN(ID)
                                         FROM INV_COR_ITEM
                                         WHERE INV_COR_ID = :DOC AND DELIVERY_ITEM_ID = :LOT
                                           AND CAST(COUNTED_AT AS DATE) IS NOT DISTINCT FROM CAST(:DAY_OF AS DATE))",
                                      Line + TParams{{"DAY_OF", CountedAt.toDate()}});
    if (ID.isNull())
        ExecSQL(
            R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, OLD_QUANTITY_LEFT, COUNTED_AT)
               SELECT NEXT VALUE FOR INV_COR_ITEM_ID, :DOC, ID, 0 - :TAKEN, QUANTITY_LEFT + :TAKEN, CAST(:MOMENT AS TIMESTAMP)
               FROM DELIVERY_ITEM
               WHERE ID = :LOT)",
            Line + TParams{{"TAKEN", Quantity}, {"MOMENT", CountedAt}});
    else
        ExecSQL("UPDATE INV_COR_ITEM SET QUANTITY = QUANTITY - :TAKEN WHERE ID = :ID",
                {{"ID", ID}, {"TAKEN", Quantity}});
    if (!ID.isNull() && !CountedAt.isNull()) // a wrong count that was taken back
        ExecSQL("DELETE FROM INV_COR_ITEM WHERE ID = :ID AND QUANTITY = 0", {{"ID", ID}});
    return true;
}

void RefuseDayBeforeDelivery(int InvCorID)
{
    const QVariantList Lot = GetQueryValue(R"(SELECT FIRST 1 A.CYR_NAME, D.DEL_DATE
                                              FROM INV_COR C
                                              JOIN INV_COR_ITEM I ON I.INV_COR_ID = C.ID
                                              JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                                              JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                              JOIN ARTICLE A ON A.ID = L.ARTICLEID
                                              WHERE C.ID = :ID AND CAST(D.DEL_DATE AS DATE) > CAST(C.DOCUMENT_DATE AS DATE))",
                                           {{"ID", InvCorID}})
                                 .toList();
    if (!Lot.isEmpty())
        throw EWrongDay(Format("%s е доставена на %s.\r\nДокументът не може да е с по-ранна дата.",
                               {Lot[0], FormatDateTime("dd.mm.yyyy", Lot[1].toDateTime())}));
}
