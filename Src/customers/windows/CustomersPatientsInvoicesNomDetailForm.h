#pragma once

#include "Src/customers/windows/CustomerForm.h"

// Edits all data of a customer. The list of customers and the sales open this window.
class TCustomersPatientsInvoicesNomDetailForm : public TCustomerForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edDiscount, "Discount", "0.00", DiscountOrSurcharge);
    ACTION(acDocuments, "До&кументи", "");
    ACTION(acSearchSespa, "&Търсене", "");

public:
    TCustomersPatientsInvoicesNomDetailForm(TCustomer& Customer, bool IsAdding, QWidget* Owner);

private:
    QString Validate() override;
    void GuardVeteranEdits();
    void acDocumentsExecute();
    void acSearchSespaExecute();
};
