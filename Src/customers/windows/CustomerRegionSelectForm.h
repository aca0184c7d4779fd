#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QTreeWidget>

// The tree of a chain's regions, to choose a customer's from and to keep.
class TCustomerRegionSelectForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QTreeWidget, trvRegions);
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acRename, "П&реименувай", "F4");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    static bool SelectCustomerRegion(int& RegionID, QWidget* Owner);

private:
    TCustomerRegionSelectForm(int RegionID, QWidget* Owner);
    void ShowRegions(int Wanted);
    void AddRegionsOf(QTreeWidgetItem* Node, int Wanted);
    void acAddExecute(); // within the chosen region
    void acRenameExecute();
    void acDeleteExecute();
    int ChosenID() const; // -1 for none
    void acOKExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
