#include "Src/fiscal/documents/SaleDocumentKind.h"

#include "Src/core/database/DatabaseRoutines.h"

TSaleDocumentKind GetSaleDocumentKind(int SaleID)
{
    const QVariantList Row = GetQueryValue(R"(SELECT S.SALE_TYPE_ID, DS.DRUG_TYPE_ID, VS.IS_VETERAN_SALE
                                              FROM SALE S
                                              LEFT JOIN DRUG_SALE DS ON DS.ID = S.ID
                                              LEFT JOIN VETERAN_SALE VS ON VS.ID = S.ID
                                              WHERE S.ID = :ID)",
                                           {{"ID", SaleID}})
                                 .toList();
    if (Row.isEmpty())
        return sdkNone;
    if (Row[0].toInt() != 1)
        return sdkPrescription;
    if (!Row[1].isNull())
        return sdkDrugSale;
    return IsTrue(Row[2].toString()) ? sdkVeteranSale : sdkFreeSale;
}
