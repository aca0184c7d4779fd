#pragma once

#include "Platform/data/DataSet.h"

#include <memory>

// Rows in memory with typed columns, sorted and filtered by any of them. Stays filled when closed; Clear
// empties it. A filter is asked once: rows that come or change later stay in sight.
//
//     TMemTable Table({{"NAME", TFieldType::String, 50}, {"PRICE", TFieldType::Currency}});
//     Table.Open();
//     Table.AppendRow({"Аспирин", Currency(3)});
//     Table.SortBy("PRICE desc;NAME");
//
// Who works on the rows reads all of them by Rows(). By their numbers only those in sight are reached, in the
// order in which they are shown: that is for grids, prints and exports, which have a TDataSet&.
class TMemTable : public TDataSet {
    Q_OBJECT

public:
    // A row as it was when it was asked for.
    class TRecord {
    public:
        QVariant operator[](const QString& Field) const { return FValues.value(FTable->IndexOf(Field)); }
        const QVariantList& Values() const { return FValues; }

    private:
        friend class TMemTable;
        TRecord(const TMemTable& Table, const QVariantList& Values) : FTable(&Table), FValues(Values) {}

        const TMemTable* FTable;
        QVariantList FValues;
    };

    explicit TMemTable(TFieldDefs Fields, QObject* Owner = nullptr);

    std::vector<TRecord> Rows() const; // in the order of their coming, whatever is filtered and sorted
    TRecord Current() const;           // nulls where there is no current row

    // Makes each row in sight the current one in its turn and has it changed. The rows keep their places
    // meanwhile, whatever they are sorted by.
    void ChangeShown(const std::function<void()>& Change);

    // Empties the table, has it filled anew and stays at the same height.
    void Refill(const std::function<void()>& Fill);

    void AppendRow(const QVariantList& Values);
    void Clear();

    // The order holds for rows that are posted later, too; an
    // empty text leaves the rows in the order of their coming.
    bool CanSort() const override { return true; }
    void SortBy(const QString& Columns) override;

    bool CanFilter() const override { return true; }
    void SetFilter(const TRowFilter& Filter) override;

    // Copies a row of another data set by the names of its
    // columns; columns that this table lacks are left out.
    void AppendRow(const TDataSet& Source, int Row);
    void CopyFrom(TDataSet& Source); // all its rows

    bool CanModify() const override { return true; }

protected:
    TFieldDefs DoOpen() override { return FFields; }
    void DoClose() override {}
    quint64 RowId(int Row) const override { return FRows[Row]->Id; }
    int DoInsert(int Row) override;
    void DoSetValue(int Row, int Field, const QVariant& Value) override;
    int DoPost(int Row, bool IsNew, const QVariantList& OldValues) override;
    void DoDelete(int Row) override;

private:
    int KnownRows() const override { return static_cast<int>(FRows.size()); }
    QVariant Value(int Row, int Field) const override { return FRows[Row]->Values[Field]; }
    using TDataSet::IsEof;
    using TDataSet::MoveTo;
    using TDataSet::Next;
    using TDataSet::Prior;
    using TDataSet::Row;
    using TDataSet::RowCount;
    using TDataSet::Value;

    struct TRow {
        quint64 Id;
        QVariantList Values;
    };
    struct TSortColumn {
        int Field;
        bool Descending;
    };

    bool Before(const TRow& A, const TRow& B) const;
    int IndexOf(const QString& Name) const;
    void Arrange();

    const TFieldDefs FFields;
    std::vector<std::unique_ptr<TRow>> FRows;
    std::vector<std::unique_ptr<TRow>> FLeftOut; // by the filter
    std::vector<TSortColumn> FSort;
    quint64 FLastId = 0;
};
