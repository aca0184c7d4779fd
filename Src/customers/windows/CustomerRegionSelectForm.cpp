#include "Src/customers/windows/CustomerRegionSelectForm.h"

#include "Src/core/database/DatabaseRoutines.h"

bool TCustomerRegionSelectForm::SelectCustomerRegion(int& RegionID, QWidget* Owner)
{
    TCustomerRegionSelectForm Form(RegionID, Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    RegionID = Form.ChosenID();
    return true;
}

TCustomerRegionSelectForm::TCustomerRegionSelectForm(int RegionID, QWidget* Owner)
    : TTVNForm("Региони", Owner)
{
    trvRegions->setHeaderHidden(true);
    auto* Root = new QTreeWidgetItem(trvRegions, {"Региони"});
    Root->setData(0, Qt::UserRole, -1);
    AddRegionsOf(Root, RegionID);
    Root->setExpanded(true);
    acOK->OnUpdate = [this] { acOK->setEnabled(ChosenID() != -1); };
    connect(trvRegions, &QTreeWidget::itemActivated, acOK, &TAction::Execute);
    Lay({{trvRegions}, {acOK, acCancel}});
}

void TCustomerRegionSelectForm::AddRegionsOf(QTreeWidgetItem* Node, int Wanted)
{
    for (const TKeyItem& Region : FillKeyedListsFromQuery(
             "SELECT ID, NAME FROM CUSTOMER_REGION WHERE COALESCE(GROUP_ID, -1) = :ID ORDER BY NAME", "ID",
             "NAME", {{"ID", Node->data(0, Qt::UserRole)}})) {
        auto* Child = new QTreeWidgetItem(Node, {Region.Text});
        Child->setData(0, Qt::UserRole, Region.Key);
        if (Region.Key == Wanted)
            trvRegions->setCurrentItem(Child);
        AddRegionsOf(Child, Wanted);
    }
}

int TCustomerRegionSelectForm::ChosenID() const
{
    const QTreeWidgetItem* Node = trvRegions->selectedItems().value(0);
    return Node ? Node->data(0, Qt::UserRole).toInt() : -1;
}
