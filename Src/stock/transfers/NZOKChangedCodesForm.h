#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/stock/transfers/ChangedCodes.h"

#include <QCheckBox>

// Moves stock under codes that the fund has dropped to the articles with the new codes.
class TNZOKChangedCodesForm : public TGridForm {
    Q_OBJECT
    CONTROL(QCheckBox, cbArticlesWithNonZeroQuantityLeftOnly, "Само стоки с наличност");
    CONTROL(QCheckBox, cbIncludeDirectSaleQuantities, "Включи наличности своб. продажба");
    CONTROL(TGrid, dgrNZOKChangedCodes,
            {
                {"ARTICLE_NZOK_CODE", "Стар код|НЗОК код", 8},
                {"ARTICLE_NAME", "Стар код|Наименование", 42},
                {"DEST_ARTICLE_NZOK_CODE", "Нов код|НЗОК код", 8},
                {"DEST_ARTICLE_NAME", "Нов код|Наименование", 42},
            });
    ACTION(acGetChangesFromNHIFPeriodHistory, "&Списък", "F1");
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acLinkArticles, "&Връзка", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acOk, "&Прехвърли", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNZOKChangedCodesForm(QWidget* Owner = nullptr);

protected:
    void OpenRow() override;

private:
    bool InAllStores() const;
    TChangedCode& Current() const;
    void acGetChangesFromNHIFPeriodHistoryExecute();
    void acAddExecute();
    void acLinkArticlesExecute();
    void acDeleteExecute();
    void acOkExecute();
    QString TellOfHidden();
    void acCancelExecute() { CloseWith(mrCancel); }

    TChangedCodes FCodes;
    TObjectView& FView;
};
