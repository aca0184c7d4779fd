#pragma once

#include "Src/orders/lines/OrderLine.h"

// What one supplier gets of an order, as a file that his program reads. Each file has the next number of its
// kind for him, which is spent only when the file is written; people edit the numbers, and what the pharmacy
// is called there, in "OrderConfig" beside the program.
struct TSupplierShare {
    int SupplierID = 0;
    QString SupplierName, GLN;
    TDeliveryKind Store = dkFreeSale;
    std::vector<const TOrderLine*> Lines = {};
};

enum class ESupplierFile {
    Document, // the short one
    EDI,
    Sheet, // a workbook, in the name of a site of the chain
};

struct TSheetHead {
    QString Site;
    QDateTime PriceList; // when it was taken over
};

// The name that is proposed: "ORDER_202612270905_Supplier.XML".
QString SupplierFileName(ESupplierFile Kind, const TSupplierShare& Share, const TSheetHead& Head = {});
void WriteSupplierFile(ESupplierFile Kind, const TSupplierShare& Share, const QString& FileName,
                       const TSheetHead& Head = {});
