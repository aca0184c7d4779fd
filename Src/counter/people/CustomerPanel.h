#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/counter/people/PatientField.h"

// The customer of a sale with those of his data that may be put right at the counter. They are saved with the
// sale. A kind of sale may show papers of his in their place.
class TCustomerPanel : public TFormPart {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edCustomerAddress, "Address");
    CONTROL(TDVObjectEdit, edCustomerSocialStatus, "SocialStatus");
    CONTROL(TDVObjectEdit, edCustomerNumberOfChildren, "NumberOfChildren");
    CONTROL(TDVObjectEdit, edCustomerDiagnosis, "Diagnosis");

public:
    CONTROL(TDVObjectEdit, edCustomerDiscount, "Discount", "0.##");
    CONTROL(TDVObjectEdit, edCustomerBarcode, "Barcode"); // of a card that he is given
    TPatientField* const Patient;

    TCustomerPanel(TCustomer& Customer, TPersonRules Rules, QWidget* Papers = nullptr);

    // The customer of a closed sale can still be found by his name, for an invoice. Papers belong to the
    // sale.
    void AllowChanges(bool IsSaleOpen, bool Details, bool Discount);

private:
    QWidget* const FPapers;
};

// For a field of per cents: reads what was typed, and refuses what can't be a discount.
QVariant ReadDiscount(const QString& Typed);
