#pragma once

#include <QString>

// Called when the pharmacist of a new sale was changed by hand. Offers to store his UIN as the user's own, if
// the user has none or may change it. False when the user wants to correct the number first.
bool AcceptDispenserUIN(int UserID, const QString& Old, const QString& New);
