#pragma once

#include "Src/orders/window/OrderForm.h"

#include <QToolBar>

// The base of add-ons that join a supplier's order in pharmacies of a chain. Their actions stand in the menu
// of the lines, in the order in which they are declared.
class TChainAddOn : public QObject, public TOrderAddOn {
protected:
    explicit TChainAddOn(TOrderForm& Window) : FWindow(Window) { Separate(); }

    TAction* MakeAction(const char* Name, const char* Caption, const char* Shortcut,
                        std::function<void()> Handler)
    {
        TAction* Action = FWindow.MakeAction(Name, Caption, Shortcut, std::move(Handler));
        FWindow.dgrOrder->addAction(Action);
        return Action;
    }
    void Separate()
    {
        auto* Line = new QAction(FWindow.dgrOrder);
        Line->setSeparator(true);
        FWindow.dgrOrder->addAction(Line);
    }

    void OfferBesideSending(TAction* Action)
    {
        for (QObject* Place : FWindow.acSend->associatedObjects())
            if (auto* Tools = qobject_cast<QToolBar*>(Place)) {
                Tools->setIconSize({16, 16}); // the tools are no higher than their words
                Tools->addAction(Action);
            }
    }

    TOrderForm& FWindow;
};
