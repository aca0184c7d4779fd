#pragma once

#include "Platform/data/DataSet.h"
#include "Src/report-catalogue/ledger/RowsByID.h"

#include <list>

// The rows of a report that the program adds up and puts in order itself, where the server would take several
// times as long. A descendant reads what it needs, numbers its rows from 0 and says how each column is found
// for such a number; values are made only when they are printed or sorted by.
class TReckonedRows : public TDataSet {
public:
    int KnownRows() const override { return static_cast<int>(FOrder.size()); }
    QVariant Value(int Row, int Field) const override { return FValues[Field](FOrder[Row]); }
    using TDataSet::Value;

protected:
    using TValueOf = std::function<QVariant(int Row)>;

    // OrderBy names columns as SQL does: "PACKS DESC, ARTICLE_CYR_NAME".
    TReckonedRows(TTransaction& Transaction, const QString& OrderBy)
        : Transaction(Transaction), FOrderBy(OrderBy)
    {}

    virtual int Reckon() = 0; // answers how many rows there are

    void AddColumn(const QString& Name, TFieldType Type, TValueOf ValueOf);
    // All columns of a table that the descendant keeps.
    void AddColumns(const TRowsByID& Table, const std::function<int(int Row)>& RowOfTable);
    // As a LEFT JOIN of the SELECT's first column to a column that is there already.
    void Join(const QString& KeyColumn, const QString& Sql);

    TTransaction& Transaction;

private:
    TFieldDefs DoOpen() final;
    void DoClose() final { FOrder.clear(); }
    const TValueOf& Column(const QString& Name) const;
    void Sort(int Count);

    const QString FOrderBy;
    TFieldDefs FColumns;
    std::vector<TValueOf> FValues; // one for each of them
    std::list<TRowsByID> FJoined;
    std::vector<int> FOrder;
};
