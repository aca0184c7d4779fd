#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Where the pharmacist finds a patient's electronic prescriptions and begins to sell one: the number and
// Enter, then Enter on the prescription. Below it he ticks what the patient takes today.
class TNHISEPrescriptionForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLineEdit, edIdentifier);
    CONTROL(TDVCombo, cbxIdentifierType);
    CONTROL(QLabel, lblFound);
    CONTROL(TGrid, dgrPrescriptions,
            {
                {"NRN", "НРН", 15},
                {"AUTHORED_ON", "Дата", 11},
                {"CATEGORY", "Вид", 9},
                {"STATUS", "Състояние", 22},
                {"PATIENT", "Пациент", 28},
                {"DOCTOR", "Лекар", 26},
            });
    CONTROL(TGrid, dgrMedications,
            {
                {"IS_SELECTED", "Отпусни", 8, CheckBox(), Editable()},
                {"NAME", "Предписано", 32},
                {"QUANTITY", "Количество", 11, Aligned(Qt::AlignRight)},
                {"REMAINING", "Остават", 10, Aligned(Qt::AlignRight)},
                {"MAY_SUBSTITUTE", "Замяна", 8, CheckBox()},
                {"MKB", "МКБ", 7},
                {"ARTICLE", "Стока в аптеката", 35},
            });
    ACTION(acSearch, "&Търси", "F11");
    ACTION(acDispense, "&Отпусни F3", "F3");
    ACTION(acPreview, "&Преглед", "Ctrl+F11");
    ACTION(acDiagnoses, "&Диагнози", "F7");
    ACTION(acInsurance, "Осигурителен &статус", "Ctrl+F6");
    ACTION(acAnnul, "&Анулирай", "F8");
    ACTION(acPharmacist, "&Фармацевт", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TNHISEPrescriptionForm(const QString& NRN = {}); // looks for the number at once

protected:
    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override;

private:
    struct TFound {
        TNHISPrescription Prescription;
        bool HasUnsold; // there is a dispensation without a sale
    };

    TFound* Current();
    void Search();
    void ShowMedications();

    void acSearchExecute();
    void acDispenseExecute();
    void acPreviewExecute();
    void acDiagnosesExecute();
    void acInsuranceExecute();
    void acAnnulExecute();
    void acPharmacistExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    int FSearchedType = 0;
    QString FSearched;
    QList<TFound> FFound;
    TMemTable FPrescriptions{{{"PLACE", TFieldType::Integer},
                              {"NRN"},
                              {"AUTHORED_ON", TFieldType::Date},
                              {"CATEGORY"},
                              {"STATUS"},
                              {"PATIENT"},
                              {"DOCTOR"}}};
    TMemTable FMedications{{{"PRESCRIPTION", TFieldType::Integer},
                            {"PLACE", TFieldType::Integer},
                            {"IS_SELECTED", TFieldType::Boolean},
                            {"NAME"},
                            {"QUANTITY"},
                            {"REMAINING"},
                            {"MAY_SUBSTITUTE", TFieldType::Boolean},
                            {"MKB"},
                            {"ARTICLE"}}};
};
