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
class TMemTable : public TDataSet {
    Q_OBJECT

public:
    explicit TMemTable(TFieldDefs Fields, QObject* Owner = nullptr);

    void AppendRow(const QVariantList& Values);
    void Clear();

    // Holds for rows that are posted later, too; an empty text leaves the rows in the order of their coming.
    bool CanSort() const override { return true; }
    void SortBy(const QString& Columns) override;

    bool CanFilter() const override { return true; }
    void SetFilter(const TRowFilter& Filter) override;

    // Rows of another data set, column by column name; columns that this table has not are left out.
    void AppendRow(const TDataSet& Source, int Row);
    void CopyFrom(TDataSet& Source); // all of them

    int KnownRows() const override { return static_cast<int>(FRows.size()); }
    QVariant Value(int Row, int Field) const override { return FRows[Row]->Values[Field]; }
    using TDataSet::Value;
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
