#pragma once

#include "Src/stock/transfers/LotTransferForm.h"

// Moves lots from the fund's store to free sale.
class TNZOKToFreeSaleTransferForm : public TLotTransferForm {
    Q_OBJECT
    ACTION(acFocusLots, "Партиди", "F5");
    ACTION(acSearchByBarcode, "Търси по Баркод", "F6");

public:
    explicit TNZOKToFreeSaleTransferForm(QWidget* Owner = nullptr);

    // Takes the quantity from the article's lots, the first ones first.
    void Preselect(int ArticleID, int RequiredQuantity);

protected:
    void OpenLot() override { Choose(SourceArticle(), PackOfSource()); }
    TStores Stores(const TLink&) const override { return {dkNZOK, dkFreeSale}; }

private:
    void acFocusLotsExecute() { dgrSrcArticle->setFocus(); }
    void acSearchByBarcodeExecute();
};
