#include "Src/shared-ui/lists/ListForm.h"

#include "Platform/grid/GridFilter.h"
#include "Src/core/Messages.h"

TListForm::TListForm(const QString& Caption, QWidget* Owner) : TGridForm(Caption, Owner)
{
    NeedRecord({acEdit, acDelete});
}

void TListForm::NeedRecord(const std::vector<TAction*>& Actions)
{
    for (TAction* Action : Actions)
        if (!Action->OnUpdate)
            Action->OnUpdate = [this, Action] { Action->setEnabled(FRecords && !FRecords->IsEmpty()); };
}

void TListForm::List(TGrid* Grid, const QString& Sql, const QString& OrderBy,
                     const std::vector<TAction*>& More)
{
    FRecords = CreateQuery(Sql + "\r\nORDER BY " + OrderBy, ListParams);
    FRecords->KeyFields = "ID";
    Grid->SetDataSet(FRecords.get());
    ServeGrid(Grid);
    NeedRecord(More);
    std::vector<TAction*> Tools = {acAdd, acEdit, acDelete};
    Tools.insert(Tools.end(), More.begin(), More.end());
    Tools.insert(Tools.end(), {nullptr, acRefresh, acFilter, acColumns, nullptr, acExport, acPrint});
    Lay({{Toolbar(Tools)}, AboveList, {Grid}, {acClose}});
    Grid->setFocus();
    FitToColumns();
    FormStore.RestorePlacement();
    if (const QString Field = OrderBy.section('.', -1); Grid->HasColumn(Field))
        Grid->SetCurrentField(Field); // there typing finds a row
    FRecords->Open();
}

void TListForm::ShowRecord(int ID)
{
    if (ID < 1)
        return;
    FRecords->Refresh();
    if (FRecords->Locate("ID", ID) || ServedGrid().Filter().IsEmpty())
        return;
    ServedGrid().Filter().Clear(); // a new record may lie outside of the filter
    FRecords->Locate("ID", ID);
}

void TListForm::acEditExecute()
{
    ShowRecord(EditRecord(FRecords->Field("ID").AsInteger()));
}

void TListForm::acDeleteExecute()
{
    const int ID = FRecords->Field("ID").AsInteger();
    if (!ConfirmWithCare(DeleteQuestion(), mtConfirmation))
        return;
    DeleteRecord(ID);
    FRecords->Refresh();
}
