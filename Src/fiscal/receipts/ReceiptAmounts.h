#pragma once

#include "Platform/values/Currency.h"
#include "Src/documents/DiscountMethod.h"

#include <QList>

// A line as it is printed.
struct TReceiptItem {
    static constexpr int NoGroup = -1;

    QString Name = {};
    QString Measure = {};
    QString QuantityText = {};
    int Quantity = 0;
    int AtomicFactor = 1;
    int GroupID = NoGroup;
    int TaxGroup = 0;
    Currency Gross = {};
    Currency Total = {};
    Currency FundShare = {};
    double Discount = 0; // per cent

    Currency DiscountSum() const { return Gross - Total; }
};

Currency GetGrossTotal(const QList<TReceiptItem>& Items);

// Gives every line its share of the sale's discount, so that they add up to the total, and works out the
// percentage that leads from its gross value to its new total.
void FoldSaleDiscount(QList<TReceiptItem>& Items, double Discount, TDiscountMethod Method, Currency Total);

// Puts on the first line, or takes from the first lines, the cents by which the lines miss the total. No line
// goes below a cent unless the fund pays for it.
void ReconcileLineTotals(QList<TReceiptItem>& Items, Currency Total);

void RoundToCents(QList<TReceiptItem>& Items);
void ClearLineDiscounts(QList<TReceiptItem>& Items);
void DropNegativeDiscounts(QList<TReceiptItem>& Items); // a line that became dearer shows only what it costs
