#pragma once

#include "Platform/grid/GridColumn.h"

// What is in stock now in the store :STORE (0 for all): a row for each lot, or for each article and store
// with the average of its prices.
QString StockListSql(bool PerLot);
TGridColumns StockListColumns();
