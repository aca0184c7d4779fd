#pragma once

#include "Platform/data/MemTable.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/WS/chain/service/PharmacyOrders.h"

// What another pharmacy orders from this one, the chain's central store: how much of each article it gets, or
// a refusal. It closes with OK when the goods are to be sent.
class TPharmacyOrderForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrItems,
            {
                {"IS_MARKED", "Отпусни", 7, CheckBox(), Editable()},
                {"ARTICLE_ID", "Код", 7},
                {"ARTICLE_NAME", "Наименование", 36},
                {"ORDERED_PACK_QUANTITY", "Заявено кол.|Опак.", 9, Aligned(Qt::AlignRight)},
                {"ORDERED_QUANTITY", "Заявено кол.|Tabl", 9},
                {"PACK_QUANTITY_LEFT", "Нал. кол.|Опак.", 9, Aligned(Qt::AlignRight)},
                {"QUANTITY_LEFT", "Нал. кол.|Tabl", 9},
                {"GIVEN_PACK_QUANTITY", "Отп. кол.|Опак.", 9, Editable(), Aligned(Qt::AlignRight),
                 Coloured(QColor(255, 255, 225))},
                {"GIVEN_QUANTITY", "Отп. кол.|Tabl", 9, Editable(), Coloured(QColor(255, 255, 225))},
            });
    ACTION(acSelectAll, "&Маркирай всички", "");
    ACTION(acDeselectAll, "&Размаркирай всички", "");
    ACTION(acReject, "&Откажи", "");
    ACTION(acOk, "Към &трансфер", "Ctrl+Return");
    ACTION(acCancel, "&Затвори", "Esc");

public:
    explicit TPharmacyOrderForm(const TCentralStorePharmacyOrder& Order);

    QList<TPharmacyOrderInvCorInfo::TItem> Granted() const;

protected:
    void DoAfterShow() override;

private:
    bool IsOpen() const { return FOrder.OrderStatusID <= 1; }
    void LoadItems();
    void FieldEntered(int Field);
    void Give(int Quantity); // of the current line, as far as there is enough
    void GiveAll(bool Wanted);
    void PaintItem(TGridCell& Cell) const;
    void acSelectAllExecute() { GiveAll(true); }
    void acDeselectAllExecute() { GiveAll(false); }
    void acRejectExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const TCentralStorePharmacyOrder FOrder;
    TMemTable FItems;
    QHash<int, TArticleMeasures> FMeasures; // by article
    bool FIsGiving = false;
};
