#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/db/Routines.h"
#include "Src/customers/record/VeteranCategory.h"
#include "Src/shared-ui/lists/GridForm.h"

// The groups of veterans, edited in their grid. A row is saved as soon as the user has finished it.
class TVeteranGroupNomForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrGroups,
            {
                {"NAME", "Наименование", 30, Editable()},
                {"DEFAULT_DISCOUNT", "ТО %", 8, "0.##", Editable()},
                {"SKIP_REQ_TICKET_PRINT", "Игнорирай \"Задължително печатане на фиск. бон\"", 26, CheckBox(),
                 Editable()},
                {"NHIF_CATEGORY", "Категория отчет НЗОК", 22, Editable(),
                 PickList({{int(vcVeteran), "1 - ветерани"},
                           {int(vcWarInvalid), "2 - военноинвалиди"},
                           {int(vcWarVictim), "3 - военнопострадали"}})},
            });
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TVeteranGroupNomForm(QWidget* Owner = nullptr);

private:
    TParams StoredFields();
    void SaveRow();
    bool CloseQuery(int& Result) override;

    void acAddExecute() { dgrGroups->AppendRow(); }
    void acEditExecute() { dgrGroups->EditRow(); }
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FRows{{{"ID", TFieldType::Integer},
                     {"NAME", TFieldType::String, 100},
                     {"DEFAULT_DISCOUNT", TFieldType::Float},
                     {"SKIP_REQ_TICKET_PRINT", TFieldType::String, 1},
                     {"NHIF_CATEGORY", TFieldType::Integer}}};
    TParams FLoaded; // the values of the row that is being edited, as they were loaded
};
