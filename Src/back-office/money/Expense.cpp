#include "Src/back-office/money/Expense.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/Messages.h"

namespace {

const TRecordTable ExpenseTable{"EXPENSE",
                                {"ID", "EXPENSE_TYPE_ID", "EXPENSE_DATE", "AMOUNT", "VAT", "REMARK"}};

// A type with subtypes only sums them up.
TKeyItems TypesWithoutSubtypes()
{
    return FillKeyedListsFromQuery(R"(SELECT T.ID, T.NAME
                                      FROM EXPENSE_TYPE T
                                      WHERE NOT EXISTS (SELECT 1 FROM EXPENSE_TYPE WHERE PARENT_ID = T.ID)
                                      ORDER BY T.NAME)",
                                   "ID", "NAME");
}

} // namespace

TExpense::TExpense()
{
    SetDialogFormCaption("Данни за разхода");
    if (const TKeyItems Types = TypesWithoutSubtypes(); !Types.empty())
        SetEXPENSE_TYPE_ID(Types.front().Key);
}

TDialogControls TExpense::GetDialogControls() const
{
    return {
        {"EXPENSE_DATE", "Дата:"},
        {"EXPENSE_TYPE_ID", "Тип:", TypesWithoutSubtypes()},
        {"AMOUNT", "Сума без ДДС:", "0.00"},
        {"VAT", "ДДС [%]:", "0.00"},
        {"AmountWithVAT", "Сума с ДДС:", "#,##0.00", AsLabel()},
        {"REMARK", "Забележка:", MaxLength(ExpenseTable.TextLength("REMARK"))},
    };
}

void TExpense::Validate()
{
    if (!EXPENSE_DATE().isValid())
        throw EInvalidProperty("EXPENSE_DATE", "Въведете дата на разхода!");
    if (EXPENSE_TYPE_ID() < 0)
        throw EInvalidProperty("EXPENSE_TYPE_ID",
                               "Изберете тип на разхода. Типовете се въвеждат в Настройки > "
                               "Номенклатури > Типове разходи.");
    if (AMOUNT() == 0)
        throw EInvalidProperty("AMOUNT",
                               "Не е въведена сума на разхода!\r\nВъведете сума за разхода различна от 0.");
    if (VAT() < 0 || VAT() > 100)
        throw EInvalidProperty("VAT", "ДДС трябва да е от 0 до 100 %.");
    if (AMOUNT() < 0)
        ShowInfo("Въведената от вас сума за разхода е отрицателна. Този разход ще бъде отразен като приход.");
}

void TExpense::Load(int ID)
{
    if (!ExpenseTable.Load(*this, ID))
        throw EError("Разходът вече е изтрит от друго работно място.");
}

void TExpense::Save()
{
    ChangeDatabase({}, [this] { ExpenseTable.Store(*this); });
}

void TExpense::Delete(int ID)
{
    ChangeDatabase({}, [ID] { ExpenseTable.Delete(ID); });
}
