#pragma once

#include "Platform/values/Errors.h"
#include "Src/orders/internet/InternetOrder.h"

// The supplier doesn't take the order: it stays as it is, and may be sent again.
class ERefused : public ENotDone {
public:
    using ENotDone::ENotDone;
};

// Nobody knows whether he has it. It is asked for before it goes again.
class ENoAnswer : public EError {
public:
    using EError::EError;
};

struct TTour {
    QString ID, Name;
    QDateTime OrderUntil, Delivery;
};

struct TOrderAnswer {
    QString Number;       // his, where he gives one
    QString Message;      // for the user
    QString FileName;     // under which refusals or the proforma are kept
    QStringList Document; // these
};

struct TEarlierLine {
    QString Code, Name;
    int Ordered = 0;
    QString Supplier = {}; // who got it; empty: the one who is asked now
};

// How orders reach a supplier. It knows no window.
class TOrderChannel {
public:
    virtual ~TOrderChannel() = default;

    virtual std::vector<TTour> Tours(const TInternetOrder& Order) = 0;

    // The shown one. Raises ERefused or ENoAnswer; it changes what the order remembers of its sending.
    virtual TOrderAnswer Send(TInternetOrder& Order) = 0;

    virtual std::vector<TEarlierLine> OrderedToday(const TInternetOrder& Order) = 0;
    virtual QStringList DeliveredRefusals() = 0; // his codes of what he has again
};
