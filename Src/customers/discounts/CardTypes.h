#pragma once

#include <QList>
#include <QString>

// Kinds of customer cards, told apart by the beginning of their barcode. Each kind has its own discount for
// each group of articles.
struct TCustomerCardType {
    int ID = -1; // -1 while the kind is not stored
    QString BarcodePrefix;
    QString DisplayName;

    bool operator==(const TCustomerCardType&) const = default;
};

QList<TCustomerCardType> LoadCardTypes();

// Stores the differences between the loaded kinds and the present ones. A kind that is missing now is deleted
// with its discounts. What another workstation has added meanwhile stays.
void SaveCardTypes(const QList<TCustomerCardType>& Loaded, const QList<TCustomerCardType>& Types);

int FindCardTypeByBarcode(const QString& Barcode); // the oldest kind that fits; 0 when none does
double GetCardTypeGroupDiscount(int CardTypeID, int ArticleGroupID);
