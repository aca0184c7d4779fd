#pragma once

#include "Src/sale/editor/SaleEditorForm.h"

// The sale to another business. It is stored as a retail sale is; it begins with its buyer, shows a row for
// each lot, and ends with the window of its invoice.
class TWholeSaleEditDlgForm : public TSaleEditorForm {
    Q_OBJECT
    ACTION(acPrintPackingList, "Опаковъчен лист", "");
    ACTION(acSespaData, "СЕСПА износ", "Ctrl+Shift+S");

public:
    explicit TWholeSaleEditDlgForm(QWidget* Owner = nullptr);

    bool ExecuteAndFinish(); // as Execute; a complete sale goes on to its finishing window

private:
    void acPrintPackingListExecute() { FSale.PrintPackingList(); }
    void acSespaDataExecute();
};
