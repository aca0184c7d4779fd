#pragma once

#include "Src/sale/corrections/CorrectionLinesForm.h"

// A credit note from the menu: goods are taken back or made cheaper. Under Ordinance N-18 a stored one can
// only be read.
class TSaleCorrectionEditForm : public TCorrectionLinesForm {
    Q_OBJECT
    ACTION(acCancelWholeInvoice, "&Анулирай", "");
    ACTION(acSespa, "СЕСПА", "");
    ACTION(acFinish, "&Приключи", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TSaleCorrectionEditForm(TSaleCorrection& Note, QWidget* Owner = nullptr);

private:
    bool IsEditable() const;
    bool CloseQuery(int& Result) override;

    void acCancelWholeInvoiceExecute() { StornoAll(); }
    void acSespaExecute();
    void acFinishExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
