#pragma once

#include <QList>

class TSaleLine;

// What the user is asked and told about the packs of a sale's lines.

bool ConfirmMissingPacks(const QList<TSaleLine*>& Lines); // false: he stays to scan them

// Names those that the verification system has refused, and why. True: he stays before the receipt.
bool StaysForFailedPacks(const QList<TSaleLine*>& Lines);

QList<int> SuppliedPacks(const QList<TSaleLine*>& Lines); // that the verification system counts as given out

// Back on the shelf as they are, they would be refused at their next sale.
void WarnOfUnsoldPacks(const QList<int>& PackIDs);

void WarnOfSurplusPacks(const QList<TSaleLine*>& Lines);
