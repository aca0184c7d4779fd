#pragma once

#include "Src/fiscal/documents/PaymentTypes.h"

#include <QList>

#include <optional>

class QWidget;

struct TSaleMixedPayment {
    TPaymentType PaymentTypeID = ptCash;
    Currency PaymentAmount = {};

    bool operator==(const TSaleMixedPayment&) const = default;
};

// The total of a sale, split over cash and another way to pay. It stays balanced: when the total or one
// amount changes, the others follow, cash first. A new one holds cash and a card, both at 0. It is a value:
// copy and compare it. To load a stored split, set the total, then each payment, then remove those at 0.
class TSaleMixedPaymentsInfo {
public:
    void Clear() { *this = {}; }

    Currency SaleTotalPrice() const { return FSaleTotalPrice; }
    void SetSaleTotalPrice(Currency Total);

    const QList<TSaleMixedPayment>& Payments() const { return FPayments; }
    void SetPayment(TPaymentType TypeID, Currency Amount); // adds the type when it is new
    void RemoveZeroPayments();

    // The first payment of this type, and of any other; null for none.
    const TSaleMixedPayment* FindPayment(TPaymentType TypeID) const;
    const TSaleMixedPayment* FindOtherPayment(TPaymentType TypeID) const;

    // Lets the user enter the split; true when he confirmed.
    bool ExecuteDialog(bool ReadOnly, QWidget* Owner = nullptr);

    bool operator==(const TSaleMixedPaymentsInfo&) const = default;

private:
    qsizetype IndexOf(TPaymentType TypeID) const;
    Currency Unpaid() const;
    void SetAmount(qsizetype Index, Currency Amount);
    void Rebalance(std::optional<TPaymentType> FixedType = {});

    QList<TSaleMixedPayment> FPayments{{ptCash}, {ptCard}};
    Currency FSaleTotalPrice;
};
