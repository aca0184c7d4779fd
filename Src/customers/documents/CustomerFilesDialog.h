#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Takes a new document of a customer from the disk, and stores it when the user confirms.
class TCustomerFilesDialog : public TTVNForm {
    Q_OBJECT
    ACTION(acChooseFile, "&Избор ...", "F1");
    CONTROL(QLabel, lblFile);
    CONTROL(TDVText, edName);
    CONTROL(TDVObjectMemo, memDescription);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TCustomerFilesDialog(int CustomerID, QWidget* Owner);
    int FileID() const { return FFileID; } // known once the document is stored

private:
    void mouseReleaseEvent(QMouseEvent* Event) override;
    void acChooseFileExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const int FCustomerID;
    int FFileID = 0;
    QString FPath;
};
