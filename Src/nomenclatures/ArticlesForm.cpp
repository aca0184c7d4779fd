#include "Src/nomenclatures/ArticlesForm.h"

#include "Src/nomenclatures/ArticleNomDetailForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

TArticlesForm::TArticlesForm(QWidget* Owner) : TListForm("Стоки", Owner)
{
    acAdd->Right = acDelete->Right = raEditArticles;
    dgrArticles->OnCell = [this](TGridCell& Cell) {
        if (Cell["IS_SALABLE"] != "T")
            Cell.Colour = palette().color(QPalette::Disabled, QPalette::Text);
    };
    List(dgrArticles,
         "SELECT A.ID, A.CYR_NAME, A.BARCODE1, A.IS_SALABLE, A.LAST_DELIVERY_ITEM_SALE_PRICE, N.NZOK_CODE, "
         "P.NAME AS "
         "PRODUCER_NAME, G.NAME AS GROUP_NAME, S.NAME AS SHELF_NAME FROM ARTICLE A LEFT JOIN ARTICLE_NZOK N "
         "ON N.ID = A.ID "
         "LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID LEFT "
         "JOIN SHELF S ON "
         "S.ID = A.SHELF_ID",
         "A.CYR_NAME");
}

int TArticlesForm::EditRecord(int ID)
{
    TArticle Article;
    if (ID > 0 && !Article.Load(ID))
        throw EError("Стоката вече е изтрита от друго работно място.");
    if (!(ID > 0 ? Article.Edit() : Article.AddNew()))
        return 0;
    Article.Save();
    return Article.ID();
}

void TArticlesForm::DeleteRecord(int ID)
{
    TArticle Article;
    if (Article.Load(ID))
        Article.Delete();
}

QString TArticlesForm::DeleteQuestion() const
{
    return QString("Да се изтрие ли стоката „%1“?").arg(Records()["CYR_NAME"].AsString());
}

void TArticlesForm::PrintRows()
{
    PreviewList("Номенклатура на стоките", TNomenclatureReportContext::Articles, Records());
}
