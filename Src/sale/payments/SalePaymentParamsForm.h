#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TCustomer;

struct TPayer {
    int CustomerID = -1;
    QString Name;
    QDate StartDate, EndDate; // the period of the customer's documents
};

// Asks whose documents to show, and of which period.
class TSalePaymentParamsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVEdit, edCustomer, etString);
    CONTROL(QLabel, lblCustomer);
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    ACTION(acSelectCustomer, "&Избор F1", "F1");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TSalePaymentParamsForm(const QString& Caption, QWidget* Owner = nullptr);

    TPayer Chosen() const
    {
        return {FCustomerID, lblCustomer->text(), dtpStartDate->date(), dtpEndDate->date()};
    }

private:
    void ShowCustomer(const TCustomer& Customer);

    void acSelectCustomerExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    int FCustomerID = -1;
};
