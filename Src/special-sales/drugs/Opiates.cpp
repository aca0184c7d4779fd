#include "Src/special-sales/drugs/Opiates.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/sale/entry/ResolveArticle.h"

static TPickedRow LookUpOpiate(int& ID, int DrugTypeID, const QString& Search)
{
    return SelectDirectSaleArticleFull(
        ID, DrugTypeID == GreenForm ? EDrugs::GreenForm : EDrugs::YellowForm,
        {.Search = Search,
         .Info = AppOptions->ShowArticleAdditionalInfoF1SaleDrugEditDlg(),
         .Shelf = AppOptions->ShowArticleShelfF1SaleDrugEditDlg(),
         .MeasureQuantities = AppOptions->DisplayAvailQInDirectSaleAndDrugSaleWithDelimitter(),
         .Quiet = !Search.isEmpty()});
}

int FindOpiateByCode(const QString& Text, int DrugTypeID)
{
    int ID = FindArticleIDByText(Text);
    if (ID < 0) {
        if (IsValidBarcode(Text))
            throw NoSuchArticle(ReadBarcode(Text));
        const TPickedRow Picked = LookUpOpiate(ID, DrugTypeID, Text);
        if (Picked.Outcome() == ELookupOutcome::NothingFound)
            throw NoSuchArticle(Text);
        if (!Picked)
            return -1;
    }
    RefuseForForm(ID, DrugTypeID);
    return ID;
}

int SelectOpiate(int CurrentID, int DrugTypeID)
{
    if (!LookUpOpiate(CurrentID, DrugTypeID, {}))
        return -1;
    CheckArticleMayMove(CurrentID);
    return CurrentID;
}

void RefuseForForm(int ArticleID, int DrugTypeID)
{
    const int OfArticle = GetArticleDrugTypeID(ArticleID);
    if (OfArticle <= 0)
        throw EError("Лекарството не е опиат! В тази рецепта могат да се изписват само опиати.");
    if (OfArticle != DrugTypeID)
        throw EError("Този опиат не може да бъде изписван на такава рецепта.");
    CheckArticleMayMove(ArticleID);
    if (GetArticleQuantityLeft(ArticleID, dkFreeSale) <= 0)
        throw EError((NoStockMessage + QString("\r\n") + HeldBackNote(ArticleID, dkFreeSale)).trimmed());
}
