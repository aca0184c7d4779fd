#include "Src/nomenclatures/ArticleGroupEditForm.h"

#include "Src/core/Messages.h"

TArticleGroupEditForm::TArticleGroupEditForm(TArticleGroup& Group, QWidget* Owner)
    : TTVNForm("Група стоки", Owner), FGroup(Group)
{
    Edit(Group);
    Lay({
        {"Наименование:", edName},
        {"Максимална надценка:", edMaxOverrate, "%"},
        {"Отстъпка при свободна продажба:", edDiscount, "%"},
        {"Отстъпка при продажба по НЗОК:", edNzokDiscount, "%"},
        {"Отстъпка с клиентска карта:", edCardsDiscount, "%"},
        {"Група в касовия апарат:", edTicketGroup},
        {acConfirm, acCancel},
    });
    edName->Required = true;
}

void TArticleGroupEditForm::acConfirmExecute()
{
    if (FGroup.NAME().trimmed().isEmpty())
        throw EError("Въведете наименование на групата.");
    if (FGroup.NameExists() && !Confirm("Вече има група с това наименование. Да се запише ли въпреки това?"))
        return;
    FGroup.Save();
    CloseWith(mrOk);
}
