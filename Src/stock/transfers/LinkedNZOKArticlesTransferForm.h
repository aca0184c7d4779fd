#pragma once

#include "Src/stock/transfers/LinkedLotsForm.h"

// Fills up a prescribed article from the lots of those that the fund takes for the same product.
class TLinkedNZOKArticlesTransferForm : public TLinkedLotsForm {
    Q_OBJECT
    CONTROL(TDVText, edNZOKCode);

public:
    // The lots are those of the code, with what they shall give so far.
    TLinkedNZOKArticlesTransferForm(TLinkedLots& Lots, const QString& NZOKCode, bool IsSpecialSupplier,
                                    QWidget* Owner = nullptr);
};
