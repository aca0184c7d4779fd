#pragma once

class TCustomer;

// For an invoice that is made out over the walk-in customer: who has that ЕИК already is taken, with his
// card. The user is asked where the typed name or address isn't that of the card, and chooses among the
// branches of a firm. False: he wants to look at it again.
bool TakeKnownFirm(TCustomer& Customer);
