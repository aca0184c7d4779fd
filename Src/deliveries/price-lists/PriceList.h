#pragma once

#include "Platform/db/Query.h"
#include "Src/core/files/RowFile.h"

// What a supplier offers, and at what prices.

// Lists the supplier's goods beside the pharmacy's articles.
// The chain's warehouse has its catalogue as its list.
std::unique_ptr<TQuery> OpenPriceList(int SupplierID);
QDateTime GetPriceListDate(int SupplierID); // invalid when there is none
bool IsChainWarehouse(int SupplierID);

// Replaces the supplier's list by the file, read in his stored format. After a failure the old list stays.
// Goods with a price that can't be read are left out, and come back as faults.
TRowFaults ImportPriceList(int SupplierID, const QString& FileName,
                           const std::function<void(int Percent)>& OnProgress = {});

// Takes "12,50 лв." and "5%", too; 0 for an empty text; raises for others that are no price.
Currency ParsePriceValue(QString Text);

// Links goods without an article with the one that has the same code of the fund.
void LinkPriceListByNZOKCodes(int SupplierID, bool InactiveToo);
