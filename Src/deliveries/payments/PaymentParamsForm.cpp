#include "Src/deliveries/payments/PaymentParamsForm.h"

#include "Src/core/ProgramClock.h"
#include "Src/deliveries/payments/SupplierField.h"
#include "Src/deliveries/payments/SupplierPayments.h"

TPaymentParamsForm::TPaymentParamsForm(bool IsConsignment, QWidget* Owner)
    : TTVNForm("Плащания към доставчиците - Параметри", Owner)
{
    Lay({
        {"От дата:", dtpStartDate},
        {"До дата:", dtpEndDate},
        {"Доставчик:", edSupplierCode},
        {cbCompensations},
        {acOk, acCancel},
    });
    FormStore.StoredProps = sfpLeft | sfpTop;
    LookUpSuppliers(*edSupplierCode);
    cbCompensations->setHidden(IsConsignment);
    connect(cbCompensations, &QCheckBox::toggled, edSupplierCode, &QWidget::setDisabled);
    const QDate First(N18Date().year(), N18Date().month(), 1);
    dtpStartDate->SetValue(First.startOfDay());
    dtpEndDate->LooksAhead = true; // to what falls due
    dtpEndDate->SetValue(First.addYears(1).startOfDay());
    for (auto [Changed, Other] : {std::pair(dtpStartDate, dtpEndDate), std::pair(dtpEndDate, dtpStartDate)})
        connect(Changed, &QDateTimeEdit::editingFinished, this, [this, Changed, Other] {
            if (dtpStartDate->date() > dtpEndDate->date())
                Other->SetValue(Changed->Value());
        });
}

void TPaymentParamsForm::acOkExecute()
{
    if (!cbCompensations->isChecked())
        edSupplierCode->Demand("Не е въведен доставчик!");
    CloseWith(mrOk);
}

std::optional<TPayment> TPaymentParamsForm::Execute()
{
    if (ShowModal() != mrOk)
        return {};
    return TPayment{cbCompensations->isChecked() ? AllProducers : edSupplierCode->Record()->No,
                    dtpStartDate->date(), qMax(dtpStartDate->date(), dtpEndDate->date())};
}
