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

    // In no particular order. What he doesn't know is left out; asked by article, each offer names it.
    virtual std::vector<TOffer> Find(EBy By, const QStringList& Keys) = 0;

    // Gives each line its offer by our article; a line that he doesn't know keeps an empty one.
    void Offer(TOrderLines& Lines);
};

std::unique_ptr<TCatalogue> OpenCatalogue(int SupplierID,
                                          TDeliveryKind Store); // the distributor's or a service's
