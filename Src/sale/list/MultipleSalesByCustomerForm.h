#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Adds up what a customer has bought in several goes. Above stand all sales and
// prescriptions of a period, of which the customer's from the same day are marked;
// below stand the marked ones with their sums. The window changes nothing.
class TMultipleSalesByCustomerForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrData, Columns(false));
    CONTROL(TGrid, dgrMarked, Columns(true));
    ACTION(acMarkAll, "Маркирай всички", "");
    ACTION(acUnMarkAll, "Размаркирай всички", "");
    ACTION(acClose, "&Затвори", "");
    ACTION(acEscape, "Затвори", "Esc");

public:
    TMultipleSalesByCustomerForm(int CustomerID, QDate Day, const QDateTime& Start, const QDateTime& End,
                                 QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    static TGridColumns Columns(bool WithSums);
    void ShowMarked();
    void FindMarked();
    void acMarkAllExecute();
    void acUnMarkAllExecute();
    void acEscapeExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable* FData;
    TMemTable* FMarked;
};
