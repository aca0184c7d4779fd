#include "Src/sale/editor/SalePaymentTypeForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/sale/model/RetailSale.h"

#include <QPushButton>

TSalePaymentTypeForm::TSalePaymentTypeForm(const TSale& Sale, bool ReadOnly, QWidget* Owner)
    : TTVNForm("Плащане", Owner), FTotal(Sale.GetTotalPrice()), FSplit(Sale.MixedPaymentsInfo)
{
    cbxPaymentType->SetKeyItems(PaymentTypeItems());
    cbxPaymentType->SetKeyValue(Sale.PaymentTypeNumber());
    cbxPaymentType->setEnabled(!ReadOnly);
    connect(cbxPaymentType, &QComboBox::activated, this, [this] {
        cbxPaymentType->SetKeyValue(int(AllowedPaymentType(ChosenType())));
        ShowTotals();
    });
    acMixedPayments->SetSuspended(ReadOnly);
    Enlarge(*lblTotalSalePrice, 2.5);
    Enlarge(*lblTotalCashPrice, 1.5);
    Lay({
        {"Обща сума :", lblTotalSalePrice},
        {"В брой :", lblTotalCashPrice},
        {"Плащане :", cbxPaymentType, acMixedPayments},
        {acConfirm, acCancel},
    });
    ReadOnly ? ButtonOf(*acConfirm)->setFocus() : cbxPaymentType->setFocus();
    ShowTotals();
}

bool TSalePaymentTypeForm::Execute(TSale& Sale, bool ReadOnly, QWidget* Owner)
{
    TSalePaymentTypeForm Form(Sale, ReadOnly, Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    Sale.SetPaymentType(Form.ChosenType());
    if (Form.FSplit != Sale.MixedPaymentsInfo)
        Sale.SetModified(true);
    Sale.MixedPaymentsInfo = Form.FSplit;
    return true;
}

void TSalePaymentTypeForm::ShowTotals()
{
    const TPaymentType Type = ChosenType();
    TSaleMixedPaymentsInfo Split = FSplit;
    Split.SetSaleTotalPrice(FTotal);
    const TSaleMixedPayment* Cash = Type == ptMixed ? Split.FindPayment(ptCash) : nullptr;
    lblTotalSalePrice->setText(MoneyText(FTotal));
    lblTotalCashPrice->setText(MoneyText(Type == ptCash ? FTotal : Cash ? Cash->PaymentAmount : 0));
    acMixedPayments->setVisible(Type == ptMixed);
}

void TSalePaymentTypeForm::acMixedPaymentsExecute()
{
    FSplit.SetSaleTotalPrice(FTotal);
    FSplit.ExecuteDialog(false, this);
    ShowTotals();
    ButtonOf(*acConfirm)->setFocus();
}

TKeyItems PaymentTypeItems()
{
    return FillKeyedListsFromQuery("SELECT ID, NAME FROM N_PAYMENT_TYPE ORDER BY ID", "ID", "NAME");
}
