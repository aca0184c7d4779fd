#pragma once

#include <QColor>

#include <functional>

class TDataSet;
class TGrid;
class TMemTable;

// Lists in which the user marks sales, by their column IS_MARKED.

inline const QColor MarkedSaleColour(255, 165, 121);

// Puts a copy of the rows behind the grid. Changed is told when the user has ticked a box.
TMemTable* ShowMarkableRows(TGrid& Grid, TDataSet& Rows, const std::function<void()>& Changed);

bool IsMarked(const TDataSet& Rows, int Row);
void SetMark(TDataSet& Rows, bool Marked); // of the current row
void SetAllMarks(TDataSet& Rows, bool Marked);
