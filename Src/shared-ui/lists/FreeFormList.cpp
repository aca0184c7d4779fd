#include "Src/shared-ui/lists/FreeFormList.h"

TFreeFormList::TFreeFormList(std::unique_ptr<TFreeFormObject> Object, const TFreeFormListInfo& Info)
    : TListForm(Info.Caption), FObject(std::move(Object)), FInfo(Info)
{
    setObjectName(Info.Name);
    acDelete->setText("&Деактивирай");
    if (Info.ReadOnly) {
        acAdd->OnUpdate = [this] { acAdd->setEnabled(false); };
        acDelete->OnUpdate = [this] { acDelete->setEnabled(false); };
    }
    std::vector<TAction*> Actions;
    for (const TFreeFormListAction& Described : Info.Actions)
        Actions.push_back(MakeAction(Described.Name, Described.Caption, Described.Shortcut,
                                     [this, Run = Described.Handler] {
                                         Run(Records()["ID"].AsInteger());
                                         Records().Refresh();
                                     }));
    List(TakeControl("dgrList", new TGrid(Info.Columns)), Info.Sql, Info.OrderBy, Actions);
}

int TFreeFormList::EditRecord(int ID)
{
    if (ID > 0)
        FObject->Load(ID);
    else
        FObject->Clear();
    if (FInfo.ReadOnly)
        FObject->Execute(this, true);
    return !FInfo.ReadOnly && FObject->ExecuteAndSave(this) ? FObject->ID() : 0;
}

void TFreeFormList::DeleteRecord(int ID)
{
    if (!FObject->CanDelete(ID))
        throw EError(FInfo.CannotDelete);
    FObject->Delete(ID);
}
