#pragma once

#include "Platform/data/DataSet.h"
#include "Platform/grid/GridColumn.h"

#include <QAbstractTableModel>
#include <QPointer>

// Shows a data set's known rows to the table view. It follows the data set's signals and never reads ahead by
// itself; while the data set is held still it waits, and then starts afresh.
class TGridModel : public QAbstractTableModel {
    Q_OBJECT

public:
    explicit TGridModel(TGridColumns Columns, QObject* Owner);

    void SetDataSet(TDataSet* DataSet);
    TDataSet* DataSet() const { return FDataSet; }
    bool IsFollowing() const { return FFollowing; }

    const TGridColumns& Columns() const { return FColumns; }
    const TGridColumn& Column(int Index) const { return FColumns[Index]; }
    int ColumnIndex(const QString& Field) const; // -1 when there is none
    void Insert(int Index, const TGridColumn& Column);
    void Remove(int Index);
    void Change(int Index, const TColumnWord& Word);

    bool HasRow(int Row) const { return FDataSet && FDataSet->IsOpen() && Row < FDataSet->KnownRows(); }
    int FieldIndex(int Column) const; // -1: the data set lacks the field
    TFieldType FieldType(int Column) const;
    QVariant Value(int Row, int Column) const;
    QVariant SumOf(int Column) const; // of the rows that are known
    QString Text(int Row, int Column) const;
    Qt::Alignment Alignment(int Column) const;
    bool IsCheckBox(int Column) const; // described so, or over a boolean field
    bool IsChecked(int Row, int Column) const;

    int rowCount(const QModelIndex& Parent = {}) const override { return Parent.isValid() ? 0 : FRows; }
    int columnCount(const QModelIndex& Parent = {}) const override;
    Qt::ItemFlags flags(const QModelIndex& Index) const override;
    QVariant data(const QModelIndex& Index, int Role) const override;
    QVariant headerData(int Section, Qt::Orientation Direction, int Role) const override;

signals:
    void ReadingAnew(); // the rows are still there, RowsReset follows
    void RowsReset();   // other rows, or another order
    void RowsChanged();

private:
    void Reset();
    void FindFields();
    void RemoveRow(int Row);
    void AddRows(int At, int Count);

    QPointer<TDataSet> FDataSet;
    TGridColumns FColumns;
    bool FAllFields; // nothing was declared: the columns are those of the data set
    std::vector<int> FFieldIndexes;
    int FRows = 0;
    bool FFollowing = false;
};
