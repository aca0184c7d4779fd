#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/db/Query.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/WS/chain/service/OrderChain.h"

// What the chain's other pharmacies have of an order's articles, and how much is to be taken from each.

// An article at one of them, in packs. Whole ones can be ordered.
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
    void Distribute(int Packs); // until so many are ordered, from the first on
};

// The sites' answers, which the database keeps while the order is open.
class TChainStock {
public:
    explicit TChainStock(const TSupplierOrder& Order) : FOrder(Order) {}

    void Ask(const QList<int>& Articles);
    void Forget(); // when the order is closed

    struct TTotal {
        double Left = 0, Ordered = 0; // packs
    };
    QHash<int, TTotal> Totals() const; // by article

    // Those that have some: what expires first comes first, then what sells least.
    void Load(int ArticleID, TSiteStocks& Stocks);
    void Save(int ArticleID, const TSiteStocks& Stocks);
    void Clear(int ArticleID); // nothing of it is ordered from them

    TKeyItems Ordered(); // sites from which something is
    std::unique_ptr<TQuery> OpenGoodsOf(int PharmID) const;
    void Sent(int PharmID); // it has got its order

private:
    const TOrderChainSites& Sites();
    QString NameOf(int PharmID);
    TParams Of(const TParams& More = {}) const;
    TParams InStore(const TParams& More = {}) const;

    const TSupplierOrder& FOrder;
    std::optional<TOrderChainSites> FSites;
};
