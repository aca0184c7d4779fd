#include "Src/deliveries/Deliveries.h"

#include "Src/core/windows/MainWindow.h"
#include "Src/deliveries/corrections/DeliveryCorrectionEdit.h"
#include "Src/deliveries/payments/PaymentForm.h"
#include "Src/deliveries/payments/ValueDocumentDlg.h"
#include "Src/deliveries/price-changes/ChangeSalePricesForm.h"
#include "Src/deliveries/price-lists/SupplierPriceListsForm.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/deliveries/receipt/PseudoSaleLotForm.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryForm.h"
#include "Src/deliveries/supplier-files/DesAdvXMLViewerForm.h"

namespace {

void ShowPayments(bool IsConsignment)
{
    if (MainWindow->ShowMDIChildByName("PaymentForm"))
        return;
    if (const auto Payment = TPaymentParamsForm(IsConsignment).Execute()) {
        auto* Form = new TPaymentForm(*Payment, IsConsignment);
        Form->setObjectName("PaymentForm");
        MainWindow->ShowMDIChild(Form);
    }
}

} // namespace

void ReceiveFreeSaleGoods()
{
    ReceiveGoods(dkFreeSale);
}

void ReceiveNZOKGoods()
{
    ReceiveGoods(dkNZOK);
}

void ReceiveConsignmentGoods()
{
    ReceiveGoods(dkConsignment);
}

void OpenGoodsReceipt(int StoreID, int DocumentNo)
{
    ReceiveGoods(KindOfStore(StoreID), DocumentNo);
}

void CorrectFreeSaleDelivery()
{
    CorrectDelivery(dkFreeSale);
}

void CorrectNZOKDelivery()
{
    CorrectDelivery(dkNZOK);
}

void EnterSupplierCreditNote()
{
    EnterValueDocument(TValueDocument::EKind::CreditNote, false);
}

void EnterNZOKSupplierCreditNote()
{
    EnterValueDocument(TValueDocument::EKind::CreditNote, true);
}

void EnterProducerCompensation()
{
    EnterValueDocument(TValueDocument::EKind::Compensation, false);
}

void PaySuppliers()
{
    ShowPayments(false);
}

void PayConsignors()
{
    ShowPayments(true);
}

TForm* NewChangeSalePricesForm()
{
    return new TChangeSalePricesForm;
}

TForm* NewAutomaticDeliveryForm()
{
    return new TAutomaticDeliveryForm;
}

TForm* NewSupplierPriceListsForm()
{
    return new TSupplierPriceListsForm;
}

void ShowDespatchAdvice()
{
    if (TDesAdvXMLViewerForm Viewer; Viewer.ChooseDespatchAdviceFile())
        Viewer.ShowModal();
}

std::optional<TGeneratedLot> GeneratePseudoSaleLot(const QString& DiseaseCode, QDate PrescriptionDate)
{
    return TGeneratePseudoSaleDeliveryItemForm(DiseaseCode, PrescriptionDate).Execute();
}
