#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

struct TDeliveryItem;

// Compares the sale prices of a delivery with those in the other stock, the
// fund's or that for free sale, and with the national register. Free sale
// must not be cheaper than the fund, and nothing dearer than the register.
class TArticleDeliveriesPriceCheckFrm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrPrices,
            {
                {"ID", "Код", 6},
                {"CYR_NAME", "Наименование", 34},
                {"NZOK_CODE", "Код НЗОК", 7},
                {"PARCEL", "Партида", 10},
                {"FREE_SALE_PRICE", "Цена своб. продажба", 10, "0.00"},
                {"NZOK_PRICE", "Цена НЗОК", 8, "0.00"},
                {"DIFF", "Разлика", 8, "0.00"},
                {"DELIVERY_ID", "Доставка", 9},
                {"NSCRLP_PRICE", "НСЦРЛП|Макс.цена", 10, "0.00"},
                {"NSCRLP_PRICE_DIFF", "НСЦРЛП|Разлика", 8, "0.00"},
            });
    ACTION(acClose, "&Затвори", "Esc");

public:
    TArticleDeliveriesPriceCheckFrm(const std::vector<TDeliveryItem>& Lines, bool IsNZOKDelivery,
                                    QWidget* Owner = nullptr);

private:
    void Compare(const TDeliveryItem& Line, bool IsNZOKDelivery);
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FPrices;
};
