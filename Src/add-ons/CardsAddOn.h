#pragma once

#include "Src/counter/closing/SaleAddOn.h"
#include "Src/counter/saving/TakenBack.h"

// The customers' cards in the makers' programmes: what they take off the price, how much may be sold on them,
// and the order that tells the programme of the sale. Null where the pharmacy takes part in none.
std::unique_ptr<TSaleAddOn> MakeCardsAddOn(TSaleHost& Host);

// A listener of OnTakenBack: names the programmes that know of goods which a credit note brings back.
void NameCardProgrammes(const TTakenBack& What);
