#pragma once

#include "Src/core/documents/DeliveryKind.h"

class TArticle;
class TDelivery;
struct TDeliveryItem;

// Saves the receipt with one more lot, like the source but of this article and quantity, and answers the
// lot's ID. Between free sale and the fund's store the settings may give it another sale price.
int ReceiveTransferredLot(TDelivery& Receipt, const TDeliveryItem& Source, TDeliveryKind From,
                          const TArticle& Article, int Quantity);
