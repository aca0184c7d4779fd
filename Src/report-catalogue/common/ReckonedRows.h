#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"

// Rows that a report works out in memory when it opens them, for layouts as if they came from a query:
//
//     class TStockByLots : public TReckonedRows<TStockLine> {
//         void Reckon() override { ... Lines.Add() = {...}; }
//     };
//
//     AddRows("Lots", std::make_unique<TStockByLots>(..., P.SortExpression));
template <typename TLine>
class TReckonedRows : public TObjectView {
public:
    // OrderBy is what stands behind ORDER BY: columns, some of them with DESC.
    TReckonedRows(std::vector<TObjectColumn<TLine>> Columns, QString OrderBy) : Lines(std::move(Columns))
    {
        SetDataView(&Lines);
        SetIndexFieldNames(OrderBy.replace(", ", ";"));
    }

protected:
    virtual void Reckon() = 0; // fills Lines, which are empty

    TObjectList<TLine> Lines;

private:
    TFieldDefs DoOpen() override
    {
        Lines.Clear();
        Reckon();
        Lines.Refresh();
        return TObjectView::DoOpen();
    }
};
