#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Platform/forms/FormPart.h"

class TSaleDocument;

// Whether the sale gets an invoice, and whom that is made
// out to. The firm's data are stored with the customer.
class TInvoicePanel : public TFormPart {
    Q_OBJECT
    CONTROL(TDVObjectLabel, lblInvoiceNo, "InvoiceNo", "0000000000");
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate, "InvoiceDate");
    CONTROL(TDVObjectEdit, edCustomerCompanyName, "CompanyName");
    CONTROL(TDVObjectEdit, edCustomerCompanyAddress, "CompanyAddress");
    CONTROL(TDVObjectEdit, edVatID, "VatID");
    CONTROL(TDVObjectEdit, edBulstat, "Bulstat");
    CONTROL(TDVObjectEdit, edMOL, "MOL");
    CONTROL(TDVObjectEdit, edRecipientName, "RecipientName");
    CONTROL(TDVObjectEdit, edRecipientEGN, "RecipientEGN");

public:
    CONTROL(TEntryControl<QCheckBox>, cbInvoice, "Отпечатай &фактура");

    explicit TInvoicePanel(TSaleDocument& Sale, TAction* Remark = nullptr);

private:
    void Toggled(bool Wanted);

    TSaleDocument& FSale;
    QWidget* panInvoiceDetails;
};
