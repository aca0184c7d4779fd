#pragma once

#include "Src/nomenclatures/labels/BarcodePrinter.h"

struct TDeliveryItem;

// Collects barcode labels for delivered goods and prints them.
class TLotLabels {
public:
    void AddArticleLabels(const TDeliveryItem& Lot, int Count); // none for an article without a barcode
    void AddLotLabels(const TDeliveryItem& Lot, int Count);     // with a code of the stored lot's own

    void Print() const; // says so when there are none

private:
    void Add(const TDeliveryItem& Lot, const QString& Barcode, int Count);

    TBarcodePrinter FPrinter;
};
