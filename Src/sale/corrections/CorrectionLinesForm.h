#pragma once

#include "Platform/grid/Grid.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/verification/PackScanning.h"

// What the two windows of a credit note share: its lines, the scanning of returned packs, and the closing.
// Confirming stores the note and then prints its storno receipt. While that has not come out the window
// stays, confirming repeats only the receipt, and giving up deletes a note that was made here.
class TCorrectionLinesForm : public TTVNForm {
    Q_OBJECT

protected:
    CONTROL(TGrid, dgrItems,
            {
                {"ARTICLE_ID", "Код", 5},
                {"ARTICLE_NAME", "Наименование", 30},
                {"PARCEL_NO", "Партида", 9},
                {"MEASURE_NAME", "Мярка", 7},
                {"QUANTITY", "Кол.", 4, Aligned(Qt::AlignRight)},
                {"UNIT_SALE_PRICE", "Прод. цена опак. с ДДС", 10, "0.00"},
                {"DELTA_QUANTITY", "- Корекция кол.", 9, Aligned(Qt::AlignRight)},
                {"DELTA_PRICE", "- Кор. цена опак. с ДДС", 10, "0.00"},
                {"TOTAL_DELTA_PRICE", "Общо кор. с ДДС", 11, "0.00"},
                {"EMVS_BARCODES_STATUS", "Състояние", 9},
                {"EMVS_BARCODES_INFO", "Баркодове", 9},
                {"TOTAL_DELTA_PRICE_WITH_TO", "Общо кор. с ДДС и ТО", 16, "0.00"},
            });
    ACTION(acAddGS1Barcode, "Баркод", "Ctrl+1");

    TCorrectionLinesForm(const QString& Caption, TSaleCorrection& Note, QWidget* Owner);

    void LetEdit(const QStringList& Fields); // without fields the lines can only be read
    void StornoAll();
    bool StaysToScan();
    TSaleCorrectionItem* CurrentItem() const;
    virtual TProductCheck ProductCheck(int ArticleID) const;

    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

    TSaleCorrection& FNote;

private:
    void GoToScanned(const QString& Code);
    bool OwesReceipt() const;
    bool Finish(bool WithReceipt);
    void TellOthers(); // tells services what has come back, once that is certain
    bool GiveUp();
    void acAddGS1BarcodeExecute();

    const bool FIsMadeHere = FNote.IsNew();
    TStrayScans FStray;
    bool FIsUntold = false; // the note is stored, but its receipt may not have come out
};
