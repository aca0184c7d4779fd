#pragma once

#include <QList>

// Makes one sale of several, for one invoice: the lines and the payments of the others go to the newest,
// whose ID is the answer. Stock stays as it is, also that of earlier days. Raises, and changes nothing, where
// the sales would not add up to what they were.
int MergeSales(const QList<int>& SaleIDs);
