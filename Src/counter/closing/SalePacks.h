#pragma once

#include <QList>

class TSaleLine;

// What the user is asked and told about the packs of a sale's lines.

int MissingPacks(const TSaleLine& Line);                  // that must still be scanned for it
bool ConfirmMissingPacks(const QList<TSaleLine*>& Lines); // when false, the user stays to scan them

// Looks for packs that another till has sold: a customer may take a pack from one till to another. True when
// the user stays.
bool StaysForPacksSoldElsewhere(const QList<TSaleLine*>& Lines, int SaleID);

// Names packs that the verification system has refused, and why. True when the user stays before the receipt.
bool StaysForFailedPacks(const QList<TSaleLine*>& Lines);

QList<int> SuppliedPacks(const QList<TSaleLine*>& Lines); // already reported as given out

// Warns of packs that go back on the shelf but still count as given out: their next sale would be refused.
// Packs that another till has sold aren't named.
void WarnOfUnsoldPacks(const QList<int>& PackIDs);

void WarnOfSurplusPacks(const QList<TSaleLine*>& Lines);
