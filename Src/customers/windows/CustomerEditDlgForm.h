#pragma once

#include "Src/customers/windows/CustomerForm.h"

// The customer of a sale or prescription, with a patient's data in front. Only a patient is checked here: the
// document checks its customer when it is saved.
class TCustomerEditDlgForm : public TCustomerForm {
    Q_OBJECT

public:
    TCustomerEditDlgForm(TCustomer& Customer, int PageIndex, bool ReadOnlyGeneral, const QString& ProtocolNo,
                         QWidget* Owner);

private:
    QString Validate() override { return FCopy.IsPatient() ? FCopy.ValidatePatient() : QString(); }
};
