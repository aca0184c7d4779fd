#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/counter/document/SaleLine.h"

class TPrescriptionItem;

// What a line of a prescription takes from one lot: a row of SALE_ITEM and one of PRESCRIPTION_ITEM. It is
// sold at the price of its line; the lot's own prices only suggest that price and bound the discount.
class TRpDelivery : public TLotPart {
public:
    TRpDelivery(TPrescriptionItem& Item, const TLot& Lot);

    TPrescriptionItem& Item;
    QString Sticker;
    Currency SalePrice;
    Currency BuyPrice;
    Currency SupplierUnitPriceVAT;

    void SetLot(const TLot& Lot); // all but its sticker
    void SetGivenQuantity(int Quantity) { FGivenQuantity = Quantity; }

    Currency PatientAmount() const;
    Currency MinimumPackPrice() const; // that keeps the pharmacy's margin

    TItemRow Row() const override; // the last part makes up the amounts of the line
    void StoreOwnRows(bool IsNew) override;
};
