#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/db/Routines.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/GridForm.h"

// The discounts that one group of customers has on single articles. Every change is saved at once.
class TCustomerGroupArticlesForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrArticles,
            {
                {"ARTICLE_ID", "Код", 8},
                {"ARTICLE_NAME", "Наименование", 42},
                {"DISCOUNT", "ТО %", 9, "00.## \"%\"", Editable()},
                {"GROUP_NAME", "Група", 22},
                {"PRODUCER_NAME", "Производител", 22},
            });
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acAddGroup, "За &група или производител", "Ctrl+F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TCustomerGroupArticlesForm(int CustomerGroupID, const QString& GroupName, QWidget* Owner);

private:
    void LoadRows(int OnArticleID);
    void Change(const QString& Sql, TParams Params); // adds the parameter :CUSTOMER_GROUP
    void acAddExecute();
    void acAddGroupExecute();
    void acDeleteExecute();
    void acCloseExecute();

    const int FGroupID;
    TMemTable FRows{{{"ARTICLE_ID", TFieldType::Integer},
                     {"ARTICLE_NAME"},
                     {"DISCOUNT", TFieldType::Float},
                     {"GROUP_NAME"},
                     {"PRODUCER_NAME"}}};
};
