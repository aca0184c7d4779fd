#pragma once

#include "Src/nomenclatures/groups/ArticleGroup.h"
#include "Src/nomenclatures/records/RecordEditForm.h"

class TArticleGroupEditForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "NAME");
    CONTROL(TDVObjectEdit, edMaxOverrate, "MAX_OVERRATE", "0.00");
    CONTROL(TDVObjectEdit, edDiscount, "DEFAULT_DISCOUNT", "0.00");
    CONTROL(TDVObjectEdit, edNzokDiscount, "DEFAULT_NZOK_DISCOUNT", "0.00");
    CONTROL(TDVObjectEdit, edCardsDiscount, "CUSTOM_CARDS_DISCOUNT", "0.00");
    CONTROL(TDVObjectEdit, edTicketGroup, "TICKET_GROUP");

public:
    explicit TArticleGroupEditForm(TArticleGroup& Group, QWidget* Owner = nullptr)
        : TRecordEditForm("Група стоки", Group, Owner)
    {
        Edit(Group);
        LayRecord({
            {"Наименование:", edName},
            {"Максимална надценка:", edMaxOverrate, "%"},
            {"Отстъпка при свободна продажба:", edDiscount, "%"},
            {"Отстъпка при продажба по НЗОК:", edNzokDiscount, "%"},
            {"Отстъпка с клиентска карта:", edCardsDiscount, "%"},
            {"Група в касовия апарат:", edTicketGroup},
        });
    }
};
