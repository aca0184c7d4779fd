#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/nomenclatures/ArticleGroup.h"
#include "Src/shared-ui/TVNForm.h"

class TArticleGroupEditForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "NAME");
    CONTROL(TDVObjectEdit, edMaxOverrate, "MAX_OVERRATE", "0.00");
    CONTROL(TDVObjectEdit, edDiscount, "DEFAULT_DISCOUNT", "0.00");
    CONTROL(TDVObjectEdit, edNzokDiscount, "DEFAULT_NZOK_DISCOUNT", "0.00");
    CONTROL(TDVObjectEdit, edCardsDiscount, "CUSTOM_CARDS_DISCOUNT", "0.00");
    CONTROL(TDVObjectEdit, edTicketGroup, "TICKET_GROUP");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TArticleGroupEditForm(TArticleGroup& Group, QWidget* Owner = nullptr);

private:
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TArticleGroup& FGroup;
};
