#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/stock/counting/ArticleCount.h"
#include "Src/stock/counting/CountingControls.h"

// Chooses the store and the articles of a full inventory, and starts it. When the window is folded, all
// articles that meet its conditions are counted. When it is unfolded, it lists them, and the user adds and
// removes single ones. The window closes with mrOk when it has started the inventory, and with mrIgnore when
// another workstation was quicker.
class TInventorizationStartForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbStore);
    CONTROL(TKeyCheckList, clbShelves);
    CONTROL(TKeyCheckList, clbGroups);
    CONTROL(TDVCheck, cbxWithoutStock, "ВКЛЮЧИТЕЛНО СТОКИ С НУЛЕВО НАЛИЧНО КОЛИЧЕСТВО");
    CONTROL(TDVCheck, cbxInactive, "ВКЛЮЧИТЕЛНО И НЕАКТИВНИТЕ СТОКИ");
    CONTROL(TScanField, edArticle);
    CONTROL(TGrid, dgrArticles,
            {
                {"ID", "Код", 8},
                {"CYR_NAME", "Наименование", 36, Count("0 стоки|1 стока")},
                {"ARTICLE_GROUP_NAME", "Група стоки", 22},
                {"NZOK_CODE", "НЗОК код", 9},
                {"BARCODE1", "Баркод 1", 15},
            });
    ACTION(acExpand, "&Списък на стоките F4", "F4");
    ACTION(acLookup, "&Избор F1", "F1");
    ACTION(acLeftOut, "От стар про&токол", "");
    ACTION(acRemove, "П&ремахни F8", "F8");
    ACTION(acClear, "Изчистване на списъка", "");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TInventorizationStartForm(QWidget* Owner = nullptr);

protected:
    void DatabaseChanged() override;
    bool KeyPreview(QKeyEvent& Key) override;

private:
    TCountedStore Store() const { return TCountedStore(cbStore->KeyValue()); }
    void OfferWithAll(TKeyCheckList& List, const TKeyItems& Items);
    void SetExpanded(bool Is);
    void CriteriaChanged();
    void FillByCriteria();
    void Add(TDataSet& Articles); // adds articles that are not listed yet

    void acExpandExecute() { SetExpanded(!FIsExpanded); }
    void acLookupExecute();
    void acLeftOutExecute();
    void acRemoveExecute();
    void acClearExecute() { FArticles.Clear(); }
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    using enum TFieldType;
    TMemTable FArticles{{{"ID", Integer},
                         {"CYR_NAME", String},
                         {"ARTICLE_GROUP_NAME", String},
                         {"NZOK_CODE", String},
                         {"BARCODE1", String}}};
    QWidget* FList = nullptr;
    bool FIsExpanded = false;
};
