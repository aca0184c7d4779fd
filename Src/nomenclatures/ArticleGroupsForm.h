#pragma once

#include "Src/shared-ui/ListForm.h"

class TArticleGroupsForm : public TListForm {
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
    explicit TArticleGroupsForm(QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;
    void PrintRows() override;
};
