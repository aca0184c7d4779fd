#pragma once

#include <QList>
#include <QString>

// Kinds of customer cards, told apart by how their barcode begins. Each kind has its own discount for each
// group of articles.
struct TCustomerCardType {
    int ID = -1; // while it is not stored
    QString BarcodePrefix;
    QString DisplayName;
};

// These become the pharmacy's kinds of cards; any other is deleted with its discounts.
void SaveCardTypes(const QList<TCustomerCardType>& Types);

int FindCardTypeByBarcode(const QString& Barcode); // the oldest kind that fits; 0 when none does
double GetCardTypeGroupDiscount(int CardTypeID, int ArticleGroupID);
