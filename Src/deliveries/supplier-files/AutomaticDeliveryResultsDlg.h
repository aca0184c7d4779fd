#pragma once

#include "Platform/data/MemTable.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QLabel>

// What the user should know of a file that has been received.
class TAutomaticDeliveryResultsDlgForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrResults,
            {
                {"ARTICLE_ID", "Код", 5, "0; ; "},
                {"ARTICLE_NAME", "Наименование", 38},
                {"QUANTITY", "Количество", 10, "0.##"},
                {"SUPPLIER_UNIT_PRICE", "Доставна цена", 8, "0.00"},
                {"BUY_PRICE", "Покупна цена", 8, "0.00"},
                {"SALE_PRICE", "Продажна цена", 9, "0.00"},
                {"PARCEL_NO", "Партида", 8},
                {"EXPIRY_DATE", "Срок на годност", 10, "dd.mm.yyyy"},
                {"INFO_TYPE", "Вид на грешката", 44},
            });
    CONTROL(QLabel, lblReason);
    ACTION(acSave, "За&пази", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TAutomaticDeliveryResultsDlgForm(const std::vector<TInfoItem>& Infos, QWidget* Owner = nullptr);

private:
    void acSaveExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    TMemTable FResults;
};

void ShowImportResults(const std::vector<TInfoItem>& Infos); // says so when there are none
