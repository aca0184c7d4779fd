#pragma once

#include "Src/core/database/LongWork.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"

#include <memory>

// The pharmacy's copy of the distributor's catalogue: goods, promotions, target actions and producers. It is
// only ever replaced as a whole.

// One list of the catalogue: where its rows come from, what they mean, and the tables that they fill.
struct TCatalogueList {
    TRowFile File;
    std::unique_ptr<TRowReader> Rows;
    QStringList Tables;
    bool MayBeEmpty = true;
    std::function<void()> Finish = {}; // stores what Rows has gathered
};
using TCatalogueLists = std::vector<TCatalogueList>;

// Open answers the rows of a list, wherever they come from. It gets the name
// of the list's file, and the rows must tell their values by the tags of
// that file. A list for which it answers null leaves its tables as they are.
using TOpenRows = std::function<std::unique_ptr<TRowReader>(const QString& Name)>;
TCatalogueLists ReadCatalogue(const TOpenRows& Open);

// Reads the seven files as the distributor's server sends them. The file of goods may lie elsewhere.
TCatalogueLists ReadCatalogueFiles(const QString& Folder, const QString& GoodsFile = {});
QStringList CatalogueFileNames();

// Reads all lists before it writes the first row. A catalogue with faults is refused with all of them, and
// the old one stays. The user sees how far it is, and may give it up.
void ReplaceDistributorCatalogue(TCatalogueLists Lists);

// The day of the last replacement; invalid when there was none.
QDate DistributorCatalogueDate();
bool IsDistributorCatalogueDue();

// Takes a discount off all prices of the catalogue. A unit of work of its own, or a part of the caller's.
void ApplyChainPriceDiscount(double Percent);
