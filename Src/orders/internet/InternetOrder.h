#pragma once

#include "Platform/values/Errors.h"
#include "Src/orders/lines/OrderLine.h"

#include <functional>
#include <memory>

// What one supplier shall get over the internet: one order, or several where the pharmacy limits their size.
struct TInternetOrder {
    TInternetOrder() { Orders.push_back(std::make_unique<TOrderLines>()); }

    TOrderParams Params;
    int SupplierID = 0;
    std::vector<std::unique_ptr<TOrderLines>> Orders; // never none
    int Shown = 0;
    std::vector<std::unique_ptr<TOrderLines>> Gone; // a window may still show one of them
    TOrderLines& Lines() const { return *Orders[Shown]; }

    bool IsProforma = false;               // asks only what the order would cost
    std::optional<TOrderPeriod> DueRebate; // paid out of the rebate that is due for this time
    bool IsRebateTold = false;             // the user knows how much that is
    QString SpecialFormNo;                 // without it no opiates
    std::optional<QDateTime> Delivery;     // nothing: with the next tour
    QString TourID;
    int PaymentAfterDays = 0;

    int StoredID = 0; // under which the pharmacy keeps it, and the supplier knows it; 0: not yet

    // What was sent and got no answer, by the name under which he knows it, and the server that it went to.
    // Only that one can tell what has become of it, and is asked before anything goes again.
    QString UnderWay, SentTo;
    std::function<void()> Keep; // writes the order where it waits; unset: it waits nowhere

    void NoteUnderWay(const QString& Name, const QString& Server = {})
    {
        UnderWay = Name;
        SentTo = Server;
        try {
            if (Keep)
                Keep();
        } catch (const EError& Failure) { // then it isn't sent
            UnderWay.clear();
            throw ENotDone(Failure.Message());
        }
    }
    // A kept file that can't be changed still names what was sent, which is then asked about once more.
    void ForgetUnderWay()
    {
        try {
            NoteUnderWay({});
        } catch (const EError&) {
        }
    }
};
