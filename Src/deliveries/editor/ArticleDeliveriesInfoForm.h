#pragma once

#include "Library/Controls/DVEdit.h"
#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// The last lots of an article, to compare with the one that is being entered.
class TArticleDeliveriesInfoForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVEdit, edLastXDeliveries, etInteger);
    CONTROL(TGrid, dgrDeliveries,
            {
                {"ADOCUMENT_NO", "Доставка|Номер", 7},
                {"ADEL_DATE", "Доставка|Дата", 10, "dd.mm.yyyy"},
                {"APARCEL_NO", "Партида|Номер", 10},
                {"APARCEL_EXPIRY_DATE", "Партида|Срок на годност", 10, "dd.mm.yyyy"},
                {"ADEL_ITEM_M_QNT", "Количество|Доставено", 10, "0.##"},
                {"ADEL_ITEM_M_QNT_LEFT", "Количество|Налично", 8, "0.##"},
                {"AMEASURE_NAME", "Количество|Мярка", 9},
                {"ASUPPLIER_UNIT_PRICE", "Цени|ЦТЕ", 7, "0.00"},
                {"ABUY_PRICE", "Цени|Пок.цена", 9, "0.00"},
                {"ASALE_PRICE", "Цени|Прод.цена", 10, "0.00"},
                {"ASUPPLIER_NAME", "Доставчик", 22},
            });
    ACTION(acClose, "&Затвори", "Esc");

public:
    // Leaves out the lots of the delivery that is being entered.
    TArticleDeliveriesInfoForm(int ArticleID, int DeliveryID, int DeliveryType, QWidget* Owner = nullptr);

private:
    void ShowLast(int Count);
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FLots;
};
