#pragma once

#include "Platform/data/MemTable.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/shared-ui/lists/GridForm.h"

// The measures of one article. The article gets them when the user confirms; until then nothing changes.
class TArticleNomMeasureForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrMeasures,
            {
                {"MEASURE_NAME_ID", "Мерна единица", 26, Editable()},
                {"FACTOR", "Кол. в опак.", 14, "0", Editable()},
            });

public:
    ACTION(acAppend, "&Добави", "F5");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acBlockedForDirectSale, "Забр. в своб. прод.", "");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    TArticleNomMeasureForm(TArticle& Article, bool HasRightsToEditArticle, QWidget* Owner = nullptr);

private:
    void acAppendExecute() { dgrMeasures->AppendRow(); }
    void acEditExecute() { dgrMeasures->EditRow(); }
    void acDeleteExecute();
    void acBlockedForDirectSaleExecute();
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TArticleMeasures EnteredMeasures();
    void CheckAgainstArticle(const TArticleMeasures& Measures) const;

    TArticle& FArticle;
    TMemTable FTable{{{"ID", TFieldType::Integer},
                      {"MEASURE_NAME_ID", TFieldType::Integer},
                      {"FACTOR", TFieldType::Integer}}};
    TBlockedForDirectSaleMeasures FBlocked;
};
