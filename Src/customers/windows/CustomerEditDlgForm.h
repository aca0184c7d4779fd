#pragma once

#include "Src/customers/windows/CustomerForm.h"

// Edits the customer of a sale or prescription, with a patient's data in front.
// Only patients are checked completely here: others are checked when the
// document is saved. Data that a customer's documents need can't be removed.
class TCustomerEditDlgForm : public TCustomerForm {
    Q_OBJECT

public:
    TCustomerEditDlgForm(TCustomer& Customer, int PageIndex, bool ReadOnlyGeneral, const QString& ProtocolNo,
                         QWidget* Owner);

private:
    QString Validate() override
    {
        return FCopy.IsPatient() ? FCopy.ValidatePatient() : FCopy.CheckRemovedRoles();
    }
};
