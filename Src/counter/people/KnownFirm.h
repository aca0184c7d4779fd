#pragma once

class TCustomer;

// For an invoice that is made out over the walk-in customer: if somebody has the typed ЕИК already, he
// becomes the customer. The user is asked when the typed name or address isn't the stored one, and chooses
// among the branches of a firm. False when he wants to look at the data again.
bool TakeKnownFirm(TCustomer& Customer);
