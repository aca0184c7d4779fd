#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

#include <QLabel>

// The pharmacist who hands the medicines out, by his UIN. His name shows when he is a user of the program.
class TPharmacistField : public TFormPart {
    Q_OBJECT
    CONTROL(TTypedField, edPharmacistUIN, 10);
    CONTROL(QLabel, lblPharmacistName);
    ACTION(acSelectPharmacist, "Избор F1", "F1");

public:
    TPharmacistField();

    std::function<void(const QString& UIN)> OnChanged;

    void ShowPharmacist(const QString& UIN);

private:
    void Take(const QString& UIN);
    void acSelectPharmacistExecute();

    QString FUIN;
};
