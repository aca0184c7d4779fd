#include "Src/orders/chain/LineAvailability.h"

#include <QToolBar>

TLineAvailability::TLineAvailability(TOrderForm& Window) : TChainAddOn(Window)
{
    Window.findChildren<QToolBar*>().first()->addAction(acChainAvailabilityCheck);
}

TAskedArticle TLineAvailability::Article() const
{
    const TOrderLine* Line = FWindow.CurrentLine();
    return Line && Line->Article.ID > 0 ? TAskedArticle{Line->Article.ID, Line->Article.Name}
                                        : TAskedArticle();
}
