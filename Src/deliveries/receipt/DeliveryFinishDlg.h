#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/deliveries/receipt/Release.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TDelivery;

// A date that is judged when the user leaves it, not while he types.
class TPayDateEdit : public TDVObjectDateTimePicker {
public:
    std::function<void()> OnLeft;

protected:
    void Entered() override { FEntered = date(); }
    void Leaving() override
    {
        TDVObjectDateTimePicker::Leaving();
        if (date() != FEntered)
            OnLeft();
    }

private:
    QDate FEntered;
};

enum class EFinishMode {
    AfterSave,
    Release, // the user may not edit the delivery, but let its held lots be sold
    ReadOnly
};

// Closes a stored goods receipt: asks what is to be paid and when, prints the receipt and labels, and
// releases held lots.
class TDeliveryFinishDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVEdit, edTotalBuyPrice, etFloat, "0.00");
    CONTROL(TDVEdit, edTotalBuyPriceVat, etFloat, "0.00");
    CONTROL(TDVEdit, edRebateAmount, etFloat, "0.00");
    CONTROL(TDVEdit, edPayAfter, etInteger);
    CONTROL(TPayDateEdit, dtpPayDate);
    CONTROL(TDVCombo, cbPaymentTypeID);
    CONTROL(TDVEdit, edComment, etString);
    CONTROL(TDVEdit, edInvoiceNo, etString);
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate);
    ACTION(acSetForSale, "Разреши (F9)", "F9");
    ACTION(acCompareWithOrder, "&Сравни", "");
    ACTION(acScreen, "&На екран", "");
    ACTION(acOrder, "&Заявка", "");
    ACTION(acPrintBarcodes, "&Баркод", "");
    ACTION(acBarcode, "Генерирани баркодове", "");
    ACTION(acDeliveryItemBarcode, "Партидни баркодове", "");
    ACTION(acReturnToEditDialog, "&Към позициите", "Ctrl+1");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");

public:
    TDeliveryFinishDlgForm(TDelivery& Delivery, EFinishMode Mode, std::optional<TRelease> Release = {},
                           QWidget* Owner = nullptr);

    void Execute(); // has the delivery's packs verified when the window has gone

protected:
    bool CloseQuery(int& Result) override;
    void mousePressEvent(QMouseEvent* Event) override;

private:
    void LayOut();
    void Fill();
    void SetUpActions();
    void Apply();
    QDate DeliveryDay() const;
    void TakePayDate(QDate Date);
    void ShowReleaseState();
    void VerifyPacks();
    void PrintLabels(bool OfLots);
    void Preview(const QString& ReportName);

    void acSetForSaleExecute();
    void acCompareWithOrderExecute();
    void acScreenExecute();
    void acOrderExecute() { Preview("Складова разписка - Заявка"); }
    void acPrintBarcodesExecute();
    void acBarcodeExecute() { PrintLabels(false); }
    void acDeliveryItemBarcodeExecute() { PrintLabels(true); }
    void acReturnToEditDialogExecute();
    void acOKExecute() { CloseWith(mrOk); }

    TDelivery& FDelivery;
    const EFinishMode FMode;
    const std::optional<TRelease> FRelease;
    QDate FPayDate; // the last accepted date
};
