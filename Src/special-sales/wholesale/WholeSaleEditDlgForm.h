#pragma once

#include "Src/sale/editor/SaleEditorForm.h"

// A sale to another business. It is stored like a retail sale, but begins with the buyer, shows a row for
// each lot, and ends with a window for the invoice.
class TWholeSaleEditDlgForm : public TSaleEditorForm {
    Q_OBJECT
    ACTION(acPrintPackingList, "Опаковъчен лист", "");
    ACTION(acSespaData, "СЕСПА износ", "Ctrl+Shift+S");

public:
    explicit TWholeSaleEditDlgForm(QWidget* Owner = nullptr);

    bool ExecuteAndFinish(); // like Execute; a complete sale goes on to its finishing window

private:
    void acPrintPackingListExecute() { FSale.PrintPackingList(); }
    void acSespaDataExecute();
};
