#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"

#include <QDate>

#include <functional>

class TDataSet;

// The stock that an inventory counts. Free sale includes consignment. These numbers are stored.
enum TCountedStore { csAll = 0, csFreeSale = 1, csFund = 2 };

// Lots that are counted as one. Quantities are in the smallest unit.
struct TCountedLots {
    int LotID = 0; // the ID of one of the lots
    int ParcelID = 0;
    int SupplierID = 0;
    int DeliveryType = 0;
    Currency BuyPrice, SalePrice;
    Currency DeltaPrice; // corrections of the buy price
    QString ParcelNo, SupplierName;
    QDate ExpiryDate;

    int Left = 0;
    int Found = 0;
    int ShelfID = 0;     // 0 when no shelf was chosen
    int StoredFound = 0; // this and the next hold what the inventory had when the count was loaded
    int StoredShelfID = 0;

    bool IsChanged() const { return Found != StoredFound || ShelfID != StoredShelfID; }
};

// What somebody has found of one article, on its way into an inventory. The full and the quick inventory
// differ in which lots they load and where the differences go.
class TArticleCount {
public:
    explicit TArticleCount(int ArticleID);
    virtual ~TArticleCount() = default;

    const int ArticleID;
    TObjectList<TCountedLots> Lots; // the grid can write QUANTITY_FOUND_VIS and SHELF_ID

    // The measure with which quantities begin.
    const TArticleMeasure& Measure() const { return FMeasures[FMeasure]; }
    void NextMeasure() { FMeasure = (FMeasure + 1) % FMeasures.size(); }

    virtual bool IsOver() const = 0; // whether the inventory has ended meanwhile
    // Writes only the lots that were changed, so that two who count one article don't undo each other.
    virtual void Save() = 0;

protected:
    void AddLots(TDataSet& Rows); // takes rows with the columns of SP_INVENTORY_GROUPS and the names
    void RefuseWhenOver() const;
    // For the unit that saves. When goods have come or gone since the count was loaded, the found quantities
    // follow them; it raises when that makes the count doubtful. If somebody else has counted the article
    // meanwhile, any change does.
    void FollowStock(const std::function<int(const TCountedLots&)>& LeftNow, bool IsCountedSince = false);
    QString Text(int Quantity) const;

private:
    int Parsed(const QString& Text) const;

    TArticleMeasures FMeasures;
    size_t FMeasure = 0;
};

extern const char InventoryIsOver[];    // told to users who are still counting
extern const char ArticleIsNotListed[]; // told to users who look for an article that isn't counted

QString MalformedQuantity(const QString& Text);
bool ConfirmInventoryEnd();

// Called before an inventory: corrects the figures that articles repeat of their lots. It takes a few
// articles at a time, so that no till waits for long.
void RecountAllArticles();
