#include "Src/deliveries/price-changes/SalePriceCorrection.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"

void TSalePriceCorrection::MergeItem(const TSalePriceCorrectionItem& Item)
{
    const auto Known =
        std::ranges::find(FItems, Item.DeliveryItemID, &TSalePriceCorrectionItem::DeliveryItemID);
    if (Known != FItems.end())
        Known->NewSalePrice = Item.NewSalePrice;
    else if (Item.IsChanged())
        FItems.push_back(Item);
}

void TSalePriceCorrection::Save()
{
    if (std::ranges::any_of(FItems, &TSalePriceCorrectionItem::IsChanged))
        ChangeDatabase({lkPriceCorrections}, [this] {
            const int ID = NextID("SALE_PRICE_COR_ID");
            ExecSQL(R"(INSERT INTO SALE_PRICE_COR (ID, USER_ID, DOCUMENT_NO, DOCUMENT_DATE, REMARK)
                       VALUES (:ID, :USER_ID, :DOCUMENT_NO, :DOCUMENT_DATE, :REMARK))",
                    {{"ID", ID},
                     {"USER_ID", GetCurrentUserID()},
                     {"DOCUMENT_NO", GetMaxValue("DOCUMENT_NO", "SALE_PRICE_COR") + 1},
                     {"DOCUMENT_DATE", N18Now()},
                     {"REMARK", Remark.left(200)}});
            for (const TSalePriceCorrectionItem& Item : FItems)
                if (Item.IsChanged())
                    ExecSQL(R"(INSERT INTO SALE_PRICE_COR_ITEM (
                                   ID, SALE_PRICE_COR_ID, DELIVERY_ITEM_ID, QUANTITY_LEFT, OLD_SALE_PRICE, NEW_SALE_PRICE)
                               VALUES (NEXT VALUE FOR SALE_PRICE_COR_ITEM_ID, :ID, :LOT, :LEFT, :OLD, :NEW))",
                            {{"ID", ID},
                             {"LOT", Item.DeliveryItemID},
                             {"LEFT", Item.QuantityLeft},
                             {"OLD", Item.OldSalePrice},
                             {"NEW", Item.NewSalePrice}});
        });
    *this = {};
}
