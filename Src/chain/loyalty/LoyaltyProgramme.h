#pragma once

#include "Src/WS/chain/service/Loyalty.h"

class TCustomer;
class TSale;

// What a customer's card in the chain's loyalty programme brings him here. All but the first two ask the
// service while the user waits, and raise what went wrong.

void ConnectLoyalty(); // once, when the program starts

bool HasLoyaltyCard(const TCustomer& Customer); // and the pharmacy takes part

struct TLoyaltyCard {
    QString Barcode = {};
    bool IsActive = false;
    double Points = 0;
    TLoyaltyScheme Scheme = {};
};
TLoyaltyCard AskLoyaltyCard(const TCustomer& Customer);

TGeneratedPoints AskPoints(const TSale& Sale, const TLoyaltyCard& Card); // a preview, books nothing
// Of a stored sale. Tried again after a lost answer it still counts once.
TGeneratedPoints RegisterForPoints(TSale& Sale, const TLoyaltyCard& Card);
void ShowSalePoints(double OfSale, double OnCard); // for a while, to the customer, too

// Points become a discount of a sale that isn't stored yet; nobody changes its lines afterwards. False when
// the user gave up.
bool SpendOnDiscount(TSale& Sale, TLoyaltyCard& Card);
void GiveUpDiscount(const TSale& Sale); // with its sale; the points are gone
// Points were asked for, and the answer got lost. Settling tells whether the sale has the discount now.
bool HasDoubtfulDiscount(const TSale& Sale);
bool SettleDoubtfulDiscount(TSale& Sale, TLoyaltyCard& Card);

// Another sale may have got the discount while this one lay interrupted. Then it is taken off again, the user
// hears the new sum, and the answer is false.
bool KeepsDiscount(TSale& Sale);
void RefuseLostDiscount(const TSale& Sale); // the same in the unit that stores it, where nobody can be asked

void SpendOnGoods(const TCustomer& Customer, TLoyaltyCard& Card); // which keeps the points that are left
