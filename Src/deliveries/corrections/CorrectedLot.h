#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/core/database/SeenRows.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

// A lot of a delivery with what a correction changes in it: its quantity, or its buy price, or nothing.
struct TCorrectedLot {
    int DELIVERY_ITEM_ID = -1;
    int ARTICLE_ID = -1;
    QString ARTICLE_NAME;
    QString NZOK_CODE;
    QString PARCEL_NO;
    int MEASURE_ID = -1;
    QString MEASURE_NAME;
    TArticleMeasures Measures;
    int QUANTITY = 0;      // as delivered, with earlier corrections; so is the price
    int QUANTITY_LEFT = 0; // includes the stored correction
    Currency BUY_PRICE;
    Currency ExactBuyPrice; // unrounded, as paper and debt count it

    int OLD_CORRECTED_QUANTITY = 0; // the quantity that is stored
    int CORRECTED_QUANTITY = 0;     // below 0: less has come
    Currency DELTA_PRICE;           // of a pack

    // What the user has typed, until Settle takes it over.
    QString TypedQuantity;
    Currency TypedDeltaPrice;

    // Takes over the typed values as far as they are allowed, and tells what was wrong with the rest.
    QString Settle(TDeliveryKind Kind);

    bool CorrectsQuantity() const { return CORRECTED_QUANTITY != 0; }
    bool CorrectsPrice() const;
    QString Text(int Quantity) const { return QuantityToMeasuresText(Quantity, MEASURE_ID, Measures); }
    Currency TotalDeltaPrice() const; // the amount by which the delivery's worth changes
};

// All lots of a delivery, as one of its corrections sees them.
class TCorrectedLots : public TObjectList<TCorrectedLot> {
public:
    TCorrectedLots();
    void Load(int DeliveryID, int CorrectionID);

    TSeenRows Stored; // the lines of the correction

    bool CorrectQuantities() const;
    bool CorrectPrices() const;
};
