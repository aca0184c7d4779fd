#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/nomenclatures/lookups/SupplierData.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TDelivery;

// The header of a goods receipt, asked for before its lines.
class TDeliveryParamsDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, lblDelNo);
    CONTROL(TDVObjectDateTimePicker, dtpDelDate);
    CONTROL(TDVEdit, edSupplier, etString);
    CONTROL(QLabel, lblSupplierName);
    CONTROL(TDVEdit, edInvoiceNo, etString);
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate);
    CONTROL(TDVEdit, edSupplierDiscount, etFloat);
    CONTROL(TDVCheck, cbIsTaxed, "Данъчна фактура");
    CONTROL(TDVCheck, cbIsRebate, "Доставка с рабат");
    CONTROL(TDVCheck, cbSpecialForm, "Специален формуляр");
    CONTROL(TDVEdit, edSpecialFormNo, etString);
    CONTROL(TDVObjectDateTimePicker, dtpSpecialFormDate);
    ACTION(acSupplierLookup, "Избор (F1)", "");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TDeliveryParamsDlgForm(TDelivery& Delivery, QWidget* Owner = nullptr);

    // When the user confirms, the delivery gets the header, and its lines the prices that follow from that.
    bool Execute();

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void InitForm();
    void ApplyForm();
    void TakeSupplier(const std::optional<TFoundSupplier>& Supplier);
    void ShowSupplier();
    void acSupplierLookupExecute();
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TDelivery& FDelivery;
    std::optional<TFoundSupplier> FSupplier;
};
