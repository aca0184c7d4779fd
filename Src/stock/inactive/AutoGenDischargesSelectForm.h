#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/stock/inactive/InactiveArticles.h"

// Articles that are no longer sold, with what is left of them. Marked ones are written off, or hand all their
// movements over to the articles that replace them.
class TAutoGenDischargesSelectForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbxDeliveryType);
    CONTROL(TGrid, dgrArticlesForDischarge,
            {
                {"IS_MARKED", "Нулирай", 8, CheckBox(), Editable()},
                {"ARTICLE_ID", "Код", 7},
                {"CYR_NAME", "Наименование (бълг.)", 36, Count("0 стоки|1 стока")},
                {"NAME", "Наименование", 28},
                {"NZOK_CODE", "НЗОК код", 9},
                {"QNT_FREE", "Налично количество|Своб. прод.", 11},
                {"QNT_NZOK", "Налично количество|НЗОК", 9},
                {"MEASURE_NAME", "Мярка", 10},
            });
    ACTION(acMarkAll, "&Маркирай всички", "");
    ACTION(acUnmarkAll, "&Размаркирай всички", "");
    ACTION(acDischarge, "&Нулирай марк. кол-ва", "");
    ACTION(acTransfer, "&Прехвърли марк. стоки", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TAutoGenDischargesSelectForm(QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    enum TStoreChoice { scAll, scFreeSale, scNZOK };

    void Load();
    void Mark(bool Is);
    void MarkAll(bool Is);
    QList<TArticleSuccession> Marked() const;
    void acMarkAllExecute() { MarkAll(true); }
    void acUnmarkAllExecute() { MarkAll(false); }
    void acDischargeExecute();
    void acTransferExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    TMemTable FRows;
};
