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
    std::vector<std::unique_ptr<TOrderLines>> Orders; // there is at least one
    int Shown = 0;
    std::vector<std::unique_ptr<TOrderLines>> Gone; // they have left, but a window may show one
    TOrderLines& Lines() const { return *Orders[Shown]; }

    bool IsProforma = false;               // asks only what the order would cost
    std::optional<TOrderPeriod> DueRebate; // the order is paid out of the rebate that is due for this period
    bool IsRebateTold = false;             // the user knows how much rebate is due
    QString SpecialFormNo;                 // without this number no opiates can be ordered
    std::optional<QDateTime> Delivery;     // when not set, the order comes with the next tour
    QString TourID;
    int PaymentAfterDays = 0;

    // The number under which the pharmacy keeps the order and the supplier knows it; 0 when it isn't stored.
    int StoredID = 0;

    // An order that was sent and got no answer: the name under which the supplier
    // knows it, and the server to which it went. Only that server can tell what
    // has become of the order, and is asked before anything goes again.
    QString UnderWay, SentTo;
    std::function<void()> Keep; // writes the order to the file in which it waits; not set when there is none

    void NoteUnderWay(const QString& Name, const QString& Server = {})
    {
        UnderWay = Name;
        SentTo = Server;
        try {
            if (Keep)
                Keep();
        } catch (const EError& Failure) { // the order isn't sent then
            UnderWay.clear();
            throw ENotDone(Failure.Message());
        }
    }
    // When the kept file can't be changed, it still names the order that was sent, and the server is asked
    // about that once more.
    void ForgetUnderWay()
    {
        try {
            NoteUnderWay({});
        } catch (const EError&) {
        }
    }
};
