#pragma once

#include "Src/orders/chain/SiteStock.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QComboBox>

// The goods that are ordered from each site of the chain. Its order is sent from here.
class TChainOrderPharmQuantitiesForm : public TGridForm {
    Q_OBJECT
    CONTROL(QComboBox, cbxPharmacies);
    CONTROL(TGrid, dgrQuantities,
            {
                {"ARTICLE_ID", "Код", 8},
                {"ARTICLE_NAME", "Наименование", 40},
                {"ARTICLE_NZOK_CODE", "НЗОК код", 9},
                {"QUANTITY_ORDERED_PACKS", "Поръчано", 9, "0.##"},
                {"QUANTITY_LEFT_PACKS", "Налично", 9, "0.##"},
                {"MIN_EXPIRY_DATE", "Ср. на годност", 13, "dd.mm.yyyy"},
                {"QUANTITY_SOLD_PACKS", "Продадено", 10, "0.##"},
            });
    ACTION(acEditOrderedQuantities, "&Редактирай поръчаното количество", "F6");
    ACTION(acSend, "&Изпрати", "Ctrl+Return");
    ACTION(acClose, "&Затвори", "Esc");

public:
    // Edit changes how much of an article is ordered. Send answers whether the site has got its order.
    TChainOrderPharmQuantitiesForm(TChainStock& Chain, std::function<void(int ArticleID)> Edit,
                                   std::function<bool(int PharmID)> Send, QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acEditOrderedQuantities->Execute(); }

private:
    bool ShowPharmacies(); // false when nothing is ordered from any site
    void ShowGoods();
    void acEditOrderedQuantitiesExecute();
    void acSendExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TChainStock& FChain;
    const std::function<void(int)> FEdit;
    const std::function<bool(int)> FSend;
    std::unique_ptr<TQuery> FGoods;
};
