#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>

enum EInternetOrders { ioOrder, ioSentOrders, ioRebate, ioShare, ioImportFile = 5 };
struct TInternetOrderChoice {
    EInternetOrders What = ioOrder;
    int SupplierID = 0;         // who is reached by his ordering service; 0: the distributor's own server
    bool ChecksRefusals = true; // asks the distributor for each new line whether he has it
};

// Where all that has to do with orders over the internet begins: with whom, and what.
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
