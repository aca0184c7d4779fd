#pragma once

enum TSaleDocumentKind { sdkNone, sdkFreeSale, sdkDrugSale, sdkVeteranSale, sdkPrescription };

// What a row of SALE is, told by its extensions; sdkNone when there is no such sale.
TSaleDocumentKind GetSaleDocumentKind(int SaleID);
