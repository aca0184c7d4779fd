#pragma once

#include "Src/counter/document/SaleLine.h"

// A lot part that the customer paid for alone. A credit note can take back some of it, or lower its price.
class TFreeSalePart : public TLotPart {
public:
    virtual Currency TotalAt(Currency PackPrice,
                             int Quantity) const = 0; // with the part's discount and its roundings
};
