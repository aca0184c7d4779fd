#include "Src/special-sales/veterans/VeteranGroupNomForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/shared-ui/forms/ActionStates.h"

TVeteranGroupNomForm::TVeteranGroupNomForm(QWidget* Owner)
    : TGridForm("Номенклатура на групите ветерани", Owner)
{
    setObjectName("VeteranGroupNomForm");
    FRows.Open();
    FRows.CopyFrom(*OpenQuery("SELECT * FROM VETERAN_GROUP WHERE ID > 0 ORDER BY NAME"));
    FRows.First();
    FRows.BeforeEdit = [this] { FLoaded = StoredFields(); };
    FRows.BeforePost = [this] { SaveRow(); };
    if (N18Mode)
        dgrGroups->RemoveColumn("SKIP_REQ_TICKET_PRINT"); // under the ordinance every sale gets its receipt
    dgrGroups->SetDataSet(&FRows);
    dgrGroups->MayInsert = true;
    ServeGrid(dgrGroups);
    dgrGroups->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrGroups->addActions({acAdd, acEdit, acDelete});
    EnableWhen({acEdit, acDelete}, [this] { return !FRows.IsEmpty(); });
    Lay({{Toolbar({acAdd, acEdit, acDelete})}, {dgrGroups}, {acClose}});
    dgrGroups->setFocus();
    FitToColumns();
    FormStore.RestorePlacement();
}

TParams TVeteranGroupNomForm::StoredFields()
{
    return {{"NAME", FRows["NAME"].AsString().trimmed()},
            {"DEFAULT_DISCOUNT", FRows["DEFAULT_DISCOUNT"].AsFloat()},
            {"SKIP_REQ_TICKET_PRINT", FRows["SKIP_REQ_TICKET_PRINT"].AsBoolean() ? "T" : "F"},
            {"NHIF_CATEGORY", FRows["NHIF_CATEGORY"].Value()}};
}

// Saves the row of a group. Its members get the new discount, too, if the user agrees.
void TVeteranGroupNomForm::SaveRow()
{
    const QString Name = FRows["NAME"].AsString().trimmed();
    const double Discount = FRows["DEFAULT_DISCOUNT"].AsFloat();
    const bool IsNew = FRows["ID"].IsNull();
    if (Name.isEmpty())
        throw EError("Не е въведено наименование на група ветерани");
    if (Discount < 0 || Discount > 100)
        throw EError("Отстъпката е от 0 до 100 %. Въведете я отново.");
    if (QueryHasRows("SELECT 1 FROM VETERAN_GROUP WHERE UPPER(NAME) = :NAME AND ID <> :ID",
                     {{"NAME", Name.toUpper()}, {"ID", FRows["ID"].AsInteger()}}))
        throw EError("Група ветерани с това име вече съществува!\r\nНатиснете Esc за да откажете промяната");
    const bool MembersFollow =
        !IsNew &&
        Confirm(
            "Желаете ли да актуализирате отстъпките на членовете на групата в съответствие с новата стойност?");

    int ID = FRows["ID"].AsInteger();
    ChangeDatabase({}, [&] {
        ID = StoreRow("VETERAN_GROUP", ID, StoredFields(), IsNew ? TParams() : FLoaded);
        if (MembersFollow)
            ExecSQL(
                "UPDATE CUSTOMER_ADD SET VETERAN_DISCOUNT = :DISCOUNT WHERE VETERAN_GROUP_ID = :ID AND IS_VETERAN = 'T'",
                {{"DISCOUNT", Discount}, {"ID", ID}});
    });
    FRows["ID"] = ID;
}

void TVeteranGroupNomForm::acDeleteExecute()
{
    if (FRows.State() == TDataSet::EState::Insert)
        return FRows.Cancel();
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете тази група ветерани?"))
        return;
    ChangeDatabase({}, [&] {
        if (ExecStoredProc("SP_DELETE_VET_GROUP", {{"AID", FRows["ID"].Value()}}).value("ARES") != "T")
            throw EError(
                "Невъзможно изтриване на групата ветерани! Съществуват клиенти с тази група ветерани.");
    });
    FRows.Cancel();
    FRows.Delete();
}

bool TVeteranGroupNomForm::CloseQuery(int&)
{
    if (!CommitPending())
        return false;
    if (FRows.State() == TDataSet::EState::Insert && FRows["NAME"].AsString().isEmpty())
        FRows.Cancel(); // the row was begun and never filled in
    FRows.CheckBrowse();
    return true;
}
