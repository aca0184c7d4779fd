#include "Src/core/database/Locks.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/Nomenclatures.h"

bool EditArticleCard(int ID, bool DrugReferenceMode)
{
    TArticle Article;
    try {
        if (!Article.Load(ID) || !Article.Edit(DrugReferenceMode))
            return false;
        Article.Save();
        return true;
    } catch (const ELocked& Locked) {
        if (Locked.Holder) // he is still at it
            throw;
        throw EError(
            "Неуспешно записване в базата данни!\r\n"
            "Данните за стоката са променени от друг потребител(компютър), работещ върху същата стока.");
    }
}

void ShowArticleCards()
{
    const bool AlsoNotSalable = AppOptions->AdvancedOptions()->ShowNonSalableArtsInArtDescDialog();
    for (int ID = -1; SelectArticle(ID, {.IncludeNotSalable = AlsoNotSalable});)
        EditArticleCard(ID, true);
}
