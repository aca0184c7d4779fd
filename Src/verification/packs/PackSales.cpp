#include "Src/verification/packs/PackSales.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/verification/commands/CommandType.h"

TPackSale FindSaleOfPack(int PackID, int OtherThanSaleID)
{
    const auto Found =
        OpenQuery(R"(
        SELECT FIRST 1 S.ID, S.DOCUMENT_NO, S.SALE_DATE
        FROM EMVS_PACK_OPERATION O
        JOIN EMVS_SALE_ITEM_INFO P ON P.EMVS_PACK_OPERATION_ID = O.ID + 0  -- the search begins with the pack
        JOIN SALE_ITEM I ON I.ID = P.SALE_ITEM_ID
        JOIN SALE S ON S.ID = I.SALE_ID
        WHERE O.EMVS_PACK_ID = :PACK AND S.ID <> :SALE
          AND I.GIVEN_QUANTITY > (SELECT COALESCE(-SUM(C.DELTA_QUANTITY), 0) FROM SALE_COR_ITEM C WHERE C.SALE_ITEM_ID = I.ID)
          AND NOT EXISTS (SELECT 1
                          FROM EMVS_PACK_OPERATION B
                          WHERE B.EMVS_PACK_ID = O.EMVS_PACK_ID AND B.ID > O.ID AND B.EMVS_COMMAND_TYPE_ID = :REACTIVATED)
        ORDER BY S.ID DESC)",
                  {{"PACK", PackID}, {"SALE", OtherThanSaleID}, {"REACTIVATED", ctReactivate}});
    if (Found->IsEmpty())
        return {};
    return {(*Found)["ID"].AsInteger(), "продажба № " + (*Found)["DOCUMENT_NO"].AsString() + " от " +
                                            (*Found)["SALE_DATE"].AsDateTime().toString("dd.MM.yyyy HH:mm")};
}
