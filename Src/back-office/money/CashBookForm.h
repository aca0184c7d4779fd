#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

// One day of the cash book: what was in the till, what came in beside what went out, and what is left.
// Looking at a day records its balance for the days after it.
class TCashBookForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(TGrid, dbgPrihodRazhod,
            {
                {"DATE", "Дата", 10},
                {"PKO_CODE", "Приход|Документ", 17},
                {"INCOME_TOTAL", "Приход|Сума", 10, "0.00"},
                {"NAME", "Приход|От кого", 15},
                {"INCOME_TYPE", "Приход|Основание", 17},
                {"RKO_CODE", "Разход|Документ", 8},
                {"AMOUNT_PAID", "Разход|Сума", 9, "0.00"},
                {"EXPENSE_NAME", "Разход|Основание", 17, FooterText("Крайно салдо:")},
                {"USER_NAME", "Разход|Платил", 13},
            });
    ACTION(acRefresh, "Опресняване", "F11");
    ACTION(acPrint, "&Печат", "Ctrl+P");
    ACTION(acExport, "Експорт XLS", "Ctrl+E");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TCashBookForm();

    QDate StartDate;
    Currency SaldoInit, TotalIncome, TotalExpense;
    Currency SaldoFinal() const { return SaldoInit + TotalIncome - TotalExpense; }

protected:
    void DoAfterShow() override;

private:
    bool ReadDay(); // false when no cash moved

    void acRefreshExecute();
    void acPrintExecute();
    void acExportExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable mtbPrihodRazhod;
};
