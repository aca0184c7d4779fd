#pragma once

#include "Platform/data/Field.h"
#include "Platform/data/FieldDef.h"
#include "Platform/data/RowFilter.h"

#include <QHash>
#include <QObject>

#include <functional>
#include <optional>

// Rows and columns with a current row: what every grid, lookup and bound control works on, whether the rows
// come from a query (TQuery), from memory (TMemTable) or from objects.
//
//     Query.Open();
//     while (!Query.IsEof()) {
//         Total += Query["PRICE"].AsCurrency();
//         Query.Next();
//     }
//
// Rows are read as they are needed: opening a list of 100,000 rows costs its first page. Any row can be read
// without moving the cursor, which is how grids draw.
//
// Editing works on the current row: Edit or Insert, set fields, Post or Cancel. Moving on posts. A hook that
// raises refuses the step; EAbort refuses it silently.
class TDataSet : public QObject {
    Q_OBJECT

public:
    enum class EState { Inactive, Browse, Edit, Insert };
    enum ELocate { Exact = 0, CaseInsensitive = 1, PartialKey = 2 };

    using QObject::QObject;

    void Open();
    void Close();
    bool IsOpen() const { return FState != EState::Inactive; }
    EState State() const { return FState; }
    bool IsHeldStill() const { return FHeld > 0; }
    bool IsEditing() const { return FState == EState::Edit || FState == EState::Insert; }
    // Closes and opens again, on the row with the same KeyFields, else on the one with the same number.
    virtual void Refresh();
    QString KeyFields;

    const TFieldDefs& FieldDefs() const { return FFields; }
    int FieldIndex(const QString& Name) const; // -1 when there is none
    TField Field(const QString& Name);
    TField Field(int Index) { return TField(*this, Index); }
    TField operator[](const QString& Name) { return Field(Name); }

    int Row() const { return FRow; } // from 0; -1 in an empty data set
    bool IsEof() const { return FEof; }
    bool IsEmpty() const { return KnownRows() == 0; }
    void First() { MoveTo(0); }
    void Last() { MoveTo(RowCount() - 1); }
    void Next();
    void Prior();
    void MoveTo(int Row);

    virtual int KnownRows() const = 0; // read so far
    virtual bool HasMore() const { return false; }
    virtual void Fetch(int Rows) {} // reads on until so many rows are known, or all
    int RowCount();                 // reads all

    virtual QVariant Value(int Row, int Field) const = 0;
    QVariant Value(int Row, const QString& Field) const;

    // Makes the first row current that holds these values in these fields, whose names are separated by ';'.
    bool Locate(const QString& Fields, const QVariantList& Values, int Options = Exact);
    bool Locate(const QString& Field, const QVariant& Value, int Options = Exact)
    {
        return Locate(Field, QVariantList{Value}, Options);
    }
    virtual int Find(const QList<int>& Fields, const QVariantList& Values, int Options, int From = 0);

    // A row's identity while the data set stays open, wherever sorting and deleting move the row.
    using TBookmark = quint64;
    TBookmark Bookmark() const { return FRow < 0 ? 0 : RowId(FRow); }
    bool GoTo(TBookmark Bookmark);

    virtual bool CanModify() const { return false; }
    void Edit();
    void Insert(); // before the current row
    void Append();
    void Post();
    void Cancel();
    void Delete();
    void SetValue(int Field, const QVariant& Value);
    void CheckBrowse(); // posts a pending edit

    // Orders the rows by columns separated by ';', each with " desc" behind it where the largest comes first,
    // and stays on the current row. Data sets that can't are put in order by whoever fills them.
    virtual bool CanSort() const { return false; }
    virtual void SortBy(const QString& Columns) {}

    // Shows only the rows that fulfil the filter, until another one is set; stays on the current row while
    // that is among them, else goes to the first.
    virtual bool CanFilter() const { return false; }
    virtual void SetFilter(const TRowFilter& Filter) {}

    // SetFilter for a filter that the user is typing: where finding the rows takes time, this returns at
    // once, and the rows change when they are found.
    virtual void SetFilterSoon(const TRowFilter& Filter) { SetFilter(Filter); }
    virtual bool IsFiltering() const { return false; } // the rows that were asked for aren't there yet

    std::function<void()> BeforeScroll, BeforeEdit, BeforeInsert, OnNewRow, BeforePost, BeforeDelete;

signals:
    void Opened();
    void Closed();
    void RowsFetched(int First, int Last);
    void RowInserted(int Row);
    void RowRemoved(int Row);
    void RowChanged(int Row);
    void Rearranged(); // other rows or another order, under the same columns
    void Scrolled();
    void StateChanged();
    void FieldChanged(int Field);
    void Posted();
    void Deleted();
    void HeldStill(bool Still);

protected:
    virtual TFieldDefs DoOpen() = 0;
    virtual void DoClose() = 0;
    virtual quint64 RowId(int Row) const { return static_cast<quint64>(Row) + 1; }

    // What a data set that can be modified does to its rows. A new row stands in the list from Insert on;
    // Post makes an edit lasting and may raise; Cancel takes back what changed since. DoPost answers where
    // the row is now.
    virtual int DoInsert(int Row);
    virtual void DoEdit(int Row) {}
    virtual void DoSetValue(int Row, int Field, const QVariant& Value);
    virtual int DoPost(int Row, bool IsNew, const QVariantList& OldValues);
    virtual void DoCancel(int Row, bool IsNew, const QVariantList& OldValues);
    virtual void DoDelete(int Row);

    QVariantList CurrentKey(); // the values of the KeyFields; none in an empty data set
    bool Reopen(); // false when the row with the same KeyFields is gone; then the first one is current

    virtual void LeaveEdit() { Cancel(); } // called when the data set is closed

    // True where an edit of one row may change, move or remove
    // others: Rearranged then follows every finished step.
    virtual bool RowsDependOnEachOther() const { return false; }

    void SetRow(int Row);                  // moves the cursor without asking anybody
    int FindRow(TBookmark Bookmark) const; // -1 when the row is gone
    QVariantList Values(int Row) const;

private:
    friend class THeldStill;

    void BeginInsert(int Row);
    void SetState(EState State);
    void TellOfRow(void (TDataSet::*Signal)(int), int Row);

    TFieldDefs FFields;
    QHash<QString, int> FIndexOfName;
    EState FState = EState::Inactive;
    int FRow = -1;
    bool FEof = true;
    int FHeld = 0;
    QVariantList FOldValues;
};

// While one of these lives, grids and bound controls of the data set don't follow it; at the end they catch
// up once. Loops over a shown data set hold it still.
class THeldStill {
public:
    explicit THeldStill(TDataSet& DataSet) : FDataSet(DataSet)
    {
        if (FDataSet.FHeld++ == 0)
            emit FDataSet.HeldStill(true);
    }
    ~THeldStill()
    {
        if (--FDataSet.FHeld == 0)
            emit FDataSet.HeldStill(false);
    }
    THeldStill(const THeldStill&) = delete;

private:
    TDataSet& FDataSet;
};
