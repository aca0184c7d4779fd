#include "Src/orders/window/PeriodDialogForm.h"

bool ExecutePeriodDialog(const QString& Caption, TOrderPeriod& Period, QWidget* Owner)
{
    TPeriodDialogForm Form(Caption, Period, Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    Period = Form.Period();
    return true;
}

TPeriodDialogForm::TPeriodDialogForm(const QString& Caption, const TOrderPeriod& Period, QWidget* Owner)
    : TTVNForm(Caption, Owner)
{
    edDays->setRange(0, 3650);
    connect(edDays, &QSpinBox::valueChanged, this,
            [this](int Days) { acXDays->setText(QString("Последните %1 дни").arg(Days)); });
    Lay({{panPeriod}, {"Задай период:", edDays}, {ac30Days, ac60Days, acXDays}, {acOk, acCancel}});
    panPeriod->Show(Period);
}

void TPeriodDialogForm::ShowLast(int Days)
{
    const QDate Now = Today().To.date();
    panPeriod->Show({Now.addDays(-Days).startOfDay(), QDateTime(Now, QTime(23, 59))});
}
