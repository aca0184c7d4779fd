#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QSpinBox>

class TIzpisvane;

// Asks when and how a protocol is to be paid: after a number of days, or on a date.
class TIzpisvanePaymentDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QSpinBox, edPayAfter);
    CONTROL(TDVObjectDateTimePicker, dtpPayDate);
    CONTROL(TDVCombo, cbPaymentTypeID);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");

public:
    explicit TIzpisvanePaymentDlgForm(TIzpisvane& Document, QWidget* Owner = nullptr);

protected:
    bool CloseQuery(int& Result) override; // Esc confirms, too

private:
    void acOkExecute() { CloseWith(mrOk); }

    TIzpisvane& FDocument;
};
