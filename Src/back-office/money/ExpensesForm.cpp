#include "Src/back-office/money/ExpensesForm.h"

#include "Platform/db/Query.h"
#include "Platform/settings/Settings.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/money/Expense.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

TExpensesForm::TExpensesForm() : TListForm("Разходи")
{
    dtpStartDate->setDate(N18Date().addMonths(-1));
    dtpEndDate->setDate(N18Date());
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        dtpStartDate->setDate(R.Read("StartDate", dtpStartDate->date()));
    };
    FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("StartDate", dtpStartDate->date()); };
    acRefresh->setVisible(false); // acShowPeriod does the same
    AboveList = {"от:", dtpStartDate, "до:", dtpEndDate, acShowPeriod};
    List(dgrExpenses,
         R"(SELECT E.*, T.NAME, CAST(E.AMOUNT * (1 + E.VAT / 100) AS NUMERIC(18,2)) WITH_VAT
            FROM EXPENSE E
            JOIN EXPENSE_TYPE T ON T.ID = E.EXPENSE_TYPE_ID
            WHERE E.EXPENSE_DATE BETWEEN :START_DATE AND :END_DATE)",
         "E.EXPENSE_DATE");
    dgrExpenses->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrExpenses->addActions({acAdd, acEdit, acDelete, acPrint, acClose});
    acShowPeriodExecute();
}

void TExpensesForm::acShowPeriodExecute()
{
    Records().SetParam("START_DATE", dtpStartDate->date());
    Records().SetParam("END_DATE", dtpEndDate->date());
    Records().Refresh();
}

// The period grows so that the expense stays in sight.
int TExpensesForm::EditRecord(int ID)
{
    TExpense Expense;
    if (ID > 0)
        Expense.Load(ID);
    if (!Expense.ExecuteAndSave(this))
        return 0;
    dtpStartDate->setDate(std::min(dtpStartDate->date(), Expense.EXPENSE_DATE()));
    dtpEndDate->setDate(std::max(dtpEndDate->date(), Expense.EXPENSE_DATE()));
    acShowPeriodExecute();
    return Expense.ID();
}

void TExpensesForm::DeleteRecord(int ID)
{
    TExpense().Delete(ID);
}

void TExpensesForm::PrintRows()
{
    TNomenclatureReportContext Shown(TNomenclatureReportContext::Expenses, ServedGrid());
    Shown.StartDate = Records().Param("START_DATE").toDate();
    Shown.EndDate = Records().Param("END_DATE").toDate();
    PreviewReport("Списък на видимите разходи", &Shown);
}

TForm* NewExpensesForm()
{
    return new TExpensesForm;
}
