#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"

class TDeliverySale;
class TSale;

// A sale as a wholesaler's papers list it: a row for each lot that a line takes from, line after line. It
// keeps no rows of its own, and nothing is written through it.
class TDetailedSale : public IDataView {
public:
    explicit TDetailedSale(TSale& Sale) : FSale(Sale) {}

    int RecordCount() const override;
    const TPropFieldDefs& FieldDefs() const override;
    QVariant GetValue(int Row, const QString& FieldName) const override;

    TDeliverySale* GetRow(int Row) const; // null past the last
    void DeleteRow(TDeliverySale& Part);  // the last lot of a line takes the line with it

private:
    TSale& FSale;
};
