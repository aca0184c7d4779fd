#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/ListForm.h"

// The expenses of a period, which begins where the user left it and ends today.
class TExpensesForm : public TListForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    CONTROL(TGrid, dgrExpenses,
            {
                {"EXPENSE_DATE", "Дата", 12},
                {"NAME", "Тип", 28, Count("0 разхода|1 разход")},
                {"AMOUNT", "Сума без ДДС", 13, "0.00", Sum()},
                {"VAT", "ДДС %", 7, "0.##"},
                {"WITH_VAT", "Сума с ДДС", 13, "0.00", Sum()},
                {"REMARK", "Забележка", 40},
            });
    ACTION(acShowPeriod, "Опресняване", "F11");

public:
    TExpensesForm();

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override { return "Сигурни ли сте, че желаете да изтриете този разход?"; }
    void PrintRows() override;

private:
    void acShowPeriodExecute();
};
