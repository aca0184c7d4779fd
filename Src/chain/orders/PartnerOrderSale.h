#pragma once

#include "Src/chain/orders/ChainOrderForm.h"
#include "Src/counter/closing/SaleHost.h"
#include "Src/counter/saving/TakenBack.h"
#include "Src/WS/chain/service/PartnerOrders.h"

// What a partner of the chain has ordered for a patient becomes a sale here, once. The sale's PARTNER_SALE is
// stored with it, whether or not the chain hears of it then.

struct TPartnerOrderSource : TSaleSource {
    bool MayBeWholesale() const override { return true; }
    int BuyerID() const override { return CustomerID; }

    int OrderID = -1;
    int CustomerID = -1; // -1: the walk-in customer
    QList<TGrantedArticle> Granted;
};

// Lets the user grant the order or refuse it. Null when there is nothing to sell. An order that was sold here
// already isn't sold again; where the chain doesn't know of that sale, it is told now.
std::unique_ptr<TSaleSource> ServePartnerOrder(int OrderID);
std::unique_ptr<TSaleSource> AskForPartnerOrder(); // the same for a number that the user types

// Inside the unit of work that stores a sale: raises when another sale has the order.
void RefuseSoldPartnerOrder(int OrderID, int SaleID);

// A listener of OnTakenBack: names the order of a sale that a credit note brings back. The chain counts it as
// served.
void NamePartnerOrder(const TTakenBack& What);

// Tells the chain what has become of the order. An earlier report whose answer was lost counts.
void ReportPartnerOrder(int OrderID, int SaleID, EPartnerOrderResult Result);
