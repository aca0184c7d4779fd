#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"

#include <QDateTime>

// The incoming or the outgoing side of a movement: the quantity
// in the smallest unit, and its worth at either price.
struct TStockCardSide {
    int Quantity = 0;
    Currency AtBuyPrice, AtSalePrice;

    void operator+=(const TStockCardSide& Other);
};

struct TStockCardLine {
    int DocumentNo = 0;
    QDateTime DocumentDate;
    QString Partner, ParcelNo, SupplierInvoice, StoreName, UserName;
    Currency BuyPrice, SalePrice;
    TStockCardSide In, Out;
    int Balance = 0; // after the movement
};

// The movements of one article in a period, between its opening and its closing balance.
class TStockCard {
public:
    TStockCard();

    // Store is 0 for all, 1 for free sale with consignment, 2 for the fund's store, 3 for consignment alone.
    void Load(int ArticleID, QDate From, QDate To, int Store);

    TObjectList<TStockCardLine> Lines;
    int Opening = 0;
    TStockCardSide In, Out;
    int Closing() const { return Opening + In.Quantity - Out.Quantity; }

    bool InPacks = false;
    QString QuantityText(int Quantity) const;

private:
    Currency Worth(Currency Price, int Quantity) const;

    int FFactor = 1;
};
