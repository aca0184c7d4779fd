#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/customers/discounts/TierDiscounts.h"
#include "Src/shared-ui/lists/GridForm.h"

// The customers who have reached a tier. The user can
// correct the list. Confirming gives them their discounts.
class TClientsPromotionsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrClients,
            {
                {"NAME", "Име на клиента", 36, Count("Общо клиенти: 0")},
                {"VISITS", "Посещения", 11},
                {"TURNOVER", "Оборот", 24, "0.00", Sum("\"Общ оборот: \"0.00\" лв.\"")},
                {"DISCOUNT", "Отстъпка %", 11, "0.00", Editable()},
                {"EGN", "ЕГН", 12},
                {"TEL", "Телефон", 14},
            });
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acClose, "&Отказ", "Esc");

public:
    TClientsPromotionsForm(const TTierPromotion& Promotion, QWidget* Owner);

private:
    bool BackUp(); // false when it failed and the user doesn't want to go on without it
    void acEditExecute() { dgrClients->EditRow(); }
    void acDeleteExecute() { FRows.Delete(); }
    void acOKExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const bool FIsNZOK;
    TMemTable FRows{{{"ID", TFieldType::Integer},
                     {"NAME"},
                     {"VISITS", TFieldType::Integer},
                     {"TURNOVER", TFieldType::Currency},
                     {"DISCOUNT", TFieldType::Currency},
                     {"TEL"},
                     {"EGN"}}};
};
