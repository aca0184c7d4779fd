#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/db/Query.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/WS/chain/service/OrderChain.h"

// What the chain's other pharmacies have of an order's articles, and how much is ordered from each.

// What one pharmacy has of an article, in packs. Only whole packs can be ordered.
struct TSiteStock {
    int PharmID = 0;
    QString Site;
    double Left = 0, Sold = 0;
    QDate Expiry; // the earliest
    int Ordered = 0;

    int Free() const { return qMax(0, static_cast<int>(Left) - Ordered); }
    void Order(double Packs) { Ordered = qBound(0, static_cast<int>(Packs), static_cast<int>(Left)); }
};

class TSiteStocks : public TObjectList<TSiteStock> {
public:
    TSiteStocks();

    int Ordered() const;
    void Distribute(int Packs); // orders from the first site on until this many packs are reached
};

// The sites' answers, which the database keeps while the order is open.
class TChainStock {
public:
    explicit TChainStock(const TSupplierOrder& Order) : FOrder(Order) {}

    void Ask(const QList<int>& Articles);
    void Forget(); // call it when the order is closed

    struct TTotal {
        double Left = 0, Ordered = 0; // packs
    };
    QHash<int, TTotal> Totals() const; // by article

    // Loads the sites that have the article: what expires first comes first, then what sells least.
    void Load(int ArticleID, TSiteStocks& Stocks);
    void Save(int ArticleID, const TSiteStocks& Stocks);
    void Clear(int ArticleID); // orders nothing of the article from the sites any more

    TKeyItems Ordered(); // sites from which something is ordered
    std::unique_ptr<TQuery> OpenGoodsOf(int PharmID) const;
    void Sent(int PharmID); // notes that the site has got its order

private:
    const TOrderChainSites& Sites();
    QString NameOf(int PharmID);
    TParams Of(const TParams& More = {}) const;
    TParams InStore(const TParams& More = {}) const;

    const TSupplierOrder& FOrder;
    std::optional<TOrderChainSites> FSites;
};
