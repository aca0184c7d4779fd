#include "Src/sale/editor/SaleEditorForm.h"

#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/sale/editor/SalePaymentTypeForm.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/entry/EntryRow.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

bool AskToLowerDiscount(const TSaleItem& Line)
{
    return Confirm(QString("Начисляването на общата ТО% за продажбата \r\nе в нарушение с ограничението за "
                           "отстъпки за цени до ") +
                   (GeneralOptions->UseBuyPriceForLimitInDirectSale() ? "пок. цена" : "ЦТЕ с ДДС") +
                   "\r\nза позиция " + Line.Article.CYR_NAME() +
                   "!\r\nЖелаете ли отстъпката да бъде коригирана заради позицията?");
}

bool MayBePaidLater(TPaymentType PaymentType)
{
    return !(GeneralOptions->DeactivateDelayedCashPayments() && PaymentType == ptCash) &&
           !(GeneralOptions->DeactivateDelayedPayments() && PaymentType != ptDeferred);
}

// Refuses what is no number of days. The field takes longer texts than that, or the first three digits of a
// barcode would pass for days.
QVariant ReadPaymentDelay(const QString& Typed)
{
    bool IsNumber = true;
    const int Days = Typed.trimmed().isEmpty() ? 0 : Typed.toInt(&IsNumber);
    if (!IsNumber || Days > 999 || Days < -999)
        throw EError(Format("\"%s\" не е брой дни. Въведете число до 999.", {Typed.trimmed()}));
    return std::abs(Days);
}

} // namespace

void TSaleEditorForm::SetUpMoney()
{
    dtpSaleDate->setKeyboardTracking(false);
    connect(dtpSaleDate, &QDateTimeEdit::dateChanged, this,
            [this](QDate Date) { Guarded([&] { SetSaleDate(Date); }); });

    edTotalDiscount->OnConvert = ReadDiscount;
    edTotalDiscount->OnValueChanged = [this](const QVariant&, const QVariant&) { Refresh(); };
    cbxDiscountMethod->setToolTip("Промяна на метода за изчисление на ТО");
    connect(cbxDiscountMethod, &QComboBox::activated, this, [this] {
        Guarded([this] { FSale.ChangeDiscountMethod(TDiscountMethod(cbxDiscountMethod->KeyValue())); });
        Guarded([this] { Refresh(); });
    });

    cbxPaymentType->SetKeyItems(PaymentTypeItems());
    cbxPaymentType->setToolTip("Промяна на типа на плащане");
    connect(cbxPaymentType, &QComboBox::activated, this,
            [this] { Guarded([this] { SetPaymentType(TPaymentType(cbxPaymentType->KeyValue())); }); });
    edPaymentAfter->OnConvert = ReadPaymentDelay;
    edPaymentAfter->OnValueChanged = [this](const QVariant&, const QVariant& Days) {
        SetPaymentDelay(Days.toInt());
        Refresh();
    };

    const Currency Standard = GeneralOptions->SALE_STANDARD_DISCOUNT();
    lblPromDiscount->setText(Standard > 0 ? Format("Пром.ТО: %2.1f%%", {Standard}) : QString());
    const Currency Additional = GeneralOptions->AdditionalDiscountDirectSale();
    cbAdditionalDiscount->setHidden(Additional <= Currency(0.001));
    cbAdditionalDiscount->setToolTip(Format("Допълнителна ТО %.2f %%", {Additional}));
    connect(cbAdditionalDiscount, &QCheckBox::clicked, this,
            [this](bool Given) { Guarded([&] { SetAdditionalDiscount(Given); }); });
}

bool TSaleEditorForm::IsMoneyEditable() const
{
    return IsEditable() && (FSale.IsCreatedNew || FSale.PaymentType() == ptCash);
}

