#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/shared-ui/lists/GridForm.h"

// The protocols of one patient, edited in their grid. A row is saved as soon as the user has finished it.
class TPatientProtocolsDetailsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrProtocols,
            {
                {"PROTOCOL_NO", "Номер протокол", 18, Editable()},
                {"BEGIN_DATE", "Начална дата", 13, "dd.mm.yyyy", Editable()},
                {"PROTOCOL_PERIOD_IN_DAYS", "Период|дни", 8, Editable()},
                {"PROTOCOL_PERIOD_IN_MONTHS", "Период|месеци", 8, "0.00", Editable()},
                {"END_DATE", "Крайна дата", 13, "dd.mm.yyyy", Editable()},
                {"ALLOWED_QUANTITY", "Макс. бр. опаковки по този протокол", 24, Editable()},
            });
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TPatientProtocolsDetailsForm(int PatientID, const QString& ProtocolNo, QWidget* Owner);

private:
    void ShowProtocol(const TPatientProtocol& Protocol); // shows it in the current row
    void ReadProtocol(TPatientProtocol& Protocol);
    void FollowField(const QString& Field);
    void SaveRow();
    bool CloseQuery(int& Result) override;

    void acAddExecute() { dgrProtocols->AppendRow(); }
    void acDeleteExecute();
    void acOKExecute() { CloseWith(mrOk); }
    void acCloseExecute();

    TMemTable FRows{{{"ID", TFieldType::Integer},
                     {"PATIENT_ID", TFieldType::Integer},
                     {"PROTOCOL_NO", TFieldType::String, 100},
                     {"BEGIN_DATE", TFieldType::Date},
                     {"PROTOCOL_PERIOD_IN_DAYS", TFieldType::Integer},
                     {"PROTOCOL_PERIOD_IN_MONTHS", TFieldType::Float},
                     {"END_DATE", TFieldType::Date},
                     {"ALLOWED_QUANTITY", TFieldType::Integer}}};
    TPatientProtocol FEdited; // holds what the row had before
    bool FIsShowing = false;
};
