#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"

#include <QDateTime>

// What came in or went out: in the smallest unit, and worth so much at either price.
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
    int Balance = 0; // after it
};

// The movements of one article in a period, between its opening and its closing balance.
class TStockCard {
public:
    TStockCard();

    // Store: 0 all, 1 free sale with consignment, 2 the fund's, 3 consignment alone.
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
