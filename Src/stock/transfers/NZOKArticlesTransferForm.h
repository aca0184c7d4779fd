#pragma once

#include "Src/stock/transfers/LinkedLotsForm.h"

// Moves lots from one article of the fund to another. The user names both.
class TNZOKArticlesTransferForm : public TLinkedLotsForm {
    Q_OBJECT
    CONTROL(TDVText, edSrcNZOKCode);
    CONTROL(TDVText, edDestNZOKCode);

public:
    TNZOKArticlesTransferForm(TLinkedLots& Lots, bool IsSpecialSupplier, QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    int& ArticleOf(const TDVText* Code) { return Code == edSrcNZOKCode ? FSourceID : FDestinationID; }
    void Choose(TDVText* Code, int ArticleID);

    const bool FIsSpecialSupplier;
    int FSourceID = -1, FDestinationID = -1;
};
