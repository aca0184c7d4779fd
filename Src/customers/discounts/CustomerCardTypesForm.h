#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/customers/discounts/CardTypes.h"
#include "Src/shared-ui/lists/GridForm.h"

// The kinds of customer cards, edited in their grid and saved together.
class TCustomerCardTypesForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrCardTypes,
            {{"BARCODE_PREFIX", "Баркод префикс", 18, Editable()},
             {"DISPLAY_NAME", "Наименование", 40, Editable()}});
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TCustomerCardTypesForm(QWidget* Owner = nullptr);

private:
    void CheckPrefix();
    void acAddExecute() { dgrCardTypes->AppendRow(); }
    void acDeleteExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const QList<TCustomerCardType> FLoaded = LoadCardTypes();
    TMemTable FRows{{{"ID", TFieldType::Integer},
                     {"BARCODE_PREFIX", TFieldType::String, 20},
                     {"DISPLAY_NAME", TFieldType::String, 100}}};
};
