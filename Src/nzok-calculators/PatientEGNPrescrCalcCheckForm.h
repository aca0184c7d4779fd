#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/forms/Form.h"

#include <QLineEdit>

// Asks for the patient whose diagnoses shall be checked: a calculator has none.
class TPatientEGNPrescrCalcCheckForm : public TForm {
    Q_OBJECT
    CONTROL(TEntryControl<QLineEdit>, edEGN);
    CONTROL(TDVObjectDateTimePicker, dtpPrescriptionDate);
    ACTION(acSelectPatient, "Избор F1", "F1");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TPatientEGNPrescrCalcCheckForm(QWidget* Owner = nullptr);

    QString PatientEGN() const { return edEGN->text().trimmed(); }
    QDate PrescriptionDate() const { return dtpPrescriptionDate->date(); }

private:
    void acSelectPatientExecute();
    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
