#include "Src/fiscal/documents/SaleMixedPaymentForm.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/fiscal/documents/Cents.h"

#include <QApplication>
#include <QKeyEvent>

TSaleMixedPaymentForm::TSaleMixedPaymentForm(Currency Total, const TSaleMixedPayment& Other, bool ReadOnly,
                                             QWidget* Owner)
    : TTVNForm("Смесено плащане", Owner), FTotal(Total)
{
    Lay({
        {"Обща сума :", lblTotal},
        {"В брой :", edCash},
        {"Друго плащане :", cbxOtherType},
        {"Сума :", edOther},
        {acConfirm, acCancel},
    });
    lblTotal->setText(Format("%m", {Total}));
    lblTotal->setStyleSheet("font-weight: bold");
    cbxOtherType->SetKeyItems(FillKeyedListsFromQuery(
        "SELECT ID, NAME FROM N_PAYMENT_TYPE WHERE ID NOT IN (1, 5, 6, 14) ORDER BY ID", "ID", "NAME"));
    cbxOtherType->SetKeyValue(int(Other.PaymentTypeID));
    Split(Other.PaymentAmount);

    edCash->OnValueChanged = [this](auto&&...) { Split(FTotal - Currency(edCash->Value().toDouble())); };
    edOther->OnValueChanged = [this](auto&&...) { Split(Currency(edOther->Value().toDouble())); };
    for (QWidget* Entry : std::initializer_list<QWidget*>{edCash, cbxOtherType, edOther})
        Entry->setEnabled(!ReadOnly);
    cbxOtherType->setFocus();
}

bool TSaleMixedPaymentForm::KeyPreview(QKeyEvent& Key)
{
    if (focusWidget() != cbxOtherType || Key.text().size() != 1 || !Key.text()[0].isDigit())
        return false;
    edOther->setFocus();
    edOther->selectAll();
    QApplication::sendEvent(edOther, &Key);
    return true;
}

void TSaleMixedPaymentForm::Split(Currency OtherAmount)
{
    FOtherAmount = std::max(std::min(ToCents(OtherAmount), FTotal), Currency());
    edOther->SetValue(FOtherAmount.ToDouble());
    edCash->SetValue((FTotal - FOtherAmount).ToDouble());
}
