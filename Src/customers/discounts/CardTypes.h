#pragma once

#include <QList>
#include <QString>

// Kinds of customer cards, told apart by how their barcode begins. Each kind has its own discount for each
// group of articles.
struct TCustomerCardType {
    int ID = -1; // while it is not stored
    QString BarcodePrefix;
    QString DisplayName;

    bool operator==(const TCustomerCardType&) const = default;
};

QList<TCustomerCardType> LoadCardTypes();

// Writes what differs between the kinds that were loaded and the present ones: one that is missing now is
// deleted with its discounts, and what another workstation has added meanwhile stays.
void SaveCardTypes(const QList<TCustomerCardType>& Loaded, const QList<TCustomerCardType>& Types);

int FindCardTypeByBarcode(const QString& Barcode); // the oldest kind that fits; 0 when none does
double GetCardTypeGroupDiscount(int CardTypeID, int ArticleGroupID);
