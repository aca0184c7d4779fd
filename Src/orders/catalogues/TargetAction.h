#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/orders/lines/Offer.h"
#include "Src/orders/lines/Wanted.h"

class QWidget;

// A row of a target action: an article, or the heading of those that follow.
struct TTargetItem {
    int Code = 0; // the distributor's; 0 for a heading
    QString Name;
    bool IsHeading = false;
    double Discount = 0;
    std::optional<Currency> TargetAmount, NetPrice, Price;
    std::optional<int> Min, Max, Ordered;
    Currency GroupValue; // only for a heading
    QDate Expiry;

    bool IsFixed() const { return IsHeading || (Min && Min == Max); }
    bool IsOutside() const
    {
        return (Min && Ordered.value_or(0) < *Min) || (Max && Ordered.value_or(0) > *Max);
    }
    std::optional<Currency> Value() const;
};

// A promotion of the distributor whose conditions hold for a group of goods together.
class TTargetAction {
public:
    TTargetAction(int ID, TDeliveryKind Store);

    const int ID;
    QString Description;
    std::optional<int> Min, Max;
    std::optional<Currency> Amount;
    TObjectList<TTargetItem> Items;

    int Ordered = 0; // counts goods that cost something; what comes free with them fulfils no condition
    Currency Value;

    void Total(); // call it after a quantity has changed
    bool IsTooFew() const { return Min && Ordered < *Min; }
    bool IsTooMany() const { return Max && Ordered > *Max; }
    bool IsTooCheap() const { return Amount && Value < *Amount; }
    QStringList Unmet() const; // a sentence for each condition that isn't fulfilled
    std::vector<TWanted> Wanted() const;
};

// Lets the user choose an active target action. 0 when he gave up.
int ChooseTargetAction(TDeliveryKind Store, QWidget* Owner);

// Lets the user type how much of the action's goods he orders. Nothing when he gave up.
std::vector<TWanted> OrderTargetAction(int ID, TDeliveryKind Store, QWidget* Owner);
