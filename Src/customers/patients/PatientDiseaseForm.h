#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/ListForm.h"

// The diagnoses that a patient's papers certify. Those of his prescriptions are compared with them.
class TPatientDiseaseForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrDiseases, {{"MKB", "МКБ код", 10}, {"NAME", "Наименование", 70}});
    ACTION(acOK, "&Потвърди", "Ctrl+Return");

public:
    TPatientDiseaseForm(int PatientID, QWidget* Owner);

private:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override { return "Сигурни ли сте, че желаете да изтриете позицията?"; }
    void acOKExecute() { CloseWith(mrOk); }

    const int FPatientID;
};
