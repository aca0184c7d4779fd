#pragma once

#include "Src/orders/chain/ChainAddOn.h"
#include "Src/WS/chain/availability/AvailabilityCheck.h"

// A button that asks what the chain's other pharmacies have of the current line's article.
class TLineAvailability : public TChainAddOn {
public:
    explicit TLineAvailability(TOrderForm& Window);

private:
    ACTION(acChainAvailabilityCheck, "", "Shift+F1");

    TAskedArticle Article() const;
    void acChainAvailabilityCheckExecute() { FCheck.Toggle(); }

    TAvailabilityCheck FCheck{*acChainAvailabilityCheck, [this] { return Article(); }};
};
