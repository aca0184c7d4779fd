#include "Src/nomenclatures/article-windows/ArticleNomForm.h"

#include "Src/core/Messages.h"
#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/nomenclatures/bonuses/ArticleBonusForms.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

TArticleNomForm::TArticleNomForm(QWidget* Owner) : TListForm("Стоки", Owner)
{
    acAdd->Right = acDelete->Right = acInactive->Right = raEditArticles;
    acBonuses->Right = raProducerBonuses;
    acBonuses->setToolTip("Бонуси за стоки от производители");
    acBonuses->OnUpdate = [this] { acBonuses->setEnabled(true); };
    acInactive->setVisible(bool(OpenInactiveArticles));
    dgrArticles->OnCell = [this](TGridCell& Cell) {
        if (Cell.Is("CYR_NAME"))
            MarkArticleName(Cell);
        if (Cell["IS_SALABLE"] != "T")
            Cell.Colour = palette().color(QPalette::Disabled, QPalette::WindowText);
    };
    List(dgrArticles, R"(
        SELECT A.ID, A.CYR_NAME, A.BARCODE1, A.IS_SALABLE, A.LAST_DELIVERY_ITEM_SALE_PRICE, N.NZOK_CODE,
               P.NAME AS PRODUCER_NAME, G.NAME AS GROUP_NAME, S.NAME AS SHELF_NAME
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
        LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
        LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
        LEFT JOIN SHELF S ON S.ID = A.SHELF_ID)",
         "A.CYR_NAME", {acInactive, acBonuses});
}

void TArticleNomForm::acInactiveExecute()
{
    OpenInactiveArticles();
    Records().Refresh();
}

void TArticleNomForm::acBonusesExecute()
{
    TArticleProducerPromoForm(this).ShowModal();
}

int TArticleNomForm::EditRecord(int ID)
{
    TArticle Article;
    if (ID > 0 && !Article.Load(ID))
        throw EError("Стоката вече е изтрита от друго работно място.");
    return (ID > 0 ? Article.Edit() : Article.AddNew()) ? Article.ID() : 0;
}

void TArticleNomForm::DeleteRecord(int ID)
{
    TArticle Article;
    if (Article.Load(ID))
        Article.Delete();
}

QString TArticleNomForm::DeleteQuestion() const
{
    return QString("Да се изтрие ли стоката „%1“?").arg(Records()["CYR_NAME"].AsString());
}

void TArticleNomForm::PrintRows()
{
    PreviewList("Номенклатура на стоките", TNomenclatureReportContext::Articles, ServedGrid());
}

bool TArticleNomForm::OpenScanned(const QString& Code)
{
    if (const int ID = FindArticleIDByBarcode(ReadBarcode(Code)); ID > 0)
        ShowRecord(ID);
    else
        ShowError(QString("Няма стока с баркод %1.").arg(ReadBarcode(Code)));
    return true;
}
