#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QComboBox>

// The bulk requests that ended without results. Any workstation completes them here, one at a time.
class TBgMVOOfflineBulkOperationsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpFrom, {}, "dd.MM.yyyy HH:mm");
    CONTROL(TDVObjectDateTimePicker, dtpTo, TSince(dtpFrom), {}, "dd.MM.yyyy HH:mm");
    CONTROL(QComboBox, cbxType);
    CONTROL(TGrid, dgrOperations,
            {
                {"EMVS_OFFLINE_OPERATION_ID", "Номер", 6, Count()},
                {"REGISTER_DATE", "Отложена на", 15, "dd.mm.yyyy hh:nn"},
                {"EMVS_COMMAND_TYPE_ID", "Операция", 15},
                {"DOCUMENT_TYPE_ID", "Документ", 10,
                 PickList({{0, ""}, {1, "Доставка"}, {2, "Продажба"}, {3, "Изписване"}, {4, "Корекция"}})},
                {"DOCUMENT_ID", "Код на документа", 10, Hidden()},
                {"WORKSTATION", "Работно място", 12},
                {"IS_PROCESSED", "Състояние", 18},
                {"PROCESSING_DATE", "Обработена на", 15, "dd.mm.yyyy hh:nn"},
                {"ALERT_COUNT", "Сигнали", 8},
            });
    ACTION(acRefresh, "&Опресняване", "F9");
    ACTION(acPreview, "П&реглед", "");
    ACTION(acSend, "&Изпрати", "F10");
    ACTION(acSendSelected, "&Избраната операция", "F6");
    ACTION(acSendAll, "&Всички", "F7");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TBgMVOOfflineBulkOperationsForm();

protected:
    void OpenRow() override { acPreview->Execute(); }

private:
    void acRefreshExecute();
    void acPreviewExecute();
    void acSendExecute();
    void acSendSelectedExecute() { Send({CurrentID()}); }
    void acSendAllExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    int CurrentID() const { return FOperations->Field("EMVS_OFFLINE_OPERATION_ID").AsInteger(); }
    void Send(const QList<int>& IDs);

    std::unique_ptr<TQuery> FOperations;
};
