#pragma once

#include "Src/orders/chain/SiteStock.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QLabel>

// How much of an article is to come from each site that has some.
class TChainOrderQuantitiesForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrQuantities,
            {
                {"PHARM_NAME", "Обект", 36},
                {"QUANTITY_LEFT_PACKS", "Налично", 9, "0.##"},
                {"MIN_EXPIRY_DATE", "Ср. на годност", 13, "dd.mm.yyyy"},
                {"QUANTITY_SOLD_PACKS", "Продадено", 10, "0.##"},
                {"QUANTITY_ORDERED_PACKS", "Поръчано", 10, "0.##", Editable(),
                 Coloured(QColor(255, 255, 225)), Sum("0")},
            });
    CONTROL(QLabel, lblQuantityLeft);
    ACTION(acAutoDistribute, "&Разпредели", "Ctrl+M");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TChainOrderQuantitiesForm(const TOrderLine& Line, TDeliveryKind Store, TSiteStocks& Stocks,
                              QWidget* Owner = nullptr);

private:
    void acAutoDistributeExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const int FWanted;
    TSiteStocks& FStocks;
};

int PacksWanted(const TOrderLine& Line);

// Lets the user say how much of the line comes from which site, or distributes the quantity by itself. True
// when the result was saved.
bool ExecuteChainOrderQuantities(const TOrderLine& Line, TDeliveryKind Store, TChainStock& Chain,
                                 bool IsAutomatic, QWidget* Owner = nullptr);
