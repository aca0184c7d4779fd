#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TConsignReversion;

// Asks for the delivery of which goods go back.
class TConsignReversionParamDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVText, edDelivery);
    CONTROL(TDVText, edRemark);
    ACTION(acSelectDelivery, "&Избор на доставка F1", "F1");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TConsignReversionParamDialogForm();
    bool Execute(TConsignReversion& Return); // fills the document with the lines of that delivery

private:
    void FindDelivery();
    void acSelectDeliveryExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    int FDeliveryID = -1;
    QString FFoundBy; // the text by which the delivery was found
};

// The lots of the delivery, for the user to type what goes back. Finishing saves; where that fails, the
// window stays with all that was typed.
class TConsignReversionEditForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrItems,
            {
                {"ARTICLE_ID", "Код", 7},
                {"ARTICLE_NAME", "Наименование", 36},
                {"PARCEL_NO", "Партида", 12},
                {"MEASURE_NAME", "Мярка", 10},
                {"QUANTITY_STRING", "Количество", 11, Aligned(Qt::AlignRight), Sorted(false)},
                {"QUANTITY_LEFT_STRING", "Остатък", 10, Aligned(Qt::AlignRight), Sorted(false)},
                {"DELTA_QUANTITY_STRING", "Върнато", 10, Aligned(Qt::AlignRight), Sorted(false), Editable(),
                 Optional(false)},
            });
    ACTION(acCancelWholeInvoice, "&Анулирай", "");
    ACTION(acScreen, "&На екран", "");
    ACTION(acFinish, "&Приключи", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TConsignReversionEditForm(TConsignReversion& Return);

protected:
    bool CloseQuery(int& Result) override;
    void DoAfterShow() override;

private:
    void acCancelWholeInvoiceExecute();
    void acScreenExecute();
    void acFinishExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TConsignReversion& FReturn;
};
