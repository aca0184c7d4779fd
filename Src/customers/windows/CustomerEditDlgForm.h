#pragma once

#include "Src/customers/windows/CustomerForm.h"

// The customer of a sale or prescription, with a patient's data in front. Only a patient is checked whole:
// the document checks its customer when it is saved. Nobody loses here what his documents need.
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
