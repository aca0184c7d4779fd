#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/counter/document/SaleLine.h"

class TPrescriptionItem;

// What a line of a prescription takes from one lot: a row of SALE_ITEM and one of PRESCRIPTION_ITEM. The part
// is sold at the price of its line. The lot's own prices only suggest that price and limit the discount.
class TRpDelivery : public TLotPart {
public:
    TRpDelivery(TPrescriptionItem& Item, const TLot& Lot);

    TPrescriptionItem& Item;
    QString Sticker;
    Currency SalePrice;
    Currency BuyPrice;
    Currency SupplierUnitPriceVAT;

    void SetLot(const TLot& Lot); // takes over all but the sticker
    void SetGivenQuantity(int Quantity) { FGivenQuantity = Quantity; }

    Currency PatientAmount() const;
    Currency MinimumPackPrice() const; // the lowest price that leaves the pharmacy's margin

    TItemRow Row() const override; // the last part gets the rest of the line's amounts
    void StoreOwnRows(bool IsNew) override;
};
