#include "Src/stock/counting/CountingListForm.h"

#include "Platform/grid/Grid.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/stock/counting/ArticleCount.h"

TCountingListForm::TCountingListForm(const QString& Caption, const QString& Sql, QWidget* Owner)
    : TGridForm(Caption, Owner), FRows(CreateQuery(Sql))
{
    acEdit->OnUpdate = [this] { acEdit->setEnabled(!FRows->IsEmpty()); };
    acClose->setShortcuts({Qt::Key_Escape, Qt::CTRL | Qt::Key_Return});
    edSearch->setToolTip("Търсене на стока по Код, Баркод 1, Баркод 2, НЗОК код или Наименование и влизане в "
                         "режим на редакция");
    edSearch->OnEntered = [this](const QString& Text) { CountIfRunning(FindArticle(Text)); };
}

void TCountingListForm::ServeArticles(TGrid* Grid)
{
    Grid->SetDataSet(FRows.get());
    Grid->setTabKeyNavigation(false);
    ServeGrid(Grid);
}

void TCountingListForm::CountIfRunning(int ArticleID)
{
    if (!IsRunning())
        ShowError(InventoryIsOver);
    else if (ArticleID < 1)
        throw EError(ArticleIsNotListed);
    else
        Count(ArticleID);
    Follow();
    if (FRows->IsOpen())
        FRows->Locate("ARTICLE_ID", ArticleID);
}

bool TCountingListForm::OpenScanned(const QString& Code)
{
    CountIfRunning(FindArticle(Code));
    return true;
}

void TCountingListForm::acLookupExecute()
{
    int ID = FRows->IsEmpty() ? 0 : CurrentArticle();
    if (SelectArticle(ID, {.IncludeNotSalable = true})) {
        CountIfRunning(ID);
        edSearch->clear();
    }
    edSearch->setFocus();
}

void TCountingListForm::Follow()
{
    if (IsRunning())
        FRows->Refresh();
    else
        CloseWith(mrCancel);
}
