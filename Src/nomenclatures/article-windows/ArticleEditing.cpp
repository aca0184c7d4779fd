#include "Platform/forms/Guard.h"
#include "Src/core/database/Locks.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"
#include "Src/nomenclatures/articles/Article.h"

bool TArticle::Edit(bool DrugReferenceMode)
{
    const auto Store = [this] {
        try {
            Save();
        } catch (const ELocked& Locked) {
            if (Locked.Holder) // somebody else is still working on the article
                throw;
            throw EError(
                "Неуспешно записване в базата данни!\r\n"
                "Данните за стоката са променени от друг потребител(компютър), работещ върху същата стока.");
        }
    };
    while (EditCard(DrugReferenceMode))
        if (Guarded(Store))
            return true;
    return false;
}

bool TArticle::EditCard(bool DrugReferenceMode)
{
    const int OldShelf = SHELF_ID(), OldNZOKShelf = NZOK_SHELF_ID();
    if (!TArticleNomDetailForm(*this, DrugReferenceMode).Execute())
        return false;
    const auto AskToMove = [] {
        return Confirm("Рафтът на стоката е променен. Да се преместят ли и наличните партиди на новия рафт?");
    };
    // These answers are kept: an article that could not be stored opens again.
    if (SHELF_ID() != OldShelf)
        FMoveLots = AskToMove();
    if (NZOK_SHELF_ID() != OldNZOKShelf)
        FMoveNZOKLots = AskToMove();
    return true;
}

bool TArticle::AddNew(int AtomicFactor, const QString& AtomicMeasureName, const std::function<void()>& Check)
{
    MakeNew(AtomicFactor, AtomicMeasureName);
    const auto Store = [&] {
        if (Check)
            Check();
        Save();
    };
    while (TArticleNomDetailForm(*this).Execute())
        if (Guarded(Store))
            return true;
    return false;
}
