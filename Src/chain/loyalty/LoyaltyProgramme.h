#pragma once

#include "Src/WS/chain/service/Loyalty.h"

class TCustomer;
class TSale;

// What a customer's card in the chain's loyalty programme brings him here. The functions that ask the service
// keep the user waiting, and raise what went wrong.

void ConnectLoyalty(); // once, when the program starts

bool HasLoyaltyCard(const TCustomer& Customer); // false while the pharmacy takes no part

struct TLoyaltyCard {
    QString Barcode = {};
    bool IsActive = false;
    double Points = 0;
    TLoyaltyScheme Scheme = {};
};
TLoyaltyCard AskLoyaltyCard(const TCustomer& Customer);

TGeneratedPoints AskPoints(const TSale& Sale, const TLoyaltyCard& Card); // a preview, books nothing
// Registers a stored sale. It counts once, even if an answer gets lost and the user tries again.
TGeneratedPoints RegisterForPoints(TSale& Sale, const TLoyaltyCard& Card);
void ShowSalePoints(double OfSale, double OnCard); // in a message that goes by itself

// Turns points into a discount of a sale that isn't stored yet. Its lines can't be changed afterwards. False
// when the user gave up.
bool SpendOnDiscount(TSale& Sale, TLoyaltyCard& Card);
void GiveUpDiscount(const TSale& Sale); // when the sale is given up; the card has lost its points
// The sale has asked for points, and the answer got lost. Settling tells whether it has the discount now.
bool HasDoubtfulDiscount(const TSale& Sale);
bool SettleDoubtfulDiscount(TSale& Sale, TLoyaltyCard& Card);

// Another sale may have got the discount while this one lay interrupted. Then this sale loses it, the user
// hears the new sum, and the result is false.
bool KeepsDiscount(TSale& Sale);
void RefuseLostDiscount(const TSale& Sale); // raises in that case, while the sale is being stored

void SpendOnGoods(const TCustomer& Customer, TLoyaltyCard& Card); // Card learns what is left
