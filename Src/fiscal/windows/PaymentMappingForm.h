#pragma once

#include "Src/fiscal/documents/PaymentTypes.h"
#include "Src/fiscal/FiscalDeviceSettings.h"
#include "Src/shared-ui/forms/TVNForm.h"

class QComboBox;
class QLineEdit;

// Which payment of the device stands for each of the program's, and what an older register prints for it.
class TPaymentMappingForm : public TTVNForm {
    Q_OBJECT
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    // The device as the local settings number it; without one the payments are bare numbers.
    explicit TPaymentMappingForm(int N18FDDeviceType);

private:
    struct TRow {
        TPaymentType PaymentType;
        QComboBox* Index;
        QLineEdit* Text;
    };

    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    QList<TRow> FRows;
};
