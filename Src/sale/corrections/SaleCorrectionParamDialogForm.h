#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TPickedRow;
class TSaleCorrection;

// Which retail sale a new credit note corrects, and why.
class TSaleCorrectionParamDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVEdit, edSale, etString);
    CONTROL(TDVEdit, memRemark, etString);
    CONTROL(QLabel, lblDescription);
    ACTION(acSelectSale, "&Избор F1", "F1");
    ACTION(acSespa, "СЕСПА", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TSaleCorrectionParamDialogForm(TSaleCorrection& Note, QWidget* Owner = nullptr);

    bool Execute(); // true when the note is prepared for the chosen sale

private:
    void FindSale(const QString& Typed);
    void TakeSale(const TPickedRow& Sale);
    void ForgetSale();

    void acSelectSaleExecute();
    void acSespaExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TSaleCorrection& FNote;
    int FSaleID = -1;
};
