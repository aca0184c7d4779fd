#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TGDPRDataCleanupForm;

// Leads the user through the window of customers without consent in the three usual cases.
class TGDPRWizardForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbCase);
    CONTROL(QLabel, lblDescription);
    CONTROL(QLabel, lblCount);
    ACTION(acCheck, "&Провери", "");
    ACTION(acCleanup, "&Изчисти", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TGDPRWizardForm(TGDPRDataCleanupForm& Cleanup);

private:
    struct TCase {
        QString Title, Description;
        bool WithoutSalesForAYear;
        TAction *Marking, *Erasing;
    };

    const TCase& Chosen() const { return FCases[cbCase->currentIndex()]; }
    void ShowCount(int Count); // -1 before the first check
    void acCheckExecute();
    void acCleanupExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    TGDPRDataCleanupForm& FCleanup;
    std::vector<TCase> FCases;
    int FCount = -1;
};
