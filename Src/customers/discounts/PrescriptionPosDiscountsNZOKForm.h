#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/GridForm.h"

// The discount that each of the fund's articles gets on prescriptions, and the prices that follow from it. A
// typed discount is saved at once.
class TPrescriptionPosDiscountsNZOKForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrArticles,
            {
                {"NZOK_CODE", "НЗОК код", 7},
                {"CYR_NAME", "Наименование", 34},
                {"MAX_PRICE", "Ед. цена НЗОК|Макс. цена", 7, "0.00"},
                {"MAX_PRICE_WITH_DISCOUNT", "Ед. цена НЗОК|Макс. цена с ТО", 8, "0.00"},
                {"PATIENT_PRICE", "Пациент|Ед. цена", 7, "0.00"},
                {"PATIENT_PRICE_WITH_DISCOUNT", "Пациент|Ед. цена с ТО", 7, "0.00"},
                {"REIMB_PRICE", "Реимб.", 7, "0.00"},
                {"LAST_BUY_PRICE", "Посл.пок. цена", 9, "0.00"},
                {"IS_FULLY_PAID", "Заплаща се напълно от НЗОК", 11, CheckBox()},
                {"DEFAULT_DISCOUNT_NZOK", "ТО %", 7, "0.00", Editable()},
            });
    ACTION(acRefresh, "&Опресняване", "F11");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TPrescriptionPosDiscountsNZOKForm(QWidget* Owner = nullptr);

private:
    void SaveDiscount();
    void PrintRows() override;
    bool CloseQuery(int& Result) override;
    void acRefreshExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FRows{{{"ID", TFieldType::Integer},
                     {"NZOK_CODE"},
                     {"CYR_NAME"},
                     {"MAX_PRICE", TFieldType::Currency},
                     {"MAX_PRICE_WITH_DISCOUNT", TFieldType::Currency},
                     {"PATIENT_PRICE", TFieldType::Currency},
                     {"PATIENT_PRICE_WITH_DISCOUNT", TFieldType::Currency},
                     {"REIMB_PRICE", TFieldType::Currency},
                     {"LAST_BUY_PRICE", TFieldType::Currency},
                     {"IS_FULLY_PAID"},
                     {"DEFAULT_DISCOUNT_NZOK", TFieldType::Float}}};
};
