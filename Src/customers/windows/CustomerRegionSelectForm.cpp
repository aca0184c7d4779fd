#include "Src/customers/windows/CustomerRegionSelectForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"

namespace {

bool AskName(QString& Name)
{
    const bool IsGiven = InputQueryWithIcon("Регион", "Наименование на региона:", Name);
    Name = Name.simplified().left(100);
    return IsGiven && !Name.isEmpty();
}

} // namespace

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
    ShowRegions(RegionID);
    for (TAction* OfChosen : {acOK, acRename, acDelete})
        OfChosen->OnUpdate = [this, OfChosen] { OfChosen->setEnabled(ChosenID() != -1); };
    connect(trvRegions, &QTreeWidget::itemActivated, acOK, &TAction::Execute);
    Lay({{Toolbar({acAdd, acRename, acDelete})}, {trvRegions}, {acOK, acCancel}});
    trvRegions->setFocus();
}

void TCustomerRegionSelectForm::ShowRegions(int Wanted)
{
    trvRegions->clear();
    auto* Root = new QTreeWidgetItem(trvRegions, {"Региони"});
    Root->setData(0, Qt::UserRole, -1);
    AddRegionsOf(Root, Wanted);
    Root->setExpanded(true);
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

void TCustomerRegionSelectForm::acAddExecute()
{
    QString Name;
    if (!AskName(Name))
        return;
    int ID = -1;
    ChangeDatabase({lkSettings}, [&] {
        ID = NextID("CUSTOMER_REGION_ID");
        ExecSQL("INSERT INTO CUSTOMER_REGION (ID, NAME, GROUP_ID) VALUES (:ID, :NAME, NULLIF(:AROUND, -1))",
                {{"ID", ID}, {"NAME", Name}, {"AROUND", ChosenID()}});
    });
    ShowRegions(ID);
}

void TCustomerRegionSelectForm::acRenameExecute()
{
    const int ID = ChosenID();
    QString Name = trvRegions->selectedItems()[0]->text(0);
    if (!AskName(Name))
        return;
    ChangeDatabase({lkSettings}, [&] {
        ExecSQL("UPDATE CUSTOMER_REGION SET NAME = :NAME WHERE ID = :ID", {{"ID", ID}, {"NAME", Name}});
    });
    ShowRegions(ID);
}

void TCustomerRegionSelectForm::acDeleteExecute()
{
    const TParams Region{{"ID", ChosenID()}};
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете избрания регион?"))
        return;
    ChangeDatabase({lkSettings}, [&] {
        if (QueryHasRows("SELECT 1 FROM CUSTOMER_REGION WHERE GROUP_ID = :ID", Region))
            throw EError("В този регион има други. Изтрийте първо тях.");
        if (QueryHasRows("SELECT FIRST 1 1 FROM CUSTOMER_ADD WHERE CUSTOMER_REGION_ID = :ID", Region))
            throw EError("Има клиенти от този регион. Изберете им първо друг.");
        ExecSQL("DELETE FROM CUSTOMER_REGION WHERE ID = :ID", Region);
    });
    ShowRegions(-1);
}
