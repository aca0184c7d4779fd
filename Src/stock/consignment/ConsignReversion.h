#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"

#include <QObject>

// A lot of the delivery, and how much of it goes back. Quantities are in the smallest unit.
struct TConsignReversionArticle {
    int DeliveryItemID = -1;
    int ArticleID = -1;
    QString ArticleName, ParcelNo;
    int MeasureID = -1; // the measure in which the lot was delivered
    QString MeasureName;
    TArticleMeasures Measures;
    int Quantity = 0;
    int QuantityLeft = 0;
    int DeltaQuantity = 0;
    int StoredDelta = 0;

    int Returnable() const { return std::max(0, QuantityLeft + StoredDelta); }
    QString Text(int Units) const { return QuantityToMeasuresText(Units, MeasureID, Measures); }
    void TakeTyped(const QString& Text); // as much as can go back; raises for no quantity
};

// Goods of one consignment delivery that go back to their
// supplier. The document is stored as long as it returns anything.
class TConsignReversion : public QObject {
public:
    static constexpr int DocumentTypeID = 5;

    TConsignReversion();

    int ID = -1;
    int DeliveryID = 0;
    QString Remark;
    TObjectList<TConsignReversionArticle>
        Lines; // all lots of the delivery; the grid can write DELTA_QUANTITY_STRING

    bool IsNew() const { return ID < 0; }
    bool IsModified() const;

    void LoadFromDelivery(int DeliveryID);
    void Load(int DocumentNo); // raises when there is no such document
    void ReturnAll();
    void Save(); // all or nothing; after a failure the lines hold what is left now
    void Print();

private:
    void LoadLines();
    void Store(int& StoredID) const;
    void FollowStock();
};