void TSaleEditorForm::ShowMoney()
{
    // Leaves a stored sale that is only looked at as it is, whatever the limits are today.
    if (FRules.LimitsDiscount && IsEditable() && FSale.IsModified() &&
        LimitSaleDiscount(FSale, AskToLowerDiscount)) {
        edTotalDiscount->RefreshFromObject();
        FNotes->Note(
            TArticleNotes::DiscountLimit,
            Format("Общата ТО е намалена на %.2f %% заради ограничението за цени.", {FSale.Discount()}));
    }
    const bool MayWait = MayBePaidLater(FSale.PaymentType());
    if (IsEditable() && !MayWait && !FHasCustomerPayments && FSale.PaymentDate() > FSale.SaleDate().date())
        SetPaymentDelay(0);

    lblSaleNum->setNum(FSale.DocumentNo());
    dtpSaleDate->SetValue(FSale.SaleDate());
    cbxDiscountMethod->SetKeyValue(FSale.DiscountMethod() == dmMathematical ? 1 : 0);
    cbxPaymentType->SetKeyValue(FSale.PaymentTypeNumber());
    acMixedPayments->setVisible(FSale.PaymentType() == ptMixed);
    edPaymentAfter->setEnabled(MayWait);
    edPaymentAfter->SetValue(std::max<int>(0, FSale.SaleDate().date().daysTo(FSale.PaymentDate())));
    cbAdditionalDiscount->setChecked(FSale.IsAdditionalDiscountAdded());

    // The line in the entry row joins the sale when that is closed.
    const std::unique_ptr<TSaleItem> Next = FEntry->AsItWillBeSold();
    const Currency Total = Next ? FSale.GetTotalPriceWith(*Next) : FSale.GetTotalPrice();
    const Currency Gross = AppOptions->AdvancedOptions()->DoNotShowTOInDirectSaleTotal() ? Total
                           : Next ? FSale.GetTotalPriceNoDiscountWith(*Next)
                                  : FSale.GetTotalPriceNoDiscount();
    pnlBlackText->setText("Ст-ст без ТО: " + MoneyText(Gross) + "\n- ТО: " + MoneyText(Gross - Total) + " =");
    lblRedText->setText("СУМА: " + MoneyText(Total));
    lblItemsCount->setText(Format("Брой позиции: %d", {dgrSaleItems->RowCount()}));
    lblCustomer->setText(FSale.Customer.Name());
}

void TSaleEditorForm::SetPaymentType(TPaymentType Type)
{
    FSale.SetPaymentType(AllowedPaymentType(Type));
    Refresh();
}

void TSaleEditorForm::SetPaymentDelay(int Days)
{
    if (Days == 0 && FHasCustomerPayments)
        throw EError(
            "При промяна на типа на продажбата от продажба на отложено плащане\r\nкъм продажба в брой, "
            "не трябва да съществуват въведени плащания по тази продажба.\r\nПрограмата установи, че "
            "имате извършени частични или пълни плащания по тази продажба.\r\nИзлезте от тук, влезте в "
            "точка Плащания от клиенти, и изтрийте тези плащания.");
    FSale.SetPaymentDate(FSale.SaleDate().date().addDays(Days));
}

void TSaleEditorForm::SetSaleDate(QDate Date)
{
    if (!FMay.AnyDate && !FRules.IsFreeDateChange(FInitialSaleDate, Date))
        Date = FInitialSaleDate;
    else
        FSale.UseSaveTimeAsSaleDate = false;
    FSale.SetSaleDate({Date, FSale.SaleDate().time()});
    FSale.SetPaymentDate(Date.addDays(edPaymentAfter->Value().toInt()));
    Refresh();
}

void TSaleEditorForm::SetAdditionalDiscount(bool Given)
{
    if (IsMoneyEditable()) {
        FSale.SetIsAdditionalDiscountAdded(Given);
        FSale.SetAdditionalDiscountAdded(Given ? GeneralOptions->AdditionalDiscountDirectSale().ToDouble()
                                               : 0);
    }
    Refresh();
}

bool TSaleEditorForm::SplitPayment()
{
    TSaleMixedPaymentsInfo Split = FSale.MixedPaymentsInfo;
    Split.SetSaleTotalPrice(FSale.GetTotalPrice());
    if (!Split.ExecuteDialog(!IsPaymentOpen(), this) || !IsPaymentOpen())
        return false;
    FSale.MixedPaymentsInfo = Split;
    FSale.SetModified(true);
    return true;
}

void TSaleEditorForm::acMixedPaymentsExecute()
{
    if (FEntry->Commit())
        SplitPayment();
    GoToPage(GoodsPage);
}

// Counts the change for what F3 would sell, including the line that still stands in the entry row.
void TSaleEditorForm::acShowRestoExecute()
{
    if (FEntry->Commit() && FSale.GetTotalPrice() > 0 &&
        TSaleRestoDialog(FSale.GetTotalPrice(), this, true).ShowModal() == mrOk)
        acFinishWithTicket->Execute();
}

void TSaleEditorForm::acDiscountSumToDiscountExecute()
{
    QString Typed = "0";
    if (!FEntry->Commit() || !InputQueryDlg("Сума за обща отстъпка", "Въведете сума :", Typed))
        return; // Commit comes first: the sum on the screen includes the line in the entry row
    bool IsNumber = false;
    const Currency Sum = Currency::FromString(Typed, &IsNumber);
    if (!IsNumber)
        throw EError("Въведете коректна сума!");
    if (std::max(Sum, -Sum) >= Currency(0.01))
        AddDiscountSum(FSale, Sum);
    Refresh();
}

void TSaleEditorForm::acSetPosTOToBuyPriceExecute()
{
    if (!Confirm(
            "Сигурни ли сте, че желаете да заложите позиционните отстъпки до достигане на покупни цени?"))
        return;
    DiscountDownToBuyPrices(FSale);
    Refresh();
}
