#pragma once

#include "Platform/values/Currency.h"

#include <memory>

struct TSalePriceCorrectionItem {
    int DeliveryItemID;
    int QuantityLeft;
    Currency OldSalePrice;
    Currency NewSalePrice;
};

// The numbered protocol of the sale prices that are changed in one go: a line for each lot, with its first
// price and its last. It is stored with the first change, and takes in the further ones of its day until
// another workstation begins one. On other days it begins anew, or the past would get prices of today.
class TSalePriceCorrection {
public:
    bool IsEmpty() const { return *FID < 0; }
    void Note(const TSalePriceCorrectionItem& Item); // call it inside the unit of work that changes the lot

    const QString& Remark() const { return FRemark; }
    void SetRemark(const QString& Remark);

private:
    bool TakesMore() const;
    void Begin();

    // Shared with the unit of work, which may fail when this object is gone.
    const std::shared_ptr<int> FID = std::make_shared<int>(-1);
    QString FRemark;
};
