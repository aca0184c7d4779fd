#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>

enum EInternetOrders { ioOrder, ioSentOrders, ioRebate, ioShare, ioImportFile = 5 };
struct TInternetOrderChoice {
    EInternetOrders What = ioOrder;
    // The supplier, if he is reached by an ordering service; 0 for the distributor's own server.
    int SupplierID = 0;
    bool ChecksRefusals = true; // asks the distributor for each new line whether he has the goods
};

// The start for all that has to do with orders over the internet: the user chooses the supplier and the task.
class TAutomaticOrdersSelectForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QComboBox, cbSupplier);
    CONTROL(QGroupBox, rgAutoOrdersAction);
    CONTROL(QCheckBox, chkAutoDenial);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");
    ACTION(acImportXMLFile, "", "Ctrl+I");

public:
    TAutomaticOrdersSelectForm();

    TInternetOrderChoice Choice() const;

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void OfferActions();
    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
    void acImportXMLFileExecute();

    QButtonGroup FActions;
    bool FImports = false;
};
