#pragma once

#include "Src/core/database/LongWork.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"

#include <memory>

// The pharmacy's copy of the distributor's catalogue: goods, promotions, target actions and producers. It is
// only ever replaced as a whole.

// One of its lists: where its rows come from, what they mean, and the tables that they fill.
struct TCatalogueList {
    TRowFile File;
    std::unique_ptr<TRowReader> Rows;
    QStringList Tables;
    bool MayBeEmpty = true;
    std::function<void()> Finish = {}; // stores what the rows have gathered
};
using TCatalogueLists = std::vector<TCatalogueList>;

// Its seven lists, from wherever their rows come: each is asked for by the name of its file, and tells its
// values by the tags there. A list without rows to open leaves its tables as they are.
using TOpenRows = std::function<std::unique_ptr<TRowReader>(const QString& Name)>;
TCatalogueLists ReadCatalogue(const TOpenRows& Open);

// The seven files as the distributor's server sends them. The goods may lie elsewhere.
TCatalogueLists ReadCatalogueFiles(const QString& Folder, const QString& GoodsFile = {});
QStringList CatalogueFileNames();

// Reads all lists before it writes the first row: a catalogue with a fault is refused with all that is wrong,
// and the old one stands. The user sees how far it is, and may give it up.
void ReplaceDistributorCatalogue(TCatalogueLists Lists);

// The day of the last one; invalid when there was none.
QDate DistributorCatalogueDate();
bool IsDistributorCatalogueDue();

// Off all prices of the catalogue. A unit of work of its own, or part of the caller's.
void ApplyChainPriceDiscount(double Percent);
