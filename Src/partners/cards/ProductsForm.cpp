#include "Src/partners/cards/ProductsForm.h"

#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/partners/cards/ProductList.h"
#include "Src/partners/cards/ProgrammeDetails.h"
#include "Src/partners/Partners.h"

static TGridColumns ColumnsOf(const TProgrammeDetails& Programme)
{
    const auto Own = [&](const char* Title) { return Programme.Name + "|" + Title; };
    return {{"PF_PRODUCT_CODE", Own("Код"), 12, Count("0 стоки|1 стока")},
            {"PF_PROD_DESCRIPTION", Own("Наименование"), 36},
            {"PF_NZOK_CODE", Own("НЗОК Код"), 8},
            {"PF_BARCODE1", Own("Баркод 1"), 13},
            {"PF_BARCODE2", Own("Баркод 2"), 13},
            {"ARTICLE_ID", "Код", 7},
            {"ARTICLE_NAME", "Наименование", 36},
            {"ARTICLE_NZOK_CODE", "НЗОК Код", 8}};
}

TProgrammeProductsForm::TProgrammeProductsForm(TCardProgramme Programme, QWidget* Owner)
    : TListForm({}, Owner), FProgramme(Programme)
{
    const TProgrammeDetails& Details = DetailsOf(Programme);
    setObjectName("Article" + Details.Name + "NomNewForm");
    ShowVersion();
    acAdd->setText("Нова &стока");
    acEdit->setText("&Връзка");
    acDelete->setText("&Без връзка");
    acAdd->OnUpdate = [this] { acAdd->setEnabled(!Records().IsEmpty()); };
    acDelete->OnUpdate = [this] {
        acDelete->setEnabled(!Records().IsEmpty() && !Records()["ARTICLE_ID"].IsNull());
    };
    acRefreshProducts->OnUpdate = [this] { acRefreshProducts->setEnabled(HasContract(FProgramme)); };
    auto* Grid = new TGrid(ColumnsOf(Details));
    Grid->OnCell = [](TGridCell& Cell) {
        if (Cell["ARTICLE_ID"].isNull())
            Cell.Background = {255, 170, 170};
    };
    List(TakeControl("dgrProducts", Grid), R"(
        SELECT P.ID, P.PRODUCT_CODE PF_PRODUCT_CODE, P.PRODUCT_DESCRIPTION PF_PROD_DESCRIPTION,
               P.NZOK_CODE PF_NZOK_CODE, P.BARCODE1 PF_BARCODE1, P.BARCODE2 PF_BARCODE2, P.ARTICLE_ID,
               A.CYR_NAME ARTICLE_NAME, N.NZOK_CODE ARTICLE_NZOK_CODE
        FROM )" + Details.Table + R"( P
        LEFT JOIN ARTICLE A ON A.ID = P.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID)",
         "PF_PRODUCT_CODE", {acRefreshProducts});
}

void TProgrammeProductsForm::ShowVersion()
{
    const TProgrammeDetails& Details = DetailsOf(FProgramme);
    setWindowTitle(QString("Номенклатура на стоки - %1 (текуща версия: %2)")
                       .arg(Details.Name, ReadEnvVar(Details.VersionKey, "0").toString()));
}

int TProgrammeProductsForm::EditRecord(int ID)
{
    if (ID < 0)
        return AddArticle();
    int Article = Records()["ARTICLE_ID"].IsNull() ? -1 : Records()["ARTICLE_ID"].AsInteger();
    if (!SelectArticle(Article))
        return 0;
    LinkProduct(FProgramme, ID, Article);
    return ID;
}

int TProgrammeProductsForm::AddArticle()
{
    const int ID = Records()["ID"].AsInteger();
    TArticle Article;
    Article.SetANAME(Records()["PF_PROD_DESCRIPTION"].AsString().left(100));
    Article.SetCYR_NAME(Article.ANAME());
    Article.SetBARCODE1(Records()["PF_BARCODE1"].AsString());
    Article.SetBARCODE2(Records()["PF_BARCODE2"].AsString());
    if (!Article.AddNew())
        return 0;
    if (Article.ID() > 0) // else the article is only requested from the chain
        LinkProduct(FProgramme, ID, Article.ID());
    return ID;
}

void TProgrammeProductsForm::DeleteRecord(int ID)
{
    UnlinkProduct(FProgramme, ID);
}

QString TProgrammeProductsForm::DeleteQuestion() const
{
    return QString("Да се премахне ли връзката на „%1“ със стока %2?")
        .arg(Records()["PF_PROD_DESCRIPTION"].AsString(), Records()["ARTICLE_NAME"].AsString());
}

void TProgrammeProductsForm::acRefreshProductsExecute()
{
    UpdateProducts(FProgramme);
    ShowVersion();
    Records().Refresh();
}

TForm* NewPfizerProductsForm()
{
    return new TProgrammeProductsForm(cpPfizer);
}

TForm* NewMerzProductsForm()
{
    return new TProgrammeProductsForm(cpMerz);
}
