#pragma once

#include "Src/counter/blank/LotsForm.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"

// Lets the user choose the lots of a prescription's line, and their stickers.
class TSaleNZOKQntDistributeDlgForm : public TLotsForm {
    Q_OBJECT
    ACTION(acLinkedNZOKArticlesTransfer, "Свързани стоки F7", "F7");

public:
    explicit TSaleNZOKQntDistributeDlgForm(TNZOKDistribution& Distribution, QWidget* Owner = nullptr);

    // True when the line has got its parts. Raises when there is nothing to give, and when changed stickers
    // can't be stored. The line is then as it was.
    bool Execute();

private:
    void Distribute();
    void acLinkedNZOKArticlesTransferExecute();

    TNZOKDistribution& FDistribution;
    const int FRequestedQuantity;
};
