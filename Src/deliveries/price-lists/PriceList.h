#pragma once

#include "Platform/db/Query.h"
#include "Src/core/files/RowFile.h"

// What a supplier offers, and at what prices.

// With the pharmacy's articles beside the supplier's. The chain's warehouse has its catalogue for a list.
std::unique_ptr<TQuery> OpenPriceList(int SupplierID);
QDateTime GetPriceListDate(int SupplierID); // invalid when there is none
bool IsChainWarehouse(int SupplierID);

// Replaces the supplier's list by the file, read in his stored format. After a failure the old list stands.
// Goods with a price that can't be read are left out, and come back as faults.
TRowFaults ImportPriceList(int SupplierID, const QString& FileName,
                           const std::function<void(int Percent)>& OnProgress = {});

Currency ParsePriceValue(QString Text); // also "12,50 лв." and "5%"; 0 for an empty one, else it raises

// Links what has no article yet with the one that has the same code of the fund.
void LinkPriceListByNZOKCodes(int SupplierID, bool InactiveToo);
