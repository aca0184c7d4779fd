#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

// How much of what the distributor has sold to the pharmacy was ordered over the internet. Each question adds
// a row, so that periods can be compared.
class TAutoOrderReportForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStart);
    CONTROL(TDVObjectDateTimePicker, dtpEnd, TSince(dtpStart));
    CONTROL(TGrid, dgrShares,
            {
                {"PERIOD", "Период", 18},
                {"TOTAL", "Бруто Оборот", 16, "#,#0.00"},
                {"ORDERED", "По е-път", 16, "#,#0.00"},
                {"SHARE", "% по е-път", 12, "0.0 %"},
            });
    ACTION(acCheck, "Проверка", "Ctrl+Return");
    ACTION(acClose, "Изход", "Esc");

public:
    TAutoOrderReportForm();

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void acCheckExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FShares;
};
