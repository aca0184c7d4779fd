#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"

// A line as the editor holds it: with what its grid and its tools need of the article.
struct TDeliveryLine : TDeliveryItem {
    TDeliveryLine() = default;
    explicit TDeliveryLine(const TDeliveryItem& Item) : TDeliveryItem(Item) { ReadArticle(); }

    TArticleMeasures Measures;
    Currency MAX_PRICE_NZOK;
    int ARTICLE_GROUP_ID = -1;
    bool HAS_BARCODE = false;
    bool PRINT_BARCODE = false;
    bool EMVS_PRODUCT = false;

    // These are read when the user asks for them.
    Currency LAST_SUPPL_UNIT_PRICE;
    Currency LAST_SALE_PRICE;

    void ReadArticle();
    QString QuantityText() const;
    Currency TotalBuyPrice() const;
    int PacksStatus() const; // a TBarcodesStatus, or -1
    bool LacksPacks() const { return EMVS_PRODUCT && EMVSInfo.ItemsCount() < PacksNeeded(); }
};

struct TDeliveryTotals {
    Currency ToPay;
    Currency AtSalePrices;
    Currency Discount;
    int Packs = 0;
    int Labels = 0;
};

// The editor's own copy of a delivery's lines; the delivery gets them back when the user confirms.
class TDeliveryLines : public TObjectList<TDeliveryLine> {
public:
    explicit TDeliveryLines(const std::vector<TDeliveryItem>& Items);

    std::vector<TDeliveryItem> Items() const;
    TDeliveryTotals Totals() const;
};

// Rounds to two decimals, or to three where the settings ask for that.
Currency RoundBuyPrice(Currency Price);
QString BuyPriceMask();

// The text of a supplier's delivery file with these lines.
QString ExportedDeliveryText(const QList<const TDeliveryLine*>& Lines, bool IsNZOK);
