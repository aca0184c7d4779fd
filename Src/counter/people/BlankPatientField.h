#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

#include <QLabel>

class TCustomer;

// The patient of a blank: found by his personal number, booklet or card, chosen from the list, edited, or
// added when the pharmacy doesn't know him yet. The field asks for his consent where that is missing.
class TBlankPatientField : public TFormPart {
    Q_OBJECT
    CONTROL(QLabel, lblPatientName);
    ACTION(acSelectPatient, "Избор F1", "F1");

public:
    CONTROL(TTypedField, edPatientEGN, 40);
    ACTION(acEditPatient, "Редакция F6", "F6");

    explicit TBlankPatientField(TCustomer& Patient);

    std::function<void(bool WasTyped)> OnChanged; // another patient, none, or other data of his

    void Load(int ID); // sets the patient without telling OnChanged
    void EditInvoiceData();
    void Refresh();

private:
    void Typed(const QString& Code);
    bool FindOrAdd(const QString& Code);
    bool Edit(int Page);
    void acSelectPatientExecute();
    void acEditPatientExecute();

    TCustomer& FPatient;
    QString FShownEGN;
    bool FIsInsured = true;
};
