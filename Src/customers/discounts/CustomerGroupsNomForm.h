#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/ListForm.h"

// The groups of customers. A group has a name, and discounts where the pharmacy prices by group.
class TCustomerGroupsNomForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrCustomerGroups, {{"NAME", "Наименование", 50}});
    ACTION(acArticles, "С&токи", "");

public:
    explicit TCustomerGroupsNomForm(QWidget* Owner = nullptr);

signals:
    void GroupsChanged();

private:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override
    {
        return "Сигурни ли сте, че желаете да изтриете клиентската група?";
    }
    void acArticlesExecute();
};
