#pragma once

#include "Src/nomenclatures/labels/BarcodeLabel.h"

class TDataSet;

// Prints barcode labels of articles or lots, as the workstation is set up.
//
//     TBarcodePrinter Printer;
//     Printer.LoadFromDataSet(*Lots);
//     if (Printer.Count() == 0)
//         ShowWarning("Няма стоки, за които да е отбелязан печат на баркод!");
//     else
//         Printer.Print();
class TBarcodePrinter {
public:
    // Adds a label for each row that has BARCODE1 or BARCODE2. The rows need NAME and PRICE, and CNT with the
    // number of copies. They may have NZOK_CODE, REINBURSEMENT, PROMOTION_PRICE, ARTICLE_NO, PARCEL_NO,
    // EXPIRY_DATE and SHELF.
    void LoadFromDataSet(TDataSet& Rows);
    void Add(const TBarcodeLabel& Label) { FLabels.append(Label); }

    int Count() const { return static_cast<int>(FLabels.size()); }
    const QList<TBarcodeLabel>& Labels() const { return FLabels; }

    void Print() const;

private:
    void PrintByTool() const;
    void PrintByPort() const;
    void PrintPages() const;

    QList<TBarcodeLabel> FLabels;
};
