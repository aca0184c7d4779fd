#pragma once

#include "Src/orders/lines/OrderLine.h"

// What one supplier gets of an order, as a file that his program reads. Each file has the next number of its
// kind for him, which is used up only when the file is written. "OrderConfig" beside the program holds the
// numbers and the pharmacy's name at the supplier; people edit it.
struct TSupplierShare {
    int SupplierID = 0;
    QString SupplierName, GLN;
    TDeliveryKind Store = dkFreeSale;
    std::vector<const TOrderLine*> Lines = {};
};

enum class ESupplierFile {
    Document, // the short XML file
    EDI,
    Sheet, // a workbook, in the name of a site of the chain
};

struct TSheetHead {
    QString Site;
    QDateTime PriceList; // when the price list was taken over
};

// The name that is proposed: "ORDER_202612270905_Supplier.XML".
QString SupplierFileName(ESupplierFile Kind, const TSupplierShare& Share, const TSheetHead& Head = {});
void WriteSupplierFile(ESupplierFile Kind, const TSupplierShare& Share, const QString& FileName,
                       const TSheetHead& Head = {});
