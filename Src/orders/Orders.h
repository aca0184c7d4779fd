#pragma once

// Goods are ordered from suppliers: by file, from the distributor's server and from ordering services.

void ConnectOrders(); // once, when the program starts

void OpenSupplierOrder(); // the one that is open, an unfinished one, or another

// The distributor answers an order with delivery files, which his server hands out once.
void CheckInternetOrder();        // asks for them now, and offers them for receiving
void OfferWaitingDeliveryFiles(); // those that have come already
