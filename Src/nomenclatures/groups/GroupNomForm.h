#pragma once

#include "Src/nomenclatures/groups/ArticleGroupEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TGroupNomForm : public TRecordsForm<TArticleGroup, TArticleGroupEditForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrGroups,
            {
                {"NAME", "Наименование", 40, Count("0 групи")},
                {"MAX_OVERRATE", "Макс. надценка %", 16, "0.00"},
                {"DEFAULT_DISCOUNT", "Отстъпка %|Свободна", 12, "0.00"},
                {"DEFAULT_NZOK_DISCOUNT", "Отстъпка %|НЗОК", 12, "0.00"},
                {"CUSTOM_CARDS_DISCOUNT", "Отстъпка %|С карта", 12, "0.00"},
                {"TICKET_GROUP", "Група в касата", 14},
            });

public:
    explicit TGroupNomForm(QWidget* Owner = nullptr) : TRecordsForm("Групи стоки", Owner)
    {
        List(dgrGroups, "SELECT * FROM ARTICLE_GROUP WHERE ID > 0", "NAME");
    }

protected:
    void PrintRows() override { PreviewList("Групи стоки", TNomenclatureReportContext::Groups, Records()); }
};
