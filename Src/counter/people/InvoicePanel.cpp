#include "Src/counter/people/InvoicePanel.h"

#include "Src/counter/document/SaleDocument.h"

TInvoicePanel::TInvoicePanel(TSaleDocument& Sale, TAction* Remark) : FSale(Sale)
{
    lblInvoiceNo->SetDataObject(&Sale);
    dtpInvoiceDate->SetDataObject(&Sale);
    BindControls(*this, &Sale.Customer);
    for (QLineEdit* Name : {edCustomerCompanyName, edCustomerCompanyAddress, edMOL, edRecipientName})
        Name->setMaxLength(100);
    edVatID->setMaxLength(20);
    edBulstat->setMaxLength(20);
    edRecipientEGN->setMaxLength(10);
    lblInvoiceNo->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 11);

    TLayoutRow Head = {"От дата:", dtpInvoiceDate, "Номер:", lblInvoiceNo};
    if (Remark)
        Head.push_back(SideButton(Remark));
    panInvoiceDetails = Panel({
        Head,
        {"Име на фирмата:", edCustomerCompanyName, "Адрес:", edCustomerCompanyAddress},
        {"ЕИК:", edBulstat, "ИН по ДДС:", edVatID, "МОЛ:", edMOL},
        {"Получател:", edRecipientName, "ЕГН на получателя:", edRecipientEGN},
    });
    panInvoiceDetails->setEnabled(false);
    Lay({{cbInvoice}, {panInvoiceDetails}});
    connect(cbInvoice, &QCheckBox::toggled, this, &TInvoicePanel::Toggled);
}

// A customer lends his name and address to an invoice that lacks them, and gets them back when he does
// without the invoice. The walk-in customer has data to lend only when they were typed just now.
void TInvoicePanel::Toggled(bool Wanted)
{
    TCustomer& Customer = FSale.Customer;
    if (Wanted && (Customer.ID() != DefaultCustomerID || Customer.IsModified())) {
        if (Customer.CompanyName().trimmed().isEmpty())
            Customer.SetCompanyName(Customer.Name());
        if (Customer.CompanyAddress().trimmed().isEmpty())
            Customer.SetCompanyAddress(Customer.Address());
    }
    if (!Wanted && !Customer.HasInvoiceData() && Customer.CompanyName() == Customer.Name() &&
        Customer.CompanyAddress() == Customer.Address()) {
        Customer.SetCompanyName({});
        Customer.SetCompanyAddress({});
    }
    panInvoiceDetails->setEnabled(Wanted);
    RefreshBoundControls(*this);
}
