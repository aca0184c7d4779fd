#include "Src/back-office/users/RightsForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/shared-ui/forms/ActionStates.h"

TRightsForm::TRightsForm(int UserID, QWidget* Owner)
    : TGridForm("Права: " + GetUserName(UserID), Owner),
      FUserID(UserID),
      FHeld(RightsOf(UserID)),
      FRights(OpenQuery(R"(WITH RECURSIVE TREE AS (
                               SELECT ID, NAME, 0 DEPTH, CAST(LPAD(ID, 7) AS VARCHAR(200) CHARACTER SET ASCII) PLACE
                               FROM OBJECT
                               WHERE PARENT_ID IS NULL
                               UNION ALL
                               SELECT O.ID, O.NAME, T.DEPTH + 1, T.PLACE || LPAD(O.ID, 7)
                               FROM TREE T
                               JOIN OBJECT O ON O.PARENT_ID = T.ID)
                           SELECT T.ID, T.NAME, T.DEPTH, L.IS_GRANTED, CAST(L.PERIOD_START AS DATE) FIRST_DAY,
                                  CAST(DATEADD(-1 SECOND TO L.PERIOD_END) AS DATE) LAST_DAY
                           FROM TREE T
                           LEFT JOIN LICENCE L ON L.OBJECT_ID = T.ID AND L.USER_ID = :USER_ID
                           ORDER BY T.PLACE)",
                        {{"USER_ID", UserID}}))
{
    FRights->KeyFields = "ID";
    dgrRights->OnCell = [this](TGridCell& Cell) {
        const bool IsHeld = FHeld.contains(Cell["ID"].toInt());
        if (Cell.Is("NAME"))
            Cell.Text.prepend(QString(Cell["DEPTH"].toInt() * 5, ' '));
        if (Cell.Is("ID"))
            Cell.Text = IsHeld ? "да" : "не";
        if (!IsHeld)
            Cell.Colour = Qt::gray;
    };
    dgrRights->SetDataSet(FRights.get());
    ServeGrid(dgrRights);
    EnableWhen({acGrant, acDeny, acInherit, acEdit}, [this] { return !FRights->IsEmpty(); });
    Lay({{Toolbar({acGrant, acDeny, acInherit, acEdit, nullptr, acPrint})}, {dgrRights}, {acClose}});
    dgrRights->setFocus();
    FitToColumns();
}

void TRightsForm::Change(const std::function<bool(TGrant& Grant)>& Edit)
{
    TGrant Grant;
    Grant.LoadFor(FUserID, FRights->Field("ID").AsInteger());
    if (!Edit(Grant))
        return;
    Grant.Save();
    FHeld = RightsOf(FUserID);
    FRights->Refresh();
}

void TRightsForm::SetState(TGrant::EState State)
{
    Change([State](TGrant& Grant) {
        Grant.SetState(State);
        Grant.SetHasPeriod(false);
        return true;
    });
    if (FRights->Row() + 1 < FRights->RowCount())
        FRights->Next();
}

void TRightsForm::acEditExecute()
{
    Change([this](TGrant& Grant) {
        Grant.SetDialogFormCaption(FRights->Field("NAME").AsString());
        return Grant.Execute(this);
    });
}
