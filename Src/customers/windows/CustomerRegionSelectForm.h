#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QTreeWidget>

// The tree of a chain's regions. The user chooses a customer's region here, and edits the tree.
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
    void acAddExecute(); // adds a region within the chosen one
    void acRenameExecute();
    void acDeleteExecute();
    int ChosenID() const; // -1 when there is none
    void acOKExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
