#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TArticleCount;

// The lots of one article, in which the user types how much he has found of each, and on which shelf.
// Confirming saves. When that fails, the window stays with all that was typed.
class TInvProtocolEditForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrLots,
            {
                {"DELIVERY_TYPE_ID", "Тип", 11, PickList({{1, "Свободна"}, {2, "НЗОК"}, {3, "Консигнация"}})},
                {"PARCEL_NO", "Партида", 11},
                {"EXPIRY_DATE", "Срок на годност", 10},
                {"SUPPLIER_NAME", "Доставчик", 22},
                {"SHELF_ID", "Рафт", 9, Editable()},
                {"BUY_PRICE_VIS", "Доставна цена", 9, "0.00"},
                {"SALE_PRICE", "Продажна цена", 9, "0.00"},
                {"MEASURE_NAME", "Мярка", 10},
                {"QUANTITY_LEFT_VIS", "Налично", 9, SortedBy("QUANTITY_LEFT"), Aligned(Qt::AlignRight)},
                {"QUANTITY_FOUND_VIS", "Намерено", 10, SortedBy("QUANTITY_FOUND"), Aligned(Qt::AlignRight),
                 Editable(), Optional(false)},
            });
    ACTION(acNextMeasure, "Следваща &мярка F12", "F12");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TInvProtocolEditForm(TArticleCount& Count, const QString& ArticleName, QWidget* Owner);
    bool Execute() { return ShowModal() == mrOk; }

protected:
    void DoAfterShow() override;
    void DatabaseChanged() override;
    bool CloseQuery(int& Result) override;

private:
    void acNextMeasureExecute();
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
    bool TellWhenOver();

    TArticleCount& FCount;
    bool FIsOver = false;
};
