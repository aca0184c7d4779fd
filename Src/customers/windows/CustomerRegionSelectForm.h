#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QTreeWidget>

// The tree of a chain's regions, to choose a customer's from.
class TCustomerRegionSelectForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QTreeWidget, trvRegions);
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    static bool SelectCustomerRegion(int& RegionID, QWidget* Owner);

private:
    TCustomerRegionSelectForm(int RegionID, QWidget* Owner);
    void AddRegionsOf(QTreeWidgetItem* Node, int Wanted);
    int ChosenID() const; // -1 for none
    void acOKExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
