#pragma once

#include "Platform/data/MemTable.h"

#include <QColor>

#include <functional>

class TGrid;

// Lists in which the user marks sales, by their column IS_MARKED.

inline const QColor MarkedSaleColour(255, 165, 121);

// Puts a copy of the rows behind the grid. Changed is called when the user has ticked a box.
TMemTable* ShowMarkableRows(TGrid& Grid, TDataSet& Rows, const std::function<void()>& Changed);

std::vector<TMemTable::TRecord> MarkedRows(const TMemTable& Rows); // also those that a filter hides
void SetMark(TMemTable& Rows, bool Marked);                        // of the current row
void SetAllMarks(TMemTable& Rows, bool Marked);                    // of those in sight
