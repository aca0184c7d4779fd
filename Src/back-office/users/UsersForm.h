#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/ListForm.h"

// All users and groups.
class TUsersForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrUsers,
            {
                {"NAME", "Име", 28},
                {"KIND", "Вид", 12},
                {"GROUP_NAME", "В група", 20},
                {"FULL_NAME", "Трите имена", 28},
                {"USER_UIN", "УИН", 13},
            });
    ACTION(acAddGroup, "Нова &група", "Shift+F5");
    ACTION(acRights, "Пр&ава", "F7");

public:
    TUsersForm();

protected:
    int EditRecord(int ID) override { return EditUser(ID, false); }
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;

private:
    int EditUser(int ID, bool AsGroup);

    void acAddGroupExecute() { ShowRecord(EditUser(-1, true)); }
    void acRightsExecute();
};
