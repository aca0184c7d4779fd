#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

#include <QLabel>

class TDoctor;

// The doctor who wrote the prescription: found by his UIN or personal number, chosen from the list, edited,
// or added when the pharmacy doesn't know him yet.
class TDoctorField : public TFormPart {
    Q_OBJECT
    CONTROL(QLabel, lblDoctorName);
    ACTION(acSelectDoctor, "Избор F1", "F1");

public:
    CONTROL(TTypedField, edDoctorUIN, 10);
    ACTION(acEditDoctor, "Редакция F6", "F6");

    explicit TDoctorField(TDoctor& Doctor);

    std::function<void()> OnChanged; // the doctor is another one, or none
    QString UnknownQuestion = "Непознат лекар/стоматолог!\r\n\r\nЖелаете ли да го добавите като нов?";

    void SetDoctorByID(int ID);
    void Refresh();

private:
    void Typed(const QString& Code);
    bool FindOrAdd(const QString& Code);
    void acSelectDoctorExecute();
    void acEditDoctorExecute();

    TDoctor& FDoctor;
};
