#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/ProgramClock.h"
#include "Src/verification/packs/EMVSInfo.h"

#include <memory>

class TArticle;
class TDataSet;

// A line of a delivery and, once it is stored, a lot of the stock: a plain value. Quantities are in atomic
// units, prices for a pack. An empty text and an invalid date mean that there is none.
//
// A stored lot is sold elsewhere while somebody holds a copy of it, so its quantities are never written back:
// Update adds to the row what ChangeQuantity has changed.
struct TDeliveryItem {
    int ID = -1;
    int DELIVERY_ID = -1;
    int ARTICLE_ID = -1;
    int PARCEL_ID = -1;
    QString PARCEL_NO;
    QDate EXPIRY_DATE = N18Date();
    QString CERTIFICATE_NO;
    QDate CERTIFICATE_DATE = N18Date();
    int SHELF_ID = -1;
    QString STICKER;
    bool IS_NOT_FOR_SALE = false; // held back until somebody releases it

    int MEASURE_ID = -1; // the measure in which the quantity was entered
    int QUANTITY = 0;
    int QUANTITY_LEFT = 0;
    int AFACTOR = 0; // atomic units in a pack; 0 while unknown

    Currency SUPPLIER_UNIT_PRICE; // before discounts and VAT
    double SUPPLIER_DISCOUNT = 0;
    double REBATE = 0;
    double VAT = 0; // the rate that the supplier charges
    Currency BUY_PRICE;
    double OVERRATE = 0;
    Currency SALE_PRICE;

    QString ARTICLE_NAME;
    QString NZOK_CODE;
    QString MEASURE_NAME;
    double ARTICLE_VAT = 0;
    bool IS_FULLY_PAID = false;

    std::shared_ptr<const TDeliveryItem> Loaded; // as it was loaded, before the user's changes
    bool IsModified = false; // only modified lines of a stored delivery are written
    bool IsChecked = false;
    bool IsExpiryAgreed = false; // the whole batch gets this expiry; otherwise it keeps the known one
    TEMVSDeliveryItemInfo EMVSInfo;

    void SetArticle(const TArticle& Article); // also takes over what the line repeats of the article
    void ChangeQuantity(int Quantity);

    // Converts the quantities for an article that has got another atomic measure. False, with nothing
    // changed, when they don't make whole numbers of it.
    bool ConvertToFactor(int Factor);

    int Factor() const { return qMax(1, AFACTOR); }
    int PacksNeeded() const { return (QUANTITY + Factor() - 1) / Factor(); } // a broken pack counts as one
    Currency ValueAt(Currency PackPrice) const { return PackPrice * QUANTITY / Factor(); }

    bool Load(int ID);                   // loads a lot without its packs; false when there is none
    void LoadFromDataSet(TDataSet& Row); // reads a row of SelectDeliveryItems
    void RememberAsLoaded();

    // Call these inside ChangeDatabase({lkStock, lkArticles}). They refuse to lower a lot below what was
    // taken from it, and to write over a value that others have changed as well. What only others have
    // changed stays. The caller brings the delivery's totals up to date.
    void Insert();
    void Update();

    void WriteRecoverData(TDVWriter& Writer) const;
    void ReadRecoverData(TDVReader& Reader);
};

// Selects lots as DI with all that a line keeps. A condition may follow.
extern const char SelectDeliveryItems[];

void RefuseLotThatWentOn(int ID); // raises when goods of the lot were sold, transferred or invoiced
void DeleteDeliveryItem(int ID);  // call it inside ChangeDatabase, too; raises for the same reasons
