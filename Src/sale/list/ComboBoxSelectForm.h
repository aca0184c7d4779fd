#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Asks for one of a few items.
class TComboBoxSelectForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbDataItems);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    // Opens on Key, on the first item when there is no such key, and on none with -1.
    static bool Execute(const QString& Caption, const QString& Label, int& Key, const TKeyItems& Items);

private:
    using TTVNForm::TTVNForm;

    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
