#pragma once

#include "Platform/values/Currency.h"

#include <QMap>

// What the holder of one kind of customer card gets off the articles of a group.
struct TCustomerCardGroupDiscount {
    int CardTypeID;
    QString CardName;
    Currency Discount;
};

QList<TCustomerCardGroupDiscount> LoadCardGroupDiscounts(int GroupID);           // one for each kind of card
void SaveCardGroupDiscounts(const QMap<int, Currency>& ByCardType, int GroupID); // inside a unit of work
