#pragma once

#include <QList>
#include <QVariant>

// Makes one sale of several, for one invoice: the lines and the payments of the others go to the newest,
// whose ID is the answer. Stock stays as it is, also that of earlier days. Raises, and changes nothing, where
// the sales would not add up to what they were.
int MergeSales(const QList<int>& SaleIDs);

// Raises for two sales that were paid in different ways. Lists call it before they ask the user.
void RefuseOtherPayment(const QVariant& PaymentType, const QVariant& Wanted);
