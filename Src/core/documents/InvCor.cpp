#include "Src/core/documents/InvCor.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/DocumentNumbers.h"

int NextInvCorNo(int DocumentTypeID)
{
    return NextNumber("INV_COR", {{"DOCUMENT_TYPE_ID", DocumentTypeID}});
}

TInsertedInvCor InsertInvCor(const TInvCorHeader& Header)
{
    const TInsertedInvCor New{Header.ReservedID > 0 ? Header.ReservedID : NextID("INV_COR_ID"),
                              NextInvCorNo(Header.TypeID)};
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
    const TParams Line{{"DOC", InvCorID}, {"LOT", DeliveryItemID}, {"MOMENT", CountedAt}};
    const QVariant ID = GetQueryValue(R"(SELECT MIN(ID)
                                         FROM INV_COR_ITEM
                                         WHERE INV_COR_ID = :DOC AND DELIVERY_ITEM_ID = :LOT
                                           AND COUNTED_AT IS NOT DISTINCT FROM :MOMENT)",
                                      Line);
    if (ID.isNull())
        ExecSQL(
            R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, OLD_QUANTITY_LEFT, COUNTED_AT)
                   SELECT NEXT VALUE FOR INV_COR_ITEM_ID, :DOC, ID, 0 - :TAKEN, QUANTITY_LEFT + :TAKEN, CAST(:MOMENT AS TIMESTAMP)
                   FROM DELIVERY_ITEM
                   WHERE ID = :LOT)",
            Line + TParams{{"TAKEN", Quantity}});
    else
        ExecSQL("UPDATE INV_COR_ITEM SET QUANTITY = QUANTITY - :TAKEN WHERE ID = :ID",
                {{"ID", ID}, {"TAKEN", Quantity}});
    return true;
}
