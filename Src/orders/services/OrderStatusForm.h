#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QComboBox>

// Orders that went to ordering services, with the invoices
// that have come for them. From here the goods are received.
class TWSOrderStatusForm : public TGridForm {
    Q_OBJECT
    CONTROL(QComboBox, cbxSupplier);
    CONTROL(TDVObjectDateTimePicker, dtpFrom);
    CONTROL(TDVObjectDateTimePicker, dtpTo, TSince(dtpFrom));
    CONTROL(TGrid, dgrOrders,
            {
                {"ID", "Номер", 7, Count("0 заявки|1 заявка")},
                {"DOCUMENT_DATE", "Дата", 15, "dd.mm.yyyy hh:nn"},
                {"DELIVERY_TYPE_NAME", "Тип", 16},
                {"SUPPLIER_DOC_NO", "Доставчик|Номер ф-ра", 12},
                {"SUPPLIER_DOC_DATE", "Доставчик|Дата ф-ра", 11, "dd.mm.yyyy"},
                {"DISCOUNT_AMOUNT", "Доставчик|ТО ст-ст", 10, "0.00"},
                {"NET_AMOUNT_NO_VAT", "Доставчик|Общо без ДДС", 13, "0.00"},
                {"VAT_AMOUNT", "Доставчик|ДДС ст-ст", 10, "0.00"},
                {"NET_AMOUNT", "Доставчик|Общо", 10, "0.00", Sum("0.00")},
                {"HAS_DELIVERY_DOCUMENT", "Заведена", 8, CheckBox()},
            });
    ACTION(acRefresh, "&Опресни", "F11");
    ACTION(acAutoDelivery, "Завеждане", "");
    ACTION(acClose, "Затвори", "Esc");

public:
    explicit TWSOrderStatusForm(int SupplierID = -1, QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acAutoDelivery->Execute(); }

private:
    int SupplierID() const { return cbxSupplier->currentData().toInt(); }
    void FetchDeliveryNotes() const;
    void List();
    void acRefreshExecute();
    void acAutoDeliveryExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FOrders;
};
