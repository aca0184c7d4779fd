#pragma once

#include <QString>

// The pharmacist of a new sale has been changed by hand. Offers to keep his UIN as the user's own, where that
// has none or may change it. False when the user wants to put it right first.
bool AcceptDispenserUIN(int UserID, const QString& Old, const QString& New);
