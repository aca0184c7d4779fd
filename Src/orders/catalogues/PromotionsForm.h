#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/orders/catalogues/Promoted.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QLabel>
#include <QTimer>

// Goods that a supplier promotes, or delivers again after he had refused them. The user marks what he wants
// and types how much; whatever is marked when the window closes is ordered.
class TPromotionsForm : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrArticles);
    CONTROL(QLabel, lblPromoInfo);
    ACTION(acCheckAll, "Маркирай всички", "");
    ACTION(acUncheckAll, "&Размаркирай всички", "");
    ACTION(acClose, "&Затвори", "Esc");

    TPromotionsForm(const TPromotedChoice& Choice, std::vector<TPromoted> Goods, QWidget* Owner = nullptr);

    std::vector<TWanted> Marked();

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void MarkAll(bool Is);
    void ShowPromotion();
    void acCheckAllExecute() { MarkAll(true); }
    void acUncheckAllExecute() { MarkAll(false); }
    void acCloseExecute();

    TObjectList<TPromoted> FGoods;
    TObjectView FView;
    QTimer FTextTimer;
};
