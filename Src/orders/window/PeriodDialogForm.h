#pragma once

#include "Src/orders/params/PeriodEdit.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QSpinBox>

// Asks for a period. True when the user has confirmed it.
bool ExecutePeriodDialog(const QString& Caption, TOrderPeriod& Period, QWidget* Owner = nullptr);

class TPeriodDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TPeriodEdit, panPeriod);
    CONTROL(QSpinBox, edDays);
    ACTION(ac30Days, "Последните 30 дни", "");
    ACTION(ac60Days, "Последните 60 дни", "");
    ACTION(acXDays, "Последните 0 дни", "");
    ACTION(acOk, "Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

public:
    TPeriodDialogForm(const QString& Caption, const TOrderPeriod& Period, QWidget* Owner);

    TOrderPeriod Period() const { return panPeriod->Period(); }

private:
    void ShowLast(int Days);
    void ac30DaysExecute() { ShowLast(30); }
    void ac60DaysExecute() { ShowLast(60); }
    void acXDaysExecute() { ShowLast(edDays->value()); }
    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
