#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QSpinBox>

// What other pharmacies of the chain have sent here of late. Each transfer has become a delivery, which opens
// from its row.
class TCentralTransferInfoForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrCentralTransferInfo,
            {
                {"EVENT_DATE", "Дата и час", 16, "dd.mm.yyyy hh:nn"},
                {"PHARM_NAME", "Аптека", 32},
                {"DOCUMENT_NO", "Доставка|Номер", 9},
                {"DEL_DATE", "Доставка|Дата", 11, "dd.mm.yyyy"},
                {"DEL_TYPE_NAME", "Доставка|Тип", 16},
                {"TOTAL_BUY_PRICE", "Доставка|Сума за плащане", 14, "0.00"},
            });
    CONTROL(QSpinBox, edShowLastXEvents);
    ACTION(acPreview, "&Преглед", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TCentralTransferInfoForm(QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acPreview->Execute(); }

private:
    void ShowLast(int Count);
    void acPreviewExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    const std::unique_ptr<TQuery> FTransfers;
};
