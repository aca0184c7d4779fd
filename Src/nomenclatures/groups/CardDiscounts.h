#pragma once

#include "Platform/values/Currency.h"

#include <QMap>

// The discount that holders of one kind of customer card get on the articles of a group.
struct TCustomerCardGroupDiscount {
    int CardTypeID;
    QString CardName;
    Currency Discount;
};

QList<TCustomerCardGroupDiscount> LoadCardGroupDiscounts(int GroupID); // answers one for each kind of card
// Call it inside a unit of work.
void SaveCardGroupDiscounts(const QMap<int, Currency>& ByCardType, int GroupID);
