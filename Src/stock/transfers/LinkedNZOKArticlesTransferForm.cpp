#include "Src/stock/transfers/LinkedNZOKArticlesTransferForm.h"

#include "Src/core/Messages.h"
#include "Src/stock/Stock.h"

TLinkedNZOKArticlesTransferForm::TLinkedNZOKArticlesTransferForm(TLinkedLots& Lots, const QString& NZOKCode,
                                                                 bool IsSpecialSupplier, QWidget* Owner)
    : TLinkedLotsForm("Прехвърляне на наличности по свързани стоки НЗОК", Lots, Owner)
{
    edNZOKCode->setText(NZOKCode);
    edNZOKCode->setMaxLength(5);
    edNZOKCode->setFixedWidth(fontMetrics().horizontalAdvance("WWWWWWW"));
    edNZOKCode->OnValueChanged = [=, this](const QVariant&, const QVariant& Typed) {
        edNZOKCode->setText(Typed.toString().toUpper());
        Read([&] { FLots.Load(edNZOKCode->text(), IsSpecialSupplier); });
    };
    LayUnder({"НЗОК код:", edNZOKCode, cbxUsePackQuantities});
    GoToLots(edNZOKCode);
}

bool ExecuteLinkedNZOKArticlesTransfer(const QString& NZOKCode, bool IsSpecialSupplier, int RequiredQuantity,
                                       bool IsAutomatic)
{
    TLinkedLots Lots;
    Lots.Load(NZOKCode, IsSpecialSupplier);
    const QStringList Refusals = Lots.Distribute(RequiredQuantity);
    const bool IsCovered = RequiredQuantity > 0 && Lots.Total() == RequiredQuantity;
    if (IsCovered && IsAutomatic)
        return TransferLinkedLots(Lots);
    if (!IsCovered && !Refusals.isEmpty())
        ShowWarning(Refusals.join("\r\n\r\n"));
    return TLinkedNZOKArticlesTransferForm(Lots, NZOKCode, IsSpecialSupplier).ShowModal() == mrOk;
}
