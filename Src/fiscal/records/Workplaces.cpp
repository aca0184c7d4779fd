#include "Src/fiscal/records/Workplaces.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/shared-ui/lists/FreeFormList.h"

namespace {

const TRecordTable& WorkStationTable()
{
    static const TRecordTable Table{
        "N18_WORKSTATION", {"ID", "NAME=Name", "WORKSTATION_NUMBER=WorkStationNumber", "IS_ACTIVE=IsActive"}};
    return Table;
}

const TRecordTable& PositionTable()
{
    static const TRecordTable Table{"N18_EMPLOYEE_POSITION", {"ID", "NAME=Name", "IS_ACTIVE=IsActive"}};
    return Table;
}

void LoadWorkplace(TFreeFormObject& Record, const TRecordTable& Table, int ID)
{
    Record.Clear();
    Table.Load(Record, ID);
    Record.SetModified(false);
}

void SaveWorkplace(TFreeFormObject& Record, const TRecordTable& Table, TLock Lock)
{
    if (Record.IsModified())
        ChangeDatabase({Lock}, [&] { Table.Store(Record); });
    Record.SetModified(false);
}

} // namespace

TN18WorkStation::TN18WorkStation()
{
    SetDialogFormCaption("Данни за работно място");
    FWorkStationNumber = GetQueryValue("SELECT MAX(WORKSTATION_NUMBER) FROM N18_WORKSTATION").toInt() + 1;
}

TDialogControls TN18WorkStation::GetDialogControls() const
{
    return {
        {"Name", "Наименование", MaxLength(100)}, {"WorkStationNumber", "Номер"}, {"IsActive", "Активно"}};
}

void TN18WorkStation::Validate()
{
    if (Name().trimmed().isEmpty())
        throw EInvalidProperty("Name", "Въведете наименование на работното място!");
}

void TN18WorkStation::Load(int ID)
{
    LoadWorkplace(*this, WorkStationTable(), ID);
}

void TN18WorkStation::Save()
{
    SaveWorkplace(*this, WorkStationTable(), lkFiscalWorkstations);
}

bool TN18WorkStation::CanDelete(int ID)
{
    return !QueryHasRows("SELECT FIRST 1 ID FROM N18_SALE WHERE WORKSTATION_ID = :ID", {{"ID", ID}});
}

void TN18WorkStation::Delete(int ID)
{
    ChangeDatabase({lkFiscalWorkstations}, [&] {
        if (!CanDelete(ID))
            throw EError("Работното място не може да бъде изтрито!");
        WorkStationTable().Delete(ID);
    });
}

TDialogControls TN18EmployeePosition::GetDialogControls() const
{
    return {{"Name", "Наименование", MaxLength(100)}, {"IsActive", "Активно"}};
}

void TN18EmployeePosition::Validate()
{
    if (Name().trimmed().isEmpty())
        throw EInvalidProperty("Name", "Въведете наименование на длъжността!");
}

void TN18EmployeePosition::Load(int ID)
{
    LoadWorkplace(*this, PositionTable(), ID);
}

void TN18EmployeePosition::Save()
{
    SaveWorkplace(*this, PositionTable(), lkEmployeePositions);
}

bool TN18EmployeePosition::CanDelete(int ID)
{
    return !QueryHasRows("SELECT FIRST 1 ID FROM N18_APP_USER WHERE EMPLOYEE_POSITION_ID = :ID",
                         {{"ID", ID}});
}

void TN18EmployeePosition::Delete(int ID)
{
    ChangeDatabase({lkEmployeePositions}, [&] {
        if (!CanDelete(ID))
            throw EError("Позицията не може да бъде деактивирана!");
        ExecSQL("UPDATE N18_EMPLOYEE_POSITION SET IS_ACTIVE = 'F' WHERE ID = :ID", {{"ID", ID}});
    });
}

TForm* NewN18WorkstationsForm()
{
    const TFreeFormListInfo List{
        .Name = "N18WorkstationNomForm",
        .Caption = "Работни места",
        .Sql = "SELECT ID, NAME, WORKSTATION_NUMBER, IS_ACTIVE FROM N18_WORKSTATION",
        .OrderBy = "ID",
        .Columns = {{"ID", "Код", 8},
                    {"NAME", "Наименование", 40},
                    {"WORKSTATION_NUMBER", "Номер на раб. място", 12},
                    {"IS_ACTIVE", "Активно", 8, CheckBox()}},
        .DeleteQuestion = "Сигурни ли сте, че желаете да деактивирате работното място?",
        .CannotDelete = "Работното място не може да бъде деактивирано!",
    };
    return new TFreeFormList(std::make_unique<TN18WorkStation>(), List);
}

TForm* NewN18EmployeePositionsForm()
{
    const TFreeFormListInfo List{
        .Name = "N18EmployeePositionNomForm",
        .Caption = "Длъжности",
        .Sql = "SELECT ID, NAME, IS_ACTIVE FROM N18_EMPLOYEE_POSITION",
        .OrderBy = "ID",
        .Columns = {{"ID", "Код", 8}, {"NAME", "Наименование", 40}, {"IS_ACTIVE", "Активно", 8, CheckBox()}},
        .DeleteQuestion = "Сигурни ли сте, че желаете да деактивирате длъжността?",
        .CannotDelete = "Длъжността не може да бъде деактивирана!",
    };
    return new TFreeFormList(std::make_unique<TN18EmployeePosition>(), List);
}
