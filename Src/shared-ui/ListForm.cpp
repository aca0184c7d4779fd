#include "Src/shared-ui/ListForm.h"

#include "Src/core/Messages.h"

#include <QKeyEvent>

TListForm::TListForm(const QString& Caption, QWidget* Owner) : TTVNForm(Caption, Owner)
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
    FRecords->Open();
    Grid->SetDataSet(FRecords.get());
    connect(Grid, &TGrid::DoubleClicked, this, [this] { acEdit->Execute(); });
    Lay({{Toolbar({acAdd, acEdit, acDelete, nullptr, acRefresh})}, {Grid}, {acClose}});
    Grid->setFocus();
}

bool TListForm::KeyPreview(QKeyEvent& Key)
{
    const bool IsEnter = Key.key() == Qt::Key_Return || Key.key() == Qt::Key_Enter;
    if (!IsEnter || Key.modifiers() & ~Qt::KeypadModifier || !qobject_cast<TGrid*>(focusWidget()))
        return false;
    acEdit->Execute();
    return true;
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
