#pragma once

#include "Src/core/documents/DeliveryKind.h"
#include "Src/nomenclatures/labels/BarcodePrinter.h"
#include "Src/nomenclatures/labels/DearerLots.h"

struct TDeliveryItem;

// Collects barcode labels for delivered goods and prints them.
class TLotLabels {
public:
    explicit TLotLabels(TDeliveryKind Store) : FStore(Store) {}

    void AddArticleLabels(const TDeliveryItem& Lot, int Count); // adds none for an article without a barcode
    void AddLotLabels(const TDeliveryItem& Lot, int Count);     // with a code of the lot itself

    void Print() const; // tells the user when there are none

private:
    void Add(const TDeliveryItem& Lot, const QString& Barcode, int Count);

    const TDeliveryKind FStore;
    TBarcodePrinter FPrinter;
    TDearerLots FDearer;
};
