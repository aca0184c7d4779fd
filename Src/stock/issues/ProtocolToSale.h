#pragma once

#include <functional>

class TIzpisvane;

// Turns a stored protocol into a sale. A service protocol puts its goods back into their lots, which are held
// back from other tills while Sell runs. Sell answers the sale's ID, or -1. However it ends, the service
// protocol keeps only the goods that were sold.
void TransformProtocolToSale(const TIzpisvane& Protocol, const std::function<int(int InvCorID)>& Sell);

// Called by Sell before it stores anything: notes the ID under which the sale will be found after a crash.
void AnnounceSaleOfProtocol(int InvCorID, int SaleID);

// Ends transformations that workstations have left open which are gone, by what their sales have stored.
void SettleInterruptedProtocolSales();
