#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"

class TDeliverySale;
class TSale;

// A sale as the papers of a wholesaler list it: line after line, with a row for each lot that it takes from.
// This view keeps no rows of its own, and nothing is written through it.
class TDetailedSale : public IDataView {
public:
    explicit TDetailedSale(TSale& Sale) : FSale(Sale) {}

    int RecordCount() const override;
    const TPropFieldDefs& FieldDefs() const override;
    QVariant GetValue(int Row, const QString& FieldName) const override;

    TDeliverySale* GetRow(int Row) const; // null behind the last row
    void DeleteRow(TDeliverySale& Part);  // with its last lot the line goes, too

private:
    TSale& FSale;
};
