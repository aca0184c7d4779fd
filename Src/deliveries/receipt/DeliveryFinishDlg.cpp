#include "Src/deliveries/receipt/DeliveryFinishDlg.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/deliveries/receipt/LotLabels.h"
#include "Src/deliveries/receipt/OrderComparison.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"
#include "Src/verification/PackScanning.h"

#include <QStyle>

TDeliveryFinishDlgForm::TDeliveryFinishDlgForm(TDelivery& Delivery, EFinishMode Mode,
                                               std::optional<TRelease> Release, QWidget* Owner)
    : TTVNForm(QString("Данни за доставка No: %1").arg(Delivery.DOCUMENT_NO()), Owner),
      FDelivery(Delivery),
      FMode(Mode),
      FRelease(std::move(Release)),
      FPayDate(Delivery.PAYMENT_DATE())
{
    LayOut();
    Fill();
    SetUpActions();

    for (TDVEdit* Amount : {edTotalBuyPrice, edTotalBuyPriceVat, edRebateAmount}) {
        Amount->setAlignment(Qt::AlignRight);
        Amount->Range.Max = LargestTypedAmount;
        Amount->OnValueChanged = [this, Amount](const QVariant&, const QVariant& Value) {
            if (Value.toDouble() >= 0)
                return;
            ShowError(Amount == edTotalBuyPriceVat ? "ДДС не може да бъде отрицателно число!"
                                                   : "Сумата за плащане не може да бъде отрицателно число!");
            Amount->SetValue(0.0);
        };
    }
    edPayAfter->OnValueChanged = [this](const QVariant&, const QVariant& Days) {
        TakePayDate(DeliveryDay().addDays(Days.toInt()));
    };
    dtpPayDate->LooksAhead = true;
    dtpPayDate->OnLeft = [this] { TakePayDate(dtpPayDate->date()); };
}

void TDeliveryFinishDlgForm::LayOut()
{
    TLayoutRows Terms{
        {"Сума за плащане:", edTotalBuyPrice, "ДДС:", edTotalBuyPriceVat},
        {"Плащане след:", edPayAfter, "дни,", "на дата:", dtpPayDate},
        {"Начин на плащ:", cbPaymentTypeID},
        {"Фактура No :", edInvoiceNo, "Дата :", dtpInvoiceDate},
        {"Коментар:", edComment},
    };
    if (FDelivery.IS_REBATE())
        Terms.insert(Terms.begin() + 1, {"Сума рабат:", edRebateAmount,
                                         Format("изчислено: %.2f", {FDelivery.GetRebateAmount()})});
    edRebateAmount->setVisible(FDelivery.IS_REBATE());
    QWidget* TermsPanel = Panel(Terms);
    TermsPanel->setEnabled(FMode == EFinishMode::AfterSave);
    Lay({{TermsPanel},
         {acScreen, acOrder, acPrintBarcodes, acCompareWithOrder, acSetForSale},
         {acReturnToEditDialog, acOK}});
    for (TDVEdit* Box : {edTotalBuyPrice, edTotalBuyPriceVat, edRebateAmount, edPayAfter, edInvoiceNo})
        Box->setFixedWidth(fontMetrics().horizontalAdvance('0') * 16);
    edPayAfter->Range.Max = 999;
    edInvoiceNo->setMaxLength(20);
    edComment->setMaxLength(qMax(200, int(FDelivery.REMARK().size())));
    FormStore.StoredProps = sfpLeft | sfpTop;
    edTotalBuyPrice->setFocus(Qt::TabFocusReason);
}

