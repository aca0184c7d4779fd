#pragma once

#include <QList>

class TSaleLine;

// What the user is asked and told about the packs of a sale's lines.

bool ConfirmMissingPacks(const QList<TSaleLine*>& Lines); // false: he stays to scan them

// A customer may take a pack from one till to another, and both would sell it. True: he stays.
bool StaysForPacksSoldElsewhere(const QList<TSaleLine*>& Lines, int SaleID);

// Names those that the verification system has refused, and why. True: he stays before the receipt.
bool StaysForFailedPacks(const QList<TSaleLine*>& Lines);

QList<int> SuppliedPacks(const QList<TSaleLine*>& Lines); // that the verification system counts as given out

// Back on the shelf as they are, they would be refused at their next sale. Those that another till has sold
// aren't named.
void WarnOfUnsoldPacks(const QList<int>& PackIDs);

void WarnOfSurplusPacks(const QList<TSaleLine*>& Lines);
