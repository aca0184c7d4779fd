#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TDeliveryCorrectionInvoice;

// The header of a correction, asked for before its lines. It edits the document itself.
class TDeliveryCorrectionInvoiceParamsDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edDocumentNo, "DOCUMENT_NO");
    CONTROL(TDVObjectDateTimePicker, dtpDate, "DOCUMENT_DATE");
    CONTROL(TLookupField, edDeliveryNo);
    CONTROL(TDVObjectMemo, memRemark, "REMARK");
    CONTROL(TDVObjectEdit, edInvoiceNo, "INVOICE_NO");
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate, "INVOICE_DATE");
    ACTION(acSespa, "&СЕСПА", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TDeliveryCorrectionInvoiceParamsDlgForm(TDeliveryCorrectionInvoice& Correction,
                                                     QWidget* Owner = nullptr);

private:
    TLookupField::TFound FindDelivery(const char* Column, int Value) const;
    TLookupField::TFound PickDelivery(int CurrentNo);
    void acSespaExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TDeliveryCorrectionInvoice& FCorrection;
};