void TDeliveryFinishDlgForm::Fill()
{
    edTotalBuyPrice->SetValue(FDelivery.TOTAL_BUY_PRICE().ToDouble());
    edTotalBuyPriceVat->SetValue(FDelivery.TOTAL_BUY_PRICE_VAT().ToDouble());
    edRebateAmount->SetValue(FDelivery.REBATE_AMOUNT().ToDouble());
    edPayAfter->SetValue(DeliveryDay().daysTo(FPayDate));
    dtpPayDate->SetValue(FPayDate.startOfDay());
    for (const TKeyItem& Type :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM N_DEL_PAYMENT_TYPE ORDER BY ID", "ID", "NAME"))
        cbPaymentTypeID->AddKeyItem(Type.Text, Type.Key);
    cbPaymentTypeID->SetKeyValue(FDelivery.PAYMENT_TYPE_IDNumber());
    edComment->SetValue(FDelivery.REMARK());
    edInvoiceNo->SetValue(FDelivery.INVOICE_NO());
    dtpInvoiceDate->SetValue(FDelivery.INVOICE_DATE().startOfDay());
}

void TDeliveryFinishDlgForm::SetUpActions()
{
    const auto Allow = [](TAction* Action, bool Is) { Action->SetSuspended(!Is); };
    const bool IsEditable = FMode == EFinishMode::AfterSave;
    Allow(acOrder, IsEditable && FDelivery.IsNZOK());
    Allow(acCompareWithOrder, IsEditable);
    Allow(acReturnToEditDialog, IsEditable);
    for (TAction* Labels : {acPrintBarcodes, acBarcode, acDeliveryItemBarcode})
        Allow(Labels, FMode != EFinishMode::Release);
    acDeliveryItemBarcode->setVisible(!FDelivery.IsNZOK());
    acSetForSale->setToolTip("Разреши за изписване");
    acCompareWithOrder->setToolTip("Сравни със заявка за доставка");
    ShowReleaseState();
}

void TDeliveryFinishDlgForm::ShowReleaseState()
{
    const bool IsHeld = FDelivery.HasNotForSaleItems();
    acSetForSale->setText(IsHeld ? "Разреши (F9)" : "Разрешено");
    acSetForSale->setIcon(
        style()->standardIcon(IsHeld ? QStyle::SP_MessageBoxWarning : QStyle::SP_DialogApplyButton));
    acSetForSale->SetSuspended(!IsHeld || FMode == EFinishMode::ReadOnly ||
                               !MayRelease(FDelivery.DeliveryKind()));
}

QDate TDeliveryFinishDlgForm::DeliveryDay() const
{
    return FDelivery.DEL_DATE().date();
}

// Brings days, date and kind of payment into line. In December "15.01" means next year's.
void TDeliveryFinishDlgForm::TakePayDate(QDate Date)
{
    constexpr int LongestCredit = 180; // days
    if (Date < DeliveryDay() && DeliveryDay().daysTo(Date.addYears(1)) <= LongestCredit)
        Date = Date.addYears(1);
    if (Date == DeliveryDay() && FDelivery.HasPayments()) {
        ShowError(
            "При промяна на типа на фактурата/доставката от доставка на отложено плащане\r\n"
            "към доставка в брой, не трябва да съществуват въведени плащания по тази доставка.\r\n"
            "Програмата установи, че имате извършени частични или пълни плащания по тази фактура/доставка.\r\n"
            "Излезте от тук, влезте в точка Плащания към доставчиците, и изтрийте тези плащания.");
        Date = FDelivery.PAYMENT_DATE();
    } else if (Date < DeliveryDay()) {
        Date = FDelivery.PAYMENT_DATE();
    }
    const bool WasAtOnce = std::exchange(FPayDate, Date) == DeliveryDay();
    const auto Type = TDeliveryPaymentType(cbPaymentTypeID->KeyValue());
    const auto Propose = [this](TDeliveryPaymentType Other) { cbPaymentTypeID->SetKeyValue(int(Other)); };
    if (Date == DeliveryDay() && Type == dpBank)
        Propose(dpCash);
    else if (Date > DeliveryDay() && WasAtOnce && Type == dpCash &&
             AppOptions->DeliveryPaymentTypeMustBeBankWhenDelayed())
        Propose(dpBank);
    edPayAfter->SetValue(DeliveryDay().daysTo(Date));
    dtpPayDate->SetValue(Date.startOfDay());
}

void TDeliveryFinishDlgForm::Apply()
{
    if (FMode != EFinishMode::AfterSave)
        return;
    const auto Amount = [](const TDVEdit* Box) { return Currency(Round2(Box->Value().toDouble())); };
    FDelivery.SetTOTAL_BUY_PRICE(Amount(edTotalBuyPrice));
    FDelivery.SetTOTAL_BUY_PRICE_VAT(Amount(edTotalBuyPriceVat));
    if (FDelivery.IS_REBATE())
        FDelivery.SetREBATE_AMOUNT(Amount(edRebateAmount));
    FDelivery.SetPAYMENT_DATE(FPayDate);
    FDelivery.SetPAYMENT_TYPE_ID(TDeliveryPaymentType(cbPaymentTypeID->KeyValue()));
    FDelivery.SetREMARK(edComment->text());
    const bool IsOtherInvoice = edInvoiceNo->text().trimmed() != FDelivery.INVOICE_NO().trimmed();
    FDelivery.SetINVOICE_NO(edInvoiceNo->text().trimmed());
    FDelivery.SetINVOICE_DATE(dtpInvoiceDate->Value().date());
    FDelivery.UpdatePaymentData();
    if (IsOtherInvoice &&
        TDelivery::NewestOfInvoice(FDelivery.INVOICE_NO(), FDelivery.SUPPLIER_ID(), FDelivery.ID()) > 0)
        ShowWarning(Format("Фактура %s на този доставчик е заведена и с друга разписка.\r\n%s",
                           {FDelivery.INVOICE_NO(),
                            DescribeDeliveryWithInvoice(FDelivery.INVOICE_NO(), FDelivery.SUPPLIER_ID())}));
}

// The delivery is stored already, so there is nothing to give up: every way out confirms.
bool TDeliveryFinishDlgForm::CloseQuery(int&)
{
    if (!CommitPending())
        return false;
    Apply();
    return true;
}

void TDeliveryFinishDlgForm::Execute()
{
    ShowModal();
    if (!FDelivery.ReturnToEditor && IsEMVSVerifyOn(pdDelivery) && FDelivery.HasEMVSProductItems())
        VerifyPacks();
}

void TDeliveryFinishDlgForm::VerifyPacks()
{
    FDelivery.ReturnToEditor =
        FMode == EFinishMode::AfterSave && FDelivery.GetMissingEMVSPacks().WantsToScan(
                                               "Желаете ли да се върнете в доставката и да ги сканирате?");
    if (!FDelivery.ReturnToEditor)
        SendEMVSPendingPacks(pdDelivery, FDelivery.ID());
}

void TDeliveryFinishDlgForm::acReturnToEditDialogExecute()
{
    FDelivery.ReturnToEditor = true;
    CloseWith(mrOk);
}

void TDeliveryFinishDlgForm::acSetForSaleExecute()
{
    if (const std::optional<TRelease> Release = FRelease ? FRelease : AskRelease(this))
        FDelivery.ReleaseNotForSaleItems(Release->UserID, Release->Remark);
    ShowReleaseState();
}

void TDeliveryFinishDlgForm::acCompareWithOrderExecute()
{
    CompareWithOrder(FDelivery.ID(), FDelivery.SUPPLIER_ID());
}

void TDeliveryFinishDlgForm::acScreenExecute()
{
    Preview(DeliveryReportName());
}

void TDeliveryFinishDlgForm::Preview(const QString& ReportName)
{
    Apply();
    PreviewReport(ReportName, &FDelivery);
}

void TDeliveryFinishDlgForm::acPrintBarcodesExecute()
{
    if (!AppOptions->AllowDIBC())
        return PrintLabels(false);
    OfferAtButton(*acPrintBarcodes, {acBarcode, acDeliveryItemBarcode});
}

void TDeliveryFinishDlgForm::mousePressEvent(QMouseEvent* Event)
{
    if (!childAt(Event->pos()))
        acBarcode->Execute();
}

void TDeliveryFinishDlgForm::PrintLabels(bool OfLots)
{
    TLotLabels Labels(FDelivery.DeliveryKind());
    for (const TDeliveryItem& Lot : FDelivery.Items) {
        if (QueryHasRows("SELECT 1 FROM PARCEL WHERE ID = :ID AND IS_BLOCKED = 'T'", {{"ID", Lot.PARCEL_ID}}))
            continue;
        if (OfLots && !Lot.IS_NOT_FOR_SALE)
            Labels.AddLotLabels(Lot, Lot.QUANTITY / Lot.Factor());
        else if (!OfLots && IsArticleBarcodePrinted(Lot.ARTICLE_ID))
            Labels.AddArticleLabels(Lot, Lot.QUANTITY / Lot.Factor());
    }
    Labels.Print();
}
