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

    int MEASURE_ID = -1; // in which it was entered
    int QUANTITY = 0;
    int QUANTITY_LEFT = 0;
    int AFACTOR = 0; // atomic units in a pack; 0 while unknown

    Currency SUPPLIER_UNIT_PRICE; // before discounts and VAT
    double SUPPLIER_DISCOUNT = 0;
    double REBATE = 0;
    double VAT = 0; // that the supplier charges
    Currency BUY_PRICE;
    double OVERRATE = 0;
    Currency SALE_PRICE;

    QString ARTICLE_NAME;
    QString NZOK_CODE;
    QString MEASURE_NAME;
    double ARTICLE_VAT = 0;
    bool IS_FULLY_PAID = false;

    std::shared_ptr<const TDeliveryItem> Loaded; // as it was then: what differs is a change of the user's
    bool IsModified = false;                     // only such lines of a stored delivery are written
    bool IsChecked = false;
    bool IsExpiryAgreed = false; // the whole batch shall get it; else a known one stays
    TEMVSDeliveryItemInfo EMVSInfo;

    void SetArticle(const TArticle& Article); // with what the line repeats of it
    void ChangeQuantity(int Quantity);

    // For an article that has got another atomic measure. False, and nothing changed, when the quantities are
    // no whole numbers of that one.
    bool ConvertToFactor(int Factor);

    int Factor() const { return qMax(1, AFACTOR); }
    int PacksNeeded() const { return (QUANTITY + Factor() - 1) / Factor(); } // a broken one counts
    Currency ValueAt(Currency PackPrice) const { return PackPrice * QUANTITY / Factor(); }

    bool Load(int ID);                   // a lot by itself, without its packs; false when there is none
    void LoadFromDataSet(TDataSet& Row); // a row of SelectDeliveryItems
    void RememberAsLoaded();

    // Inside ChangeDatabase({lkStock, lkArticles}). Refused where a lot would be lowered below what was taken
    // from it, or where others have changed the same of it since it was loaded; else theirs stays. The
    // delivery's totals are the caller's.
    void Insert();
    void Update();

    void WriteRecoverData(TDVWriter& Writer) const;
    void ReadRecoverData(TDVReader& Reader);
};

// Lots as DI with all that their lines keep; a condition may follow.
extern const char SelectDeliveryItems[];

void RefuseLotThatWentOn(int ID); // raises when its goods were sold, transferred or invoiced
void DeleteDeliveryItem(int ID);  // inside ChangeDatabase, too; raises the same
