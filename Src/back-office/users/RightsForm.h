#pragma once

#include "Platform/db/Query.h"
#include "Platform/grid/Grid.h"
#include "Src/back-office/users/AppUser.h"
#include "Src/shared-ui/lists/GridForm.h"

// All rights as a tree, with what one user or group is told about each and whether he holds it in the end.
// Each change is in the database at once, and holds from the user's next document on.
class TRightsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrRights,
            {
                {"NAME", "Право", 62, Sorted(false)},
                {"IS_GRANTED", "Собствено", 11, PickList({{"T", "дадено"}, {"F", "отнето"}}), Sorted(false)},
                {"FIRST_DAY", "Срок|От", 11, Sorted(false)},
                {"LAST_DAY", "Срок|До", 11, Sorted(false)},
                {"ID", "В сила", 7, Aligned(Qt::AlignHCenter), Sorted(false), Filtered(false)},
            });
    ACTION(acGrant, "&Дай", "F5");
    ACTION(acDeny, "&Отнеми", "F8");
    ACTION(acInherit, "&Както в групата", "F7");
    ACTION(acEdit, "&Срок", "F6");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TRightsForm(int UserID, QWidget* Owner);

protected:
    void OpenRow() override { acEdit->Execute(); }

private:
    void Change(const std::function<bool(TGrant& Grant)>& Edit);
    void SetState(TGrant::EState State);

    void acGrantExecute() { SetState(TGrant::Granted); }
    void acDenyExecute() { SetState(TGrant::Denied); }
    void acInheritExecute() { SetState(TGrant::Inherited); }
    void acEditExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FUserID;
    QSet<int> FHeld;
    const std::unique_ptr<TQuery> FRights;
};
