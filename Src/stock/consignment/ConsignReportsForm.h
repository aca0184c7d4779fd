#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/db/Query.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/GridForm.h"

// The consignment reports for one supplier in a period. New ones are made here.
class TConsignReportsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpFrom, {}, "dd.MM.yyyy HH:mm");
    CONTROL(TDVObjectDateTimePicker, dtpTo, TSince(dtpFrom), {}, "dd.MM.yyyy HH:mm");
    CONTROL(TGrid, dgrReports,
            {
                {"REPORT_DATE", "Дата на отчитане", 19},
                {"BEGIN_DATE", "Начална дата", 13, "dd.mm.yyyy"},
                {"END_DATE", "Крайна дата", 13, "dd.mm.yyyy"},
                {"TOTAL_BUY_PRICE", "Стойност", 16, "0.00", Sum(R"(0.00 "лв.")")},
            });
    ACTION(acAdd, "&Отчитане", "F5");
    ACTION(acRefresh, "Опресняване", "F11");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TConsignReportsForm(int SupplierID, QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acPrint->Execute(); }
    void PrintRows() override;

private:
    void acAddExecute();
    void acRefreshExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FSupplierID;
    const std::unique_ptr<TQuery> FReports;
};
