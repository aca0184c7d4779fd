#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/stock/inactive/InactiveArticles.h"

#include <QCheckBox>

// Lets the user choose a successor for each of some articles. The window closes with OK when all have one.
class TTransferArticleCodesForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrLinks,
            {
                {"ARTICLE_ID", "Стока - Източник|Код", 7},
                {"ARTICLE_NAME", "Стока - Източник|Наименование", 32},
                {"ARTICLE_NZOK_CODE", "Стока - Източник|НЗОК код", 9},
                {"DEST_ARTICLE_ID", "Стока - Получател|Код", 7},
                {"DEST_ARTICLE_NAME", "Стока - Получател|Наименование", 32},
                {"DEST_ARTICLE_NZOK_CODE", "Стока - Получател|НЗОК код", 9},
                {"MEASURES_IDENTICAL", "Еднакви мерки", 13, CheckBox()},
            });
    CONTROL(QCheckBox, cbUseDestinationData, "При прехвърляне движението изп. данните на новата стока");
    ACTION(acSelect, "&Избери получател", "F1");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TTransferArticleCodesForm(QList<TArticleSuccession>& Pairs, QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void Fill();
    void acSelectExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    QList<TArticleSuccession>& FPairs;
    TMemTable FRows;
};
