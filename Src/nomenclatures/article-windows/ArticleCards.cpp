#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/Nomenclatures.h"

bool EditArticleCard(int ID, bool DrugReferenceMode)
{
    TArticle Article;
    return Article.Load(ID) && Article.Edit(DrugReferenceMode);
}

void ShowArticleCards()
{
    const bool AlsoNotSalable = AppOptions->AdvancedOptions()->ShowNonSalableArtsInArtDescDialog();
    for (int ID = -1; SelectArticle(ID, {.IncludeNotSalable = AlsoNotSalable});)
        EditArticleCard(ID, true);
}
