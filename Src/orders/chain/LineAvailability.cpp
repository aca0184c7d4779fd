#include "Src/orders/chain/LineAvailability.h"

TLineAvailability::TLineAvailability(TOrderForm& Window) : TChainAddOn(Window)
{
    Window.dgrOrder->removeAction(acChainAvailabilityCheck); // the action is a button with a picture alone
    OfferBesideSending(acChainAvailabilityCheck);
}

TAskedArticle TLineAvailability::Article() const
{
    const TOrderLine* Line = FWindow.CurrentLine();
    return Line && Line->Article.ID > 0 ? TAskedArticle{Line->Article.ID, Line->Article.Name}
                                        : TAskedArticle();
}
