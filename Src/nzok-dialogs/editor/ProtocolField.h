#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

class TPrescription;

// The protocol of a prescription: its kind, and the protocol itself. It is found by its number, chosen from
// the patient's list, edited, or added when the pharmacy doesn't know it yet.
class TProtocolField : public TFormPart {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbxProtocolType);
    CONTROL(TDVObjectDateTimePicker, dtpProtocolDate, "ProtocolDate");
    CONTROL(QLabel, lblProtocolEndDate);
    ACTION(acSelectProtocol, "F1", "F1");
    ACTION(acEditProtocol, "F6", "F6");

public:
    CONTROL(TTypedField, edProtocolNo, 100);

    explicit TProtocolField(TPrescription& Prescription);

    void PatientChanged(); // removes the protocol, which was another patient's
    void Refresh();

private:
    int PatientID() const; // raises when there is no patient yet
    void Typed(const QString& Number);
    bool Edit(const QString& NewNumber);
    void TakeProtocol();
    void acSelectProtocolExecute();
    void acEditProtocolExecute();

    TPrescription& FPrescription;
};
