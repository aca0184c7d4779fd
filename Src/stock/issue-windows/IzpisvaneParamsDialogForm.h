#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/stock/issues/Izpisvane.h"

#include <QPlainTextEdit>

// Edits the header of an issue document: its date, its customer
// and its reason. Confirming writes them into the document.
class TIzpisvaneParamsDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLineEdit, edDocumentNo);
    CONTROL(TDVObjectDateTimePicker, dtpDate);
    CONTROL(TDVText, edCustomerName);
    CONTROL(TDVCombo, cbxReason);
    CONTROL(QPlainTextEdit, memRemark);
    ACTION(acSelectCustomer, "Избор", "F1");
    ACTION(acSespaData, "СЕСПА", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TIzpisvaneParamsDialogForm(TIzpisvane& Document, QWidget* Owner = nullptr);

private:
    void SetUpReason();
    void SetCustomer(const QVariant& ID);
    void acSelectCustomerExecute();
    void acSespaDataExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TIzpisvane& FDocument;
    TIzpisvane FEntered; // the header as the user has entered it, until he confirms
    const bool FNeedsCustomer;
};
