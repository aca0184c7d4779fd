#include "Src/deliveries/price-changes/SalePriceCorrection.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"

bool TSalePriceCorrection::TakesMore() const
{
    return QueryHasRows(R"(SELECT 1 FROM SALE_PRICE_COR
                           WHERE ID = (SELECT MAX(ID) FROM SALE_PRICE_COR) AND ID = :ID AND DOCUMENT_DATE >= :TODAY)",
                        {{"ID", *FID}, {"TODAY", N18Date()}});
}

void TSalePriceCorrection::Begin()
{
    OnRollback([ID = FID, Before = *FID] { *ID = Before; });
    *FID = NextID("SALE_PRICE_COR_ID");
    ExecSQL(R"(INSERT INTO SALE_PRICE_COR (ID, USER_ID, DOCUMENT_NO, DOCUMENT_DATE, REMARK)
               VALUES (:ID, :USER_ID, :DOCUMENT_NO, :DOCUMENT_DATE, :REMARK))",
            {{"ID", *FID},
             {"USER_ID", GetCurrentUserID()},
             {"DOCUMENT_NO", GetMaxValue("DOCUMENT_NO", "SALE_PRICE_COR") + 1},
             {"DOCUMENT_DATE", N18Now()},
             {"REMARK", FRemark}});
}

void TSalePriceCorrection::Note(const TSalePriceCorrectionItem& Item)
{
    ChangeDatabase({lkPriceCorrections}, [&] {
        if (!TakesMore())
            Begin();
        const TParams Line{{"ID", *FID}, {"LOT", Item.DeliveryItemID}}, New{{"NEW", Item.NewSalePrice}};
        const QString OfLot = " WHERE SALE_PRICE_COR_ID = :ID AND DELIVERY_ITEM_ID = :LOT";
        if (QueryHasRows("SELECT 1 FROM SALE_PRICE_COR_ITEM" + OfLot, Line))
            ExecSQL("UPDATE SALE_PRICE_COR_ITEM SET NEW_SALE_PRICE = :NEW" + OfLot, Line + New);
        else
            ExecSQL(R"(INSERT INTO SALE_PRICE_COR_ITEM (
                           ID, SALE_PRICE_COR_ID, DELIVERY_ITEM_ID, QUANTITY_LEFT, OLD_SALE_PRICE, NEW_SALE_PRICE)
                       VALUES (NEXT VALUE FOR SALE_PRICE_COR_ITEM_ID, :ID, :LOT, :LEFT, :OLD, :NEW))",
                    Line + New + TParams{{"LEFT", Item.QuantityLeft}, {"OLD", Item.OldSalePrice}});

        // Deletes lines whose price is back at what it was.
        ExecSQL(
            "DELETE FROM SALE_PRICE_COR_ITEM WHERE SALE_PRICE_COR_ID = :ID AND NEW_SALE_PRICE = OLD_SALE_PRICE",
            {{"ID", *FID}});
        ExecSQL(R"(DELETE FROM SALE_PRICE_COR C
                   WHERE ID = :ID AND NOT EXISTS (SELECT 1 FROM SALE_PRICE_COR_ITEM WHERE SALE_PRICE_COR_ID = C.ID))",
                {{"ID", *FID}});
    });
}

void TSalePriceCorrection::SetRemark(const QString& Remark)
{
    FRemark = Remark.left(200);
    ChangeDatabase({}, [this] {
        ExecSQL("UPDATE SALE_PRICE_COR SET REMARK = :REMARK WHERE ID = :ID",
                {{"ID", *FID}, {"REMARK", FRemark}});
    });
}
