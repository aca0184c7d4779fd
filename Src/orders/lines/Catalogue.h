#pragma once

#include "Src/orders/lines/OrderLine.h"

#include <memory>

enum class EBy { Code, Article, NZOKCode };

// What one supplier offers now for one store. A catalogue answers for any number of goods at once.
//
//     const auto Catalogue = OpenCatalogue(SupplierID, dkFreeSale);
//     for (const TOffer& Offer : Catalogue->Find(EBy::Code, {"100007", "100012"})) ...
class TCatalogue {
public:
    virtual ~TCatalogue() = default;

    // Answers in no particular order. Goods that the supplier doesn't know are left out. When asked by
    // article, each offer names it.
    virtual std::vector<TOffer> Find(EBy By, const QStringList& Keys) = 0;

    // Gives each line the offer for our article. The offer
    // stays empty when the supplier doesn't know the article.
    void Offer(TOrderLines& Lines);
};

// Opens the distributor's catalogue, or that of a supplier with an ordering service.
std::unique_ptr<TCatalogue> OpenCatalogue(int SupplierID, TDeliveryKind Store);
