#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Src/shared-ui/forms/TVNForm.h"

struct TPayment {
    int SupplierID; // a supplier, or AllProducers
    QDate StartDate;
    QDate EndDate;
};

// Asks whose documents to pay, and of which period.
class TPaymentParamsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    CONTROL(TLookupField, edSupplierCode, "Изберете доставчик");
    CONTROL(QCheckBox, cbCompensations, "&Компенсации от производители");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TPaymentParamsForm(bool IsConsignment, QWidget* Owner = nullptr);
    std::optional<TPayment> Execute();

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};
