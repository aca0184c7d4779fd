#pragma once

#include "Src/stock/transfers/LinkedLotsForm.h"

// Fills up the stock of a prescribed article from lots of articles that the fund takes for the same product.
class TLinkedNZOKArticlesTransferForm : public TLinkedLotsForm {
    Q_OBJECT
    CONTROL(TDVText, edNZOKCode);

public:
    // Lots: the lots for that code, with the quantities that they shall give so far.
    TLinkedNZOKArticlesTransferForm(TLinkedLots& Lots, const QString& NZOKCode, bool IsSpecialSupplier,
                                    QWidget* Owner = nullptr);
};
