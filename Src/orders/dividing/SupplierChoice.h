#pragma once

#include "Src/orders/dividing/OrderSuppliers.h"
#include "Src/orders/lines/OrderLine.h"

#include <QHash>

// What a supplier calls an article of ours, and asks for it in either store.
struct TListedArticle {
    QString Code, Name;
    std::optional<Currency> Price, FundPrice; // never 0
    bool IsForFund = false;                   // it has a fund code in his list
    bool IsPromoted = false, IsZemmy = false;
};

// Of any number of articles in one statement; those that he has no code for are left out.
QHash<int, TListedArticle> ReadPriceList(const TOrderSupplier& Supplier, TDeliveryKind Store,
                                         const QList<int>& Articles);
QHash<int, int> ReadPreferredSuppliers(const QList<int>& Articles);

// At which price the order gets it from him, after his rebate. Comparing both stores, it may be that of the
// other one.
TOffer OfferFrom(const TOrderSupplier& Supplier, const TListedArticle& Listed, TDeliveryKind Store,
                 bool ComparesStores);

const TOffer* OfferOf(const TOrderLine& Line, int SupplierID); // null for who isn't in the list

// Who gets a line: the article's preferred supplier, else the cheapest, else one before him who isn't much
// dearer. Of equally cheap ones it is the one who has it already, then the first. Null when nobody has a
// price. The offers stand in the order of the suppliers.
const TOffer* ChooseSupplier(const std::vector<TOffer>& Offers, const TOrderSuppliers& Suppliers,
                             int PreferredID, int PresentID);

// Gives the lines the offers of all suppliers and one who gets them, by one statement for each price list.
// Unless they are chosen anew, a line keeps whom it has, at his last price where he has none now, and one
// without any gets its preferred supplier.
struct TComparison {
    TDeliveryKind Store = dkFreeSale;
    bool ComparesStores = false; // but for lines that are to stay with the order's own
    bool ChoosesAnew = true;
};
void CompareSuppliers(const std::vector<TOrderLine*>& Lines, const TOrderSuppliers& Suppliers,
                      const TComparison& How);
inline constexpr char StaysInStore[] = "SRC_SUPPLIER_USE_SAME_TYPE"; // in TOrderLine::More
