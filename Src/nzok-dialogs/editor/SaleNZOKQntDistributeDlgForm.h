#pragma once

#include "Src/counter/blank/LotsForm.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"

// From which lots, and with which stickers, a line of a prescription is given.
class TSaleNZOKQntDistributeDlgForm : public TLotsForm {
    Q_OBJECT
    ACTION(acLinkedNZOKArticlesTransfer, "Свързани стоки F7", "F7");

public:
    explicit TSaleNZOKQntDistributeDlgForm(TNZOKDistribution& Distribution, QWidget* Owner = nullptr);

    // True when the line has got its parts. Raises when there is nothing to give, and when changed stickers
    // can't be stored; the line is then as it was.
    bool Execute();

private:
    void Distribute();
    void acLinkedNZOKArticlesTransferExecute();

    TNZOKDistribution& FDistribution;
    const int FRequestedQuantity;
};
