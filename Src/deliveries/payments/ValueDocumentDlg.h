#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/deliveries/payments/ValueDocument.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Edits a credit note or a compensation, and saves it when the user confirms.
class TValueDocumentDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edDocumentNo, "DOCUMENT_NO");
    CONTROL(TDVObjectDateTimePicker, dtpDate, "DOCUMENT_DATE");
    TLookupField* const edParty;
    CONTROL(TDVObjectDateTimePicker, dtpStartDate, "START_DATE");
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate), "END_DATE");
    CONTROL(TDVObjectEdit, edInvoiceNo, "INVOICE_NO");
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate, "INVOICE_DATE");
    CONTROL(TDVObjectEdit, edAmount, "AMOUNT", "0.00");
    CONTROL(TDVObjectComboBox, cbPaymentTypeID, "DEL_PAYMENT_TYPE_ID");
    CONTROL(TDVObjectMemo, memRemark, "NOTE");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TValueDocumentDlgForm(TValueDocument& Document, QWidget* Owner = nullptr);

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TValueDocument& FDocument;
};

// Leads through a document, from its number to the printout, which only a credit note has.
void EnterValueDocument(TValueDocument::EKind Kind, bool IsNZOK);
