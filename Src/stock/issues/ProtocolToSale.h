#pragma once

#include <functional>

class TIzpisvane;

// Turns a stored protocol into a sale. A service protocol puts its goods back into their lots, which are held
// back from other tills while Sell runs; that answers the sale's ID, or -1. However it ends, the service
// protocol keeps only what the sale has taken.
void TransformProtocolToSale(const TIzpisvane& Protocol, const std::function<int(int InvCorID)>& Sell);

// For Sell, before it stores anything: the ID under which its sale will be found after a crash.
void AnnounceSaleOfProtocol(int InvCorID, int SaleID);

// Ends what workstations that are gone have left open, by what their sales had stored.
void SettleInterruptedProtocolSales();
