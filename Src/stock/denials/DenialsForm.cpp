#include "Src/stock/denials/DenialsForm.h"

#include "Platform/forms/FocusMoves.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/Today.h"
#include "Src/stock/Stock.h"

TDenialsForm::TDenialsForm(TDeliveryKind Store, QWidget* Owner)
    : TListForm(Store == dkNZOK ? "Откази - Здравна каса" : "Откази - Свободна продажба", Owner),
      FStore(Store)
{
    setObjectName(Store == dkNZOK ? "DenialsNZOKForm" : "DenialsForm");
    ShowToday({dtpStartDate, dtpEndDate});
    for (QTimeEdit* Time : {dtpStartTime, dtpEndTime})
        Time->setDisplayFormat("HH:mm");
    acEdit->setVisible(false);
    acRefresh->setVisible(false);
    acReload->OnUpdate = [] {};
    dgrDenials->SetSelect(TGrid::ESelect::Rows);

    AboveList = {"от:", dtpStartDate, dtpStartTime, "до:", dtpEndDate, dtpEndTime};
    ListParams = Period();
    ListParams.append({"STORE", StoreID(Store)});
    List(dgrDenials, R"(
        SELECT D.ID, D.ARTICLE_ID, D.DENIED_QUANTITY, D.DENIAL_DATE, D.BUY_PRICE_STAT, A.CYR_NAME, AN.NZOK_CODE, MN.NAME
        FROM DENIAL D
        JOIN ARTICLE A ON A.ID = D.ARTICLE_ID
        JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.FACTOR = 1
        JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        WHERE D.DENIAL_DATE >= :START_DATE AND D.DENIAL_DATE < :END_DATE AND D.DEL_TYPE_ID = :STORE)",
         "D.DENIAL_DATE", {acReload});

    for (QDateTimeEdit* Edit :
         std::initializer_list<QDateTimeEdit*>{dtpStartDate, dtpStartTime, dtpEndDate, dtpEndTime}) {
        Edit->setKeyboardTracking(false);
        connect(Edit, &QDateTimeEdit::dateTimeChanged, this, [this] { Guarded([this] { Reload(); }); });
    }
    // Reads the list anew when the user comes back: meanwhile the tills add denials.
    OnFocusMoved(*this, [this](QWidget* From, QWidget* To) {
        if (isAncestorOf(To) && !isAncestorOf(From) && isVisible())
            Guarded([this] { Reload(); });
    });
}

// The period includes its last minute.
TParams TDenialsForm::Period() const
{
    return {{"START_DATE", QDateTime(dtpStartDate->date(), dtpStartTime->time())},
            {"END_DATE", QDateTime(dtpEndDate->date(), dtpEndTime->time()).addSecs(60)}};
}

void TDenialsForm::Reload()
{
    for (const auto& [Name, Value] : Period())
        Records().SetParam(Name, Value);
    Records().Refresh();
}

void TDenialsForm::acReloadExecute()
{
    dgrDenials->setFocus();
    Reload();
}

int TDenialsForm::EditRecord(int)
{
    int ArticleID = Records().IsEmpty() ? -1 : Records()["ARTICLE_ID"].AsInteger();
    const bool IsNZOK = FStore == dkNZOK;
    if (!SelectArticle(ArticleID, {.NZOKOnly = IsNZOK,
                                   .ActiveNZOKData = IsNZOK,
                                   .Drugs = GeneralOptions->LICENCE_DRUGS().isEmpty() ? EDrugs::NotControlled
                                                                                      : EDrugs::All}))
        return 0;
    LogDenial(ArticleID, FStore, N18Now());
    return GetQueryValue("SELECT MAX(ID) FROM DENIAL WHERE ARTICLE_ID = :ID", {{"ID", ArticleID}}).toInt();
}

void TDenialsForm::DeleteRecord(int ID)
{
    ChangeDatabase({lkDenials}, [ID] { ExecSQL("DELETE FROM DENIAL WHERE ID = :ID", {{"ID", ID}}); });
}

TForm* NewDenialsForm()
{
    return new TDenialsForm(dkFreeSale);
}

TForm* NewDenialsNZOKForm()
{
    return new TDenialsForm(dkNZOK);
}
