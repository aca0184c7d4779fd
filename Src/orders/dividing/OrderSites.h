#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/orders/lines/Wanted.h"

#include <functional>
#include <optional>

class TOrderWindow;
class TWSOrderSettings;

struct TOrderSite {
    int ID = 0;
    QString Name;
};

// A pharmacy of a chain may order in the name of the chain's other sites. Who knows these fills this in;
// without any it orders for itself.
struct TOrderSites {
    std::function<bool()> AreThere = [] { return false; };
    std::function<void()> Edit; // their names, and their logins at the suppliers

    // In whose name an order to that supplier goes. Asked quietly, it is the window's current site. Nothing:
    // the user gave up, or there are none, which it tells.
    std::function<std::optional<TOrderSite>(TOrderWindow& Window, const QString& Supplier, bool IsQuiet)>
        Choose;

    // Puts the site's login at the supplier in place of the pharmacy's own. False, and as it was, when it has
    // none.
    std::function<bool(const TOrderSite& Site, TWSOrderSettings& Login)> LogIn;

    // Has another run of the program order the distributor's goods for the site. Answers the file that it
    // got.
    std::function<QString(const TOrderSite& Site, const std::vector<TWanted>& Wanted, TDeliveryKind Store)>
        OrderFromDistributor;
};
inline TOrderSites OrderSites;
