#include "Src/fiscal/windows/StornoTypeDialog.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/users/Rights.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/windows/N18Messages.h"

TN18StornoTypeSelectDialog::TN18StornoTypeSelectDialog(const TStornoCase& Case)
    : TForm("Причина за сторниране"), FCase(Case)
{
    cbStornoType->addItems(StornoTypeNames());
    cbStornoType->setCurrentIndex(Case.LowersPrices   ? stTaxBaseReduction
                                  : Case.ReturnsGoods ? stReturn
                                                      : stOperatorError);
    acN18FDOperations->Right = raFiscalDevice;
    acN18FDOperations->setToolTip("Фискално устройство (операции)");
    Lay({{"Причина :", cbStornoType}, {acN18FDOperations, acOk, acCancel}});
    cbStornoType->setFocus();
}

bool TN18StornoTypeSelectDialog::KeyPreview(QKeyEvent& Key)
{
    if (!IsEnter(Key) || focusWidget() != cbStornoType)
        return false;
    acOk->Execute();
    return true;
}

// What the chosen reason requires and may be missing; empty when there is nothing to warn of.
QString TN18StornoTypeSelectDialog::Condition() const
{
    if (StornoType() == stReturn)
        return "наличната сума във фискалното устройство след последния Z-Отчет да бъде достатъчна.";
    if (StornoType() == stOperatorError && !IsUNPOfCurrentDevice(FCase.SaleUNP))
        return "продажбата да е с УНП, генериран от текущото фискално устройство.";
    if (StornoType() == stTaxBaseReduction && !FCase.HasInvoice)
        return "към продажбата да има издадена ФАКТУРА.";
    return {};
}

void TN18StornoTypeSelectDialog::acOkExecute()
{
    if (Condition().isEmpty() ||
        AskN18(QString("ВНИМАНИЕ: Издаването на сторно бон с тип \"%1\" изисква %2\r\n"
                       "Желаете ли да продължите с издаването?")
                   .arg(cbStornoType->currentText(), Condition())))
        CloseWith(mrOk);
}

bool SelectN18StornoType(const TStornoCase& Case, TFDStornoType& Type)
{
    TN18StornoTypeSelectDialog Dialog(Case);
    const bool IsConfirmed = Dialog.ShowModal() == mrOk;
    Type = IsConfirmed ? Dialog.StornoType() : stOperatorError;
    return IsConfirmed;
}
