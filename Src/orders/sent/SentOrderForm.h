#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QPlainTextEdit>

// An order that went to the distributor: its lines, and what he refused of them.
class TAutoOrderPreviewForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrAutoOrderFileData,
            {
                {"ARTICLE_ORVEL_ID", "Код Орвел", 12},
                {"NZOK_CODE", "Код по ЗОК", 12},
                {"ARTICLE_CYR_NAME", "Наименование", 60, Count("0 стоки|1 стока")},
                {"QUANTITY", "Количество", 10},
            });
    CONTROL(QPlainTextEdit, memDenials);
    ACTION(acPrintDenials, "&Разпечатай отказите", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TAutoOrderPreviewForm(const QString& OrderName);

private:
    void acPrintDenialsExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FLines;
};
