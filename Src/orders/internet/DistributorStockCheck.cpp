#include "Src/orders/internet/DistributorStockCheck.h"

#include "Platform/forms/Background.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/orders/distributor/DistributorTalk.h"

TDistributorStockCheck::TDistributorStockCheck(TInternetOrderForm& Window, int PauseMs) : FWindow(Window)
{
    connect(&FTimer, &QTimer::timeout, this, &TDistributorStockCheck::Ask);
    FTimer.start(PauseMs);
}

void TDistributorStockCheck::Ask()
{
    if (!FIsDue || FIsAsking || DistributorChannelBusy)
        return;
    QStringList Codes;
    QList<int> Quantities;
    for (const auto& Lines : FWindow.Order().Orders)
        for (const TOrderLine& Line : *Lines)
            if (!Line.Offer.Code.isEmpty() && !Line.Offer.InStock) {
                Codes += Line.Offer.Code;
                Quantities += Line.Ordered;
            }
    FIsDue = false;
    if (Codes.isEmpty())
        return;
    FIsAsking = true;
    InBackground(
        this, [=, Server = BackgroundServer()]() mutable { return Server.Available(Codes, Quantities); },
        [=, this](auto Available) {
            FIsAsking = false;
            try {
                Mark(Codes, Available.Take());
            } catch (const EAbort&) { // the user's own exchange came in between
                FIsDue = true;
            } catch (const EError&) {
            }
        });
}

void TDistributorStockCheck::Mark(const QStringList& Asked, const QStringList& Available)
{
    for (const auto& Lines : FWindow.Order().Orders)
        for (TOrderLine& Line : *Lines)
            if (!Line.Offer.InStock && Asked.contains(Line.Offer.Code))
                Line.Offer.InStock = Available.contains(Line.Offer.Code);
    FWindow.dgrOrder->viewport()->update();
}
