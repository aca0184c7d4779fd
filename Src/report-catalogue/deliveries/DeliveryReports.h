#pragma once

// Reports of the supply side. Each file of this room registers its own.
void RegisterGoodsReceiptPrintouts();
void RegisterSupplierPapers();

inline void RegisterDeliveryReports()
{
    RegisterGoodsReceiptPrintouts();
    RegisterSupplierPapers();
}
