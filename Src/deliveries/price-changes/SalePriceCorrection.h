#pragma once

#include "Platform/values/Currency.h"

#include <vector>

struct TSalePriceCorrectionItem {
    int DeliveryItemID;
    int QuantityLeft;
    Currency OldSalePrice;
    Currency NewSalePrice;

    bool IsChanged() const { return OldSalePrice != NewSalePrice; }
};

// The numbered protocol of the sale prices that were changed in one go: a line for each lot, with its first
// price and its last. The lots themselves are not its business.
class TSalePriceCorrection {
public:
    QString Remark;

    bool IsEmpty() const { return FItems.empty(); }
    void MergeItem(const TSalePriceCorrectionItem& Item);

    // As the user's, of this moment; then it is empty again. Without a changed price it takes no number.
    void Save();

private:
    std::vector<TSalePriceCorrectionItem> FItems;
};
