#pragma once

#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>

// Short questions about documents that windows of several subsystems ask.

bool SaleHasPayments(int SaleID);
bool SaleHasInventoriedArticles(int SaleID); // is something that it sold being counted in its store?
bool IsStoreCounted(TDeliveryKind Store);    // does an inventory count the store now?
bool InventoryHasFullInfo(int InvCorID);     // does the protocol know what was found in order, too?

QString GetCustomerName(int CustomerID);

// The supplier who takes automatic orders; -1 when there is none.
int GetDistributorSupplierID();

void GetMonthToDatePeriod(QDate& First, QDate& Last); // from the first of this month to today

// The fund is paid by halves of a month: the 1st to the 15th, and the rest.
void GetHalfMonthPeriod(QDate Day, QDate& First, QDate& Last);
