#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// What the supplier wants to sell, in the window of an order: his promotions, top offers and target actions,
// from which goods come into the order, and the action that brings his catalogue up to date.
class TOfferedGoods : public QObject, public TOrderAddOn {
public:
    explicit TOfferedGoods(TInternetOrderForm& Window);

private:
    void AddPromoted(bool AreTopOffers);
    void AddTargetAction();
    bool HasTopOffers() const;

    TInternetOrderForm& FWindow;
};
