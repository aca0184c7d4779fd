#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QComboBox>

// Orders that went to the distributor's server, and what he refused of them.
class TAutoOrdersDenialsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpFrom);
    CONTROL(TDVObjectDateTimePicker, dtpTo, TSince(dtpFrom));
    CONTROL(QComboBox, cbxType);
    CONTROL(TGrid, dgrAutoOrdersDenials,
            {
                {"ORDER_FILE_NAME", "Заявка", 22, Count("0 заявки|1 заявка")},
                {"DENIAL_FILE_NAME", "Отказ", 26},
                {"STATUS_TEXT", "Статус", 40},
                {"DEL_TYPE_NAME", "Тип", 12},
                {"FILE_DATE_TIME", "Дата", 16, "dd.mm.yyyy hh:nn"},
            });
    ACTION(acRefresh, "&Опресни", "F11");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acPreview, "&Разпечатай", "");
    ACTION(acRefreshStatus, "&Статус", "F2");
    ACTION(acRefreshStatusHidden, "", "F5");
    ACTION(acCancel, "&Затвори", "Esc");

public:
    explicit TAutoOrdersDenialsForm(QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acPreview->Execute(); }

private:
    QString CurrentName() const;
    void acRefreshExecute();
    void acDeleteExecute();
    void acPreviewExecute();
    void acRefreshStatusExecute();
    void acRefreshStatusHiddenExecute() { acRefreshStatus->Execute(); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TMemTable FOrders;
};
