#include "Src/nomenclatures/ArticleGroupsForm.h"

#include "Src/nomenclatures/ArticleGroupEditForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

TArticleGroupsForm::TArticleGroupsForm(QWidget* Owner) : TListForm("Групи стоки", Owner)
{
    List(dgrGroups, "SELECT * FROM ARTICLE_GROUP", "NAME");
}

int TArticleGroupsForm::EditRecord(int ID)
{
    TArticleGroup Group;
    if (ID > 0)
        Group.Load(ID);
    return TArticleGroupEditForm(Group, this).ShowModal() == mrOk ? Group.ID() : 0;
}

void TArticleGroupsForm::DeleteRecord(int ID)
{
    TArticleGroup::Delete(ID);
}

QString TArticleGroupsForm::DeleteQuestion() const
{
    return QString("Да се изтрие ли групата „%1“?").arg(Records()["NAME"].AsString());
}

void TArticleGroupsForm::PrintRows()
{
    PreviewList("Групи стоки", TNomenclatureReportContext::Groups, Records());
}
