#include "Src/back-office/money/ExpenseTypeNomForm.h"

#include "Library/dialogs/DVDialog.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DatabaseSchema.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Messages.h"

#include <QDropEvent>

namespace {

class TExpenseTypeNomDialog : public TDVDialog {
public:
    PARAMETER(QString, EXPENSE_NAME, "Наименование:");

    TExpenseTypeNomDialog() : TDVDialog("Тип разход") {}

protected:
    void CheckForm() override
    {
        if (EXPENSE_NAME.Entered().trimmed().isEmpty())
            throw EError("Не е въведено наименование на типа!");
        if (const int Longest = ColumnLength("EXPENSE_TYPE", "NAME"); EXPENSE_NAME.Entered().size() > Longest)
            throw EError(QString("Наименованието е най-много %1 знака.").arg(Longest));
    }
};

void CheckMayHaveSubtypes(int ID)
{
    const QVariant Name = GetQueryValue(R"(SELECT T.NAME
                                           FROM EXPENSE_TYPE T
                                           WHERE T.ID = :ID AND EXISTS (SELECT 1 FROM EXPENSE WHERE EXPENSE_TYPE_ID = T.ID))",
                                        {{"ID", ID}});
    if (!Name.isNull())
        throw EError(
            QString("Типът %1 не може да съдържа подтипове, защото има въведени разходи от този тип.\r\n"
                    "Общият разход за типове с подтипове се изчислява като сума от разходите за подтиповете "
                    "т.е. типът %1 не трябва да съдържа собствени разходи.")
                .arg(Name.toString()));
}

bool IsWithin(int ID, int BranchID)
{
    while (ID > 0 && ID != BranchID)
        ID = GetQueryValue("SELECT PARENT_ID FROM EXPENSE_TYPE WHERE ID = :ID", {{"ID", ID}}).toInt();
    return ID == BranchID;
}

} // namespace

TExpenseTypeTree::TExpenseTypeTree()
{
    setHeaderHidden(true);
    setDragDropMode(InternalMove);
    setContextMenuPolicy(Qt::ActionsContextMenu);
}

void TExpenseTypeTree::dropEvent(QDropEvent* Event)
{
    const int Moved = IDOf(currentItem()), Target = IDOf(itemAt(Event->position().toPoint()));
    Event->setDropAction(Qt::IgnoreAction);
    if (Moved > 0 && Target >= 0) // later, when the dragging has let go of its items
        CallSoon(this, [=, this] { OnMove(Moved, Target); });
}

TExpenseTypeNomForm::TExpenseTypeNomForm() : TTVNForm("Номенклатура на типове разходи")
{
    acEdit->OnUpdate = [this] { acEdit->setEnabled(CurrentID() > 0); };
    acDelete->OnUpdate = [this] {
        acDelete->setEnabled(CurrentID() > 0 && tvTypes->currentItem()->childCount() == 0);
    };
    tvTypes->OnMove = [this](int ID, int ParentID) { Move(ID, ParentID); };
    tvTypes->addActions({acAdd, acEdit, acDelete, acClose});
    connect(tvTypes, &QTreeWidget::itemActivated, acEdit, &TAction::Execute);
    Lay({{Toolbar({acAdd, acEdit, acDelete})}, {tvTypes}, {acClose}});
    tvTypes->setFocus();
    ShowTree(0);
}

void TExpenseTypeNomForm::ShowTree(int SelectedID)
{
    tvTypes->clear();
    QHash<int, QTreeWidgetItem*> Items{{0, new QTreeWidgetItem(tvTypes, {"Разходи"})}};
    const auto Types = OpenQuery("SELECT ID, PARENT_ID, NAME FROM EXPENSE_TYPE");
    for (int Row = 0; Row < Types->RowCount(); ++Row)
        Items[Types->Value(Row, "ID").toInt()] = new QTreeWidgetItem({Types->Value(Row, "NAME").toString()});
    for (int Row = 0; Row < Types->RowCount(); ++Row)
        Items[Types->Value(Row, "PARENT_ID").toInt()]->addChild(Items[Types->Value(Row, "ID").toInt()]);
    for (auto Item = Items.cbegin(); Item != Items.cend(); ++Item)
        (*Item)->setData(0, Qt::UserRole, Item.key());
    tvTypes->sortItems(0, Qt::AscendingOrder);
    tvTypes->expandAll();
    tvTypes->setCurrentItem(Items.value(SelectedID, Items[0]));
}

void TExpenseTypeNomForm::acAddExecute()
{
    const int ParentID = CurrentID();
    CheckMayHaveSubtypes(ParentID);
    TExpenseTypeNomDialog Dialog;
    if (Dialog.Execute())
        ChangeDatabase({}, [&] {
            ExecSQL(R"(INSERT INTO EXPENSE_TYPE (ID, PARENT_ID, NAME)
                       VALUES (NEXT VALUE FOR EXPENSE_TYPE_ID, :PARENT_ID, :NAME))",
                    {{"PARENT_ID", ParentID > 0 ? ParentID : QVariant()},
                     {"NAME", Dialog.EXPENSE_NAME().trimmed()}});
        });
    ShowTree(ParentID);
}

void TExpenseTypeNomForm::acEditExecute()
{
    const int ID = CurrentID();
    TExpenseTypeNomDialog Dialog;
    Dialog.EXPENSE_NAME = tvTypes->currentItem()->text(0);
    if (!Dialog.Execute())
        return;
    ChangeDatabase({}, [&] { StoreRow("EXPENSE_TYPE", ID, {{"NAME", Dialog.EXPENSE_NAME().trimmed()}}); });
    tvTypes->currentItem()->setText(0, Dialog.EXPENSE_NAME().trimmed());
}

void TExpenseTypeNomForm::acDeleteExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете този тип разход?"))
        return;
    ChangeDatabase({}, [this] {
        if (ExecStoredProc("SP_DELETE_EXPENSE_TYPE", {{"AEXPENSE_TYPE_ID", CurrentID()}})["ARES"] != "T")
            throw EError("Невъзможно изтриване на този тип разход! Съществуват въведени разходи от този тип. "
                         "Първо изтрийте разходите.");
    });
    delete tvTypes->currentItem();
}

void TExpenseTypeNomForm::Move(int ID, int ParentID)
{
    ChangeDatabase({lkSettings}, [&] {
        if (IsWithin(ParentID, ID))
            return;
        CheckMayHaveSubtypes(ParentID);
        ExecSQL("UPDATE EXPENSE_TYPE SET PARENT_ID = :PARENT_ID WHERE ID = :ID",
                {{"ID", ID}, {"PARENT_ID", ParentID > 0 ? ParentID : QVariant()}});
    });
    ShowTree(ID);
}

TForm* NewExpenseTypesForm()
{
    return new TExpenseTypeNomForm;
}
