#include "Src/shared-ui/ListForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/FormMessage.h"
#include "Src/core/Messages.h"

TListForm::TListForm(const QString& Caption, QWidget* Owner) : TGridForm(Caption, Owner)
{
    const auto NeedsRecord = [this](TAction* Action) {
        return [this, Action] { Action->setEnabled(FRecords && !FRecords->IsEmpty()); };
    };
    acEdit->OnUpdate = NeedsRecord(acEdit);
    acDelete->OnUpdate = NeedsRecord(acDelete);
}

void TListForm::List(TGrid* Grid, const QString& Sql, const QString& OrderBy)
{
    FRecords = CreateQuery(Sql + "\r\nORDER BY " + OrderBy);
    FRecords->KeyFields = "ID";
    Grid->SetDataSet(FRecords.get());
    ServeGrid(Grid);
    connect(Grid, &TGrid::DoubleClicked, this, [this] { acEdit->Execute(); });
    Lay({{Toolbar(
             {acAdd, acEdit, acDelete, nullptr, acRefresh, acFilter, acColumns, nullptr, acExport, acPrint})},
         {Grid},
         {acClose}});
    Grid->setFocus();
    FitToColumns();
    FormStore.RestorePlacement();
    FRecords->Open();
}

bool TListForm::event(QEvent* Event)
{
    if (Event->type() == TFormMessage::Type && FRecords &&
        static_cast<TFormMessage*>(Event)->Message == TFormMessage::DataChanged)
        Guarded([this] { FRecords->Refresh(); });
    return TGridForm::event(Event);
}

void TListForm::ShowRecord(int ID)
{
    if (ID < 1)
        return;
    FRecords->Refresh();
    FRecords->Locate("ID", ID);
}

void TListForm::acEditExecute()
{
    ShowRecord(EditRecord(FRecords->Field("ID").AsInteger()));
}

void TListForm::acDeleteExecute()
{
    if (!Confirm(DeleteQuestion()))
        return;
    DeleteRecord(FRecords->Field("ID").AsInteger());
    FRecords->Refresh();
}
