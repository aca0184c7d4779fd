#pragma once

#include "Src/core/documents/DeliveryKind.h"

class TArticle;
class TDelivery;
struct TDeliveryItem;

// Adds a lot to the receipt, with the source's data but this article and quantity, and saves it. Answers the
// lot's ID. Between free sale and the fund's store, the settings may give the lot another sale price.
int ReceiveTransferredLot(TDelivery& Receipt, const TDeliveryItem& Source, TDeliveryKind From,
                          const TArticle& Article, int Quantity);
