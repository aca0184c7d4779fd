#pragma once

#include "Src/chain/orders/ChainOrderForm.h"
#include "Src/counter/closing/SaleHost.h"
#include "Src/counter/saving/TakenBack.h"
#include "Src/WS/chain/service/PartnerOrders.h"

// A partner of the chain orders goods for a patient, and the order is sold here once. The sale is stored with
// its PARTNER_SALE, whether or not the chain hears of it then.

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

// Called while a sale is being stored: raises when another sale has the order.
void RefuseSoldPartnerOrder(int OrderID, int SaleID);

// A listener of OnTakenBack: when a credit note brings goods back, it names the order that they were sold
// for. The chain still counts that as served.
void NamePartnerOrder(const TTakenBack& What);

// Tells the chain what has become of the order. An earlier report may have arrived although its answer was
// lost; then this one raises nothing.
void ReportPartnerOrder(int OrderID, int SaleID, EPartnerOrderResult Result);
