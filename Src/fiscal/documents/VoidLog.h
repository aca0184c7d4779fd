#pragma once

#include "Platform/values/Currency.h"

#include <QList>

class TN18Document;

// A line, or a lot's part of one, that was entered and given up.
struct TVoidLine {
    int ArticleID = -1; // below 0: an empty line, which is not logged
    QString ArticleName = {};
    int Quantity = 0;     // in the smallest unit
    int AtomicFactor = 1; // smallest units in a pack
    Currency UnitSalePrice = {};
    double Discount = 0; // per cent: the line's and the sale's, added
    Currency Gross = {}; // before discounts
    Currency Total = {};
    double VAT = 0;
};

// The void log of Ordinance N-18: one header for each unique sale number, and a row for everything that was
// given up under it, be it a deleted line or the whole sale. The document's register date becomes the time of
// the void. Each call is a unit of its own, or joins the caller's, who then holds lkVoidedSales. Nothing is
// logged outside N-18 mode, nor for a document without a number.
void LogN18Void(TN18Document& Document, int UserID, const QList<TVoidLine>& Lines);
