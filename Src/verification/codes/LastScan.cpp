#include "Src/verification/codes/LastScan.h"

#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/packs/PackRegistry.h"

namespace {

TLastScan TheLastScan;

} // namespace

const TLastScan& LastScan()
{
    return TheLastScan;
}

QString ExtractScannedProductCode(const QString& Scanned)
{
    TheLastScan = {};
    const TGS1Barcode Code(Scanned);
    if (!Code.HasProductCode() || Code.Text().size() <= BarcodeLength)
        return {};
    TheLastScan = {Code.Product(), QString(Code.Text()).replace(GS1Separator, GS1SeparatorSubstitute),
                   RegisterEMVSPack(Code.Product(), Code.DataString()), Code.IsComplete()};
    return TheLastScan.Product.ProductCode;
}
