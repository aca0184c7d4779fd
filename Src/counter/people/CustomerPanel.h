#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/counter/people/PatientField.h"

// The customer of a sale with those of his data that may be put right at the counter. They are saved with the
// sale. A kind of sale may show papers of the customer in their place.
class TCustomerPanel : public TFormPart {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edCustomerAddress, "Address");
    CONTROL(TDVObjectEdit, edCustomerSocialStatus, "SocialStatus");
    CONTROL(TDVObjectEdit, edCustomerNumberOfChildren, "NumberOfChildren");
    CONTROL(TDVObjectEdit, edCustomerDiagnosis, "Diagnosis");

public:
    CONTROL(TDVObjectEdit, edCustomerDiscount, "Discount", "0.##");
    CONTROL(TDVObjectEdit, edCustomerBarcode, "Barcode"); // of a card that the customer is given
    TPatientField* const Patient;

    TCustomerPanel(TCustomer& Customer, TPersonRules Rules, QWidget* Papers = nullptr);

    // After the sale is closed, its customer can still be found
    // by name, for an invoice. Papers belong to the sale.
    void AllowChanges(bool IsSaleOpen, bool Details, bool Discount);

private:
    QWidget* const FPapers;
};

// Reads a percentage that was typed, and refuses what can't be a discount.
QVariant ReadDiscount(const QString& Typed);
