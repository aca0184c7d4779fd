#include "Src/orders/chain/LineAvailability.h"

TLineAvailability::TLineAvailability(TOrderForm& Window) : TChainAddOn(Window)
{
    Window.dgrOrder->removeAction(acChainAvailabilityCheck); // a picture without words
    OfferBesideSending(acChainAvailabilityCheck);
}

TAskedArticle TLineAvailability::Article() const
{
    const TOrderLine* Line = FWindow.CurrentLine();
    return Line && Line->Article.ID > 0 ? TAskedArticle{Line->Article.ID, Line->Article.Name}
                                        : TAskedArticle();
}
