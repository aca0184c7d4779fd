#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Edits one protocol. Its end can be entered as a date, in days or in months; the other two follow.
class TPatientProtocolEditForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edProtocolNo, "ProtocolNo");
    CONTROL(TDVObjectDateTimePicker, dtpProtocolBeginDate, "BeginDate");
    CONTROL(TDVObjectDateTimePicker, dtpProtocolEndDate, "EndDate");
    CONTROL(TDVObjectEdit, edProtocolPeriodInDays, "ProtocolPeriodInDays");
    CONTROL(TDVObjectEdit, edProtocolPeriodInMonths, "ProtocolPeriodInMonths", "0.00");
    CONTROL(TDVObjectEdit, edProtocolAllowedQuantity, "AllowedQuantity", "", NotNegative);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TPatientProtocolEditForm(TPatientProtocol& Protocol, QWidget* Owner);

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TPatientProtocol& FProtocol;
    TPatientProtocol FCopy;
};
