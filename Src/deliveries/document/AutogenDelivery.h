#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

class TArticle;
class TDelivery;

// Makes a lot for goods that must be dispensed before their invoice is entered. A day's lots are collected in
// one delivery of a supplier kept for that, until it has as many lines as the settings allow.
class TAutogenDelivery {
public:
    explicit TAutogenDelivery(TDeliveryKind Kind) : FKind(Kind) {}

    // Answers the new lot's ID. The quantity is in atomic units.
    int GenerateItem(int ArticleID, int Quantity, Currency SupplierUnitPrice, Currency BuyPrice,
                     Currency SalePrice) const;

private:
    int OpenTodaysDelivery(TDelivery& Delivery, int SupplierID) const;

    TDeliveryKind FKind;
};
