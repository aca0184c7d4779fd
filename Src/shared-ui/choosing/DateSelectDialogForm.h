#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Asks for one date or more, side by side. Enter moves on, and in the last date it confirms.
class TDateSelectDialogForm : public TTVNForm {
    Q_OBJECT
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    struct TDate {
        const char* Name;
        QString Label;
        QDate& Date;
        int YearsAhead = 20; // of a year typed with two digits
    };

    TDateSelectDialogForm(const QString& Caption, const std::vector<TDate>& Dates);

    bool Execute(); // the dates take what was confirmed

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    std::vector<TDate> FDates;
    std::vector<TDVObjectDateTimePicker*> FPickers;
};
