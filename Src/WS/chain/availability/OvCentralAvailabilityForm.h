#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

// What each pharmacy of the chain has of one article.
class TOvCentralAvailabilityForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrAvailabilityData,
            {
                {"PHARM_NAME", "Аптека", 28},
                {"PACK_QUANTITY_LEFT1", "Своб. прод.|Нал. кол.", 9, "0.##"},
                {"SALE_PRICE1", "Своб. прод.|Прод. цена", 10, "0.##"},
                {"PACK_QUANTITY_LEFT2", "НЗОК|Нал. кол.", 9, "0.##"},
                {"SALE_PRICE2", "НЗОК|Прод. цена", 10, "0.##"},
                {"PACK_QUANTITY_LEFT3", "Конс.|Нал. кол.", 9, "0.##"},
                {"SALE_PRICE3", "Конс.|Прод. цена", 10, "0.##"},
                {"OBJECT_STATE", "Статус на проверка", 18},
                {"EXPIRY_DATE1", "Своб. прод.|Ср. на годност", 13, Sorted(false)},
                {"EXPIRY_DATE2", "НЗОК|Ср. на годност", 13, Sorted(false)},
                {"EXPIRY_DATE3", "Конс.|Ср. на годност", 13, Sorted(false)},
            });
    ACTION(acClose, "Затвори", "Esc");

public:
    TOvCentralAvailabilityForm(const QString& ArticleName, TMemTable& Rows);

private:
    void acCloseExecute() { CloseWith(mrOk); }
};
