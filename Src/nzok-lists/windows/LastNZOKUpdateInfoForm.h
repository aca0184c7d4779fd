#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/lists/GridForm.h"

// Shows which lists of the fund the database holds, since
// when, and for which diseases the fund pays a medicine.
class TLastNZOKUpdateInfoForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrDrugDisease,
            {
                {"ARTICLE_NAME", "Наименование (лат.)", 34, SortedBy("A.NAME")},
                {"ARTICLE_CYR_NAME", "Наименование", 34, SortedBy("A.CYR_NAME")},
                {"NZOK_CODE", "НЗОК код", 9, SortedBy("AN.NZOK_CODE")},
                {"MKB", "МКБ", 8, SortedBy("DD.MKB")},
            });
    ACTION(acEditArticle, "&Стока", "");
    ACTION(acShowReadmeDoc, "&Доп. информация", "");
    ACTION(acNZOKChangedCodes, "&Променени кодове", "");
    ACTION(acNZOKHistoryManager, "&История", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TLastNZOKUpdateInfoForm(QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acEditArticle->Execute(); }
    void DatabaseChanged() override { FLinks->Refresh(); }

private:
    void acEditArticleExecute();
    void acShowReadmeDocExecute();
    void acNZOKChangedCodesExecute();
    void acNZOKHistoryManagerExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const std::unique_ptr<TQuery> FLinks;
};
