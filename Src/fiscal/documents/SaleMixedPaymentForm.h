#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/fiscal/documents/MixedPayments.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Splits a total over cash and one other way to pay. Whichever amount is typed, the other is the rest.
class TSaleMixedPaymentForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, lblTotal);
    CONTROL(TDVEdit, edCash, etFloat, "0.00");
    CONTROL(TDVObjectComboBox, cbxOtherType);
    CONTROL(TDVEdit, edOther, etFloat, "0.00");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TSaleMixedPaymentForm(Currency Total, const TSaleMixedPayment& Other, bool ReadOnly, QWidget* Owner);

    TSaleMixedPayment OtherPayment() const { return {TPaymentType(cbxOtherType->KeyValue()), FOtherAmount}; }

private:
    bool KeyPreview(QKeyEvent& Key) override; // digits over the way to pay are its amount
    void Split(Currency OtherAmount);
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    const Currency FTotal;
    Currency FOtherAmount;
};
