#pragma once

#include "Src/verification/codes/ProductInfo.h"

// The pack whose code was last looked up as an article's barcode. An editor takes batch and expiry from it,
// and hands its code on to be verified. It is empty after any other text.
struct TLastScan {
    TProductInfo Product;
    QString Text;    // the whole code
    int PackID = -1; // in the registry of packs
    bool IsComplete = false;
};
const TLastScan& LastScan();

// The product code inside a GS1 code; the pack is registered and becomes the last scanned. Empty for any
// other text, a plain barcode that happens to begin with 01 included. ReadBarcode calls this.
QString ExtractScannedProductCode(const QString& Scanned);
