#pragma once

#include "Platform/values/Errors.h"
#include "Src/orders/internet/InternetOrder.h"

// The supplier doesn't take the order: it stays as it is, and may be sent again.
class ERefused : public ENotDone {
public:
    using ENotDone::ENotDone;
};

// Nobody knows whether the supplier has the order. He is asked before it goes again.
class ENoAnswer : public EError {
public:
    using EError::EError;
};

struct TTour {
    QString ID, Name;
    QDateTime OrderUntil, Delivery;
};

struct TOrderAnswer {
    QString Number;       // the supplier's number of the order, if he gives one
    QString Message;      // for the user
    QString FileName;     // the file in which refusals or the proforma are kept
    QStringList Document; // the text of refusals or proforma
};

struct TEarlierLine {
    QString Code, Name;
    int Ordered = 0;
    QString Supplier = {}; // the supplier who got the order; empty when it is the one who is asked now
};

// The way in which orders reach a supplier. It knows no window.
class TOrderChannel {
public:
    virtual ~TOrderChannel() = default;

    virtual std::vector<TTour> Tours(const TInternetOrder& Order) = 0;

    // Sends the shown order. Raises ERefused or ENoAnswer, and notes in the order what was sent.
    virtual TOrderAnswer Send(TInternetOrder& Order) = 0;

    virtual std::vector<TEarlierLine> OrderedToday(const TInternetOrder& Order) = 0;
    virtual QStringList DeliveredRefusals() = 0; // the supplier's codes of refused goods that he has again
};
