#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/fiscal/documents/MixedPayments.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TSale;

// Asks how the customer pays, just before the sale is stored. The sale learns it when the user confirms.
class TSalePaymentTypeForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, lblTotalSalePrice);
    CONTROL(QLabel, lblTotalCashPrice);
    CONTROL(TDVObjectComboBox, cbxPaymentType);
    ACTION(acMixedPayments, "&Смесено пл.", "");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    static bool Execute(TSale& Sale, bool ReadOnly, QWidget* Owner = nullptr);

private:
    TSalePaymentTypeForm(const TSale& Sale, bool ReadOnly, QWidget* Owner);

    TPaymentType ChosenType() const { return TPaymentType(cbxPaymentType->KeyValue()); }
    void ShowTotals();
    void acMixedPaymentsExecute();
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    const Currency FTotal;
    TSaleMixedPaymentsInfo FSplit;
};

TKeyItems PaymentTypeItems();
