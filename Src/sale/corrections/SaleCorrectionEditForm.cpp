#include "Src/sale/corrections/SaleCorrectionEditForm.h"

#include "Src/core/N18Mode.h"
#include "Src/partners/Partners.h"
#include "Src/settings/AppGeneralOptions.h"

TSaleCorrectionEditForm::TSaleCorrectionEditForm(TSaleCorrection& Note, QWidget* Owner)
    : TCorrectionLinesForm("Корекционна фактура", Note, Owner)
{
    if (IsEditable())
        LetEdit({"DELTA_QUANTITY", "DELTA_PRICE"});
    if (N18Mode)
        acCancelWholeInvoice->setText("Анул. кол.");
    acCancelWholeInvoice->setToolTip("Анулирай цялата фактура и върни количествата в склада");
    acCancelWholeInvoice->OnUpdate = [this] { acCancelWholeInvoice->setEnabled(IsEditable()); };
    acAddGS1Barcode->OnUpdate = [this] {
        acAddGS1Barcode->setEnabled(CurrentItem() && CurrentItem()->Line.Article.EMVS_PRODUCT());
    };
    acSespa->setVisible(GeneralOptions->WholeSalerMode());

    Lay({{"Количество със знак минус връща стока. Цена със знак минус намалява цената на останалата."},
         {dgrItems},
         {acCancelWholeInvoice, acAddGS1Barcode, acSespa, acFinish, acCancel}});
}

bool TSaleCorrectionEditForm::IsEditable() const
{
    return (FNote.IsNew() || !N18Mode) && !FNote.IsOfPrescription();
}

bool TSaleCorrectionEditForm::CloseQuery(int& Result)
{
    return (Result == mrOk || !StaysToScan()) && TCorrectionLinesForm::CloseQuery(Result);
}

void TSaleCorrectionEditForm::acSespaExecute()
{
    if (EditSespaSaleCorrectionInfo(FNote.SespaSaleCorTypeID) && !FNote.IsNew())
        FNote.SaveSespaInfo();
}
