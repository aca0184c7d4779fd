#pragma once

#include "Platform/forms/Guard.h"
#include "Src/counter/closing/SaleHost.h"

#include <memory>
#include <vector>

struct TReceiptSource;

// What joins a sale from the side: packs, e-prescriptions, cards, loyalty, the
// robot. An add-on is made before the sale's window shows, and offers its actions
// then. The window calls it at fixed moments and never knows which one it is. Where
// a step answers false, the add-on has told the user why, and he stays in the sale.
class TSaleAddOn {
public:
    virtual ~TSaleAddOn() = default;

    virtual void Shown() {}   // the window has appeared, with a new or a stored sale
    // Lines, the working line or the customer have changed; called often, so it asks no database.
    virtual void Changed() {}
    virtual void CustomerSet() {}
    // Comes behind CustomerSet when he was chosen from the list.
    virtual void CustomerChosen() {}

    virtual bool AcceptPackCode(const QString& PackCode) { return true; } // before it adds any quantity

    // An article that can be sold has come into the working line, once for each scan. PackCode is empty when
    // the scanned text wasn't the code of a pack.
    virtual void ArticleSet(TSaleLine& Line, const QString& PackCode) {}
    // Comes before ArticleSet when a pack was scanned. When false, the scan adds nothing to the sale.
    virtual bool AcceptPack(TSaleLine& Line, const QString& PackCode) { return true; }
    // The line has its lots and is about to join the document. On a blank it stands there already, and loses
    // its quantity when this refuses.
    virtual bool AcceptLine(TSaleLine& Line) { return true; }

    // The steps of closing, in their order. Confirming may be tried many times.
    virtual bool Check() { return true; }      // refuses what can't be sold; nothing leaves the pharmacy yet
    virtual bool BeforeSave() { return true; } // all checks have passed
    virtual void Store() {} // runs inside the save's change of the database; the sale has its ID
    virtual bool AfterSave() { return true; } // when false, the sale can't be given up any more
    virtual void AddToReceipt(TReceiptSource& Receipt) {}
    virtual bool AfterReceipt() { return true; }
    // False for a pack that the add-on has asked for and the user stays to scan: it adds no quantity. What
    // else was scanned since F3 joins no bill where the sale stays open: it is mostly the next customer's.
    virtual bool IsUnasked(const QString& Code) { return true; }

    virtual void Discarded() {} // the user has given the sale up
    // The sale is complete and its window gone. Tell the user in
    // a TSaleNZOKNoForm, from which the next scan loses nothing.
    virtual void Completed() {}
};

// Filled in calling order when the program starts. A maker answers null for a kind of sale that it doesn't
// serve, or while it is switched off.
using TSaleAddOnMaker = std::function<std::unique_ptr<TSaleAddOn>(TSaleHost& Host)>;
inline std::vector<TSaleAddOnMaker> SaleAddOns;

// The add-ons of one window.
class TSaleAddOns {
public:
    void Join(TSaleHost& Host)
    {
        for (const TSaleAddOnMaker& Make : SaleAddOns)
            if (std::unique_ptr<TSaleAddOn> AddOn = Make(Host))
                FAddOns.push_back(std::move(AddOn));
    }

    // Calls a step of each add-on: AddOns.Tell(&TSaleAddOn::ArticleSet, Line, PackCode).
    template <typename TStep, typename... TArguments>
    void Tell(TStep Step, TArguments&&... Arguments)
    {
        for (const auto& AddOn : FAddOns)
            std::invoke(Step, *AddOn, Arguments...);
    }

    void TellCompleted()
    {
        Guarded([this] { Tell(&TSaleAddOn::Completed); }); // the sale stands, whatever fails now
    }

    // Calls a step of each add-on until one refuses.
    template <typename TStep, typename... TArguments>
    bool AllAgree(TStep Step, TArguments&&... Arguments)
    {
        for (const auto& AddOn : FAddOns)
            if (!std::invoke(Step, *AddOn, Arguments...))
                return false;
        return true;
    }

private:
    std::vector<std::unique_ptr<TSaleAddOn>> FAddOns;
};
