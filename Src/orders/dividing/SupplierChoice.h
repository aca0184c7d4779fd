#pragma once

#include "Src/orders/dividing/OrderSuppliers.h"
#include "Src/orders/lines/OrderLine.h"

#include <QHash>

// What a supplier calls an article of ours, and what he asks for it in either store.
struct TListedArticle {
    QString Code, Name;
    std::optional<Currency> Price, FundPrice; // never 0
    bool IsForFund = false;                   // the supplier's list has a fund code for it
    bool IsPromoted = false, IsZemmy = false;
};

// Reads any number of articles in one statement. Those for which the supplier has no code are left out.
QHash<int, TListedArticle> ReadPriceList(const TOrderSupplier& Supplier, TDeliveryKind Store,
                                         const QList<int>& Articles);
QHash<int, int> ReadPreferredSuppliers(const QList<int>& Articles);

// The supplier's offer for the order, after his rebate. When both stores are compared, it may be the price of
// the other one.
TOffer OfferFrom(const TOrderSupplier& Supplier, const TListedArticle& Listed, TDeliveryKind Store,
                 bool ComparesStores);

const TOffer* OfferOf(const TOrderLine& Line, int SupplierID); // null when the supplier isn't in the list

// The supplier who gets a line: the article's preferred one, else the cheapest, or one before him in the list
// who isn't much dearer. Among equally cheap ones that is the one who has the line already, then the first.
// Null when nobody has a price. The offers stand in the order of the suppliers.
const TOffer* ChooseSupplier(const std::vector<TOffer>& Offers, const TOrderSuppliers& Suppliers,
                             int PreferredID, int PresentID);

// Gives the lines the offers of all suppliers and a supplier who gets them, with one statement for each price
// list. Unless suppliers are chosen anew, a line keeps its supplier, with his last price when he has none
// now. A line without one gets the article's preferred supplier.
struct TComparison {
    TDeliveryKind Store = dkFreeSale;
    bool ComparesStores = false; // except for lines that have to stay in the order's own store
    bool ChoosesAnew = true;
};
void CompareSuppliers(const std::vector<TOrderLine*>& Lines, const TOrderSuppliers& Suppliers,
                      const TComparison& How);
inline constexpr char StaysInStore[] = "SRC_SUPPLIER_USE_SAME_TYPE"; // a key in TOrderLine::More
