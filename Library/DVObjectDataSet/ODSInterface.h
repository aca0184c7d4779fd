#pragma once

#include "Library/values/Value.h"

#include <QByteArray>
#include <QList>
#include <QMetaType>
#include <QString>

#include <vector>

// The kind of a column's values. Bytes and VarBytes have a place in the numbering but carry nothing.
enum class EPropKind : quint8 {
    None,
    String,
    SmallInt,
    Integer,
    Word,
    Boolean,
    Float,
    Currency,
    Bcd,
    Date,
    Time,
    DateTime,
    Bytes,
    VarBytes,
    Blob,
    Memo,
    Graphic,
    FormattedMemo,
    LargeInt
};

EPropKind KindOf(QMetaType Type); // raises for a type that no column can show

struct TPropFieldDef {
    QString Name;
    EPropKind Kind = EPropKind::None;
    int Size = 0; // of a text, in characters
    bool Required = false;
};

using TPropFieldDefs = std::vector<TPropFieldDef>;

int FindFieldDef(const TPropFieldDefs& Defs,
                 const QString& Name); // without regard to case; -1 when there is none

TValue ToValue(const QVariant& Value); // a time of day becomes that time on day 0

class IDataEdit;
class IDataView;

enum class EDataChange : quint8 { Edit = 1, Insert, Delete, Post, Cancel, Reset };

class IDataViewNotify {
public:
    // Index is the row that came or went, else -1.
    virtual void DataChanged(IDataView& Sender, EDataChange Kind, int Index) = 0;
    virtual void DataViewGone(IDataView& Sender) = 0; // the list is being freed

protected:
    ~IDataViewNotify() = default;
};

// A list of objects as rows and columns: the lines of a sale, the lots of a line.
// TObjectView puts it behind a grid, sorted and filtered if wanted. Most lists are
// a TObjectList and need no code for this; a document whose rows come from several
// places implements it by hand, with IDataEdit beside it when rows can be changed.
//
// A list belongs to its document. Whoever shows it forgets it when it is freed.
class IDataView {
public:
    IDataView() = default;
    IDataView(const IDataView&) = delete;
    virtual ~IDataView();

    virtual int RecordCount() const = 0;
    virtual const TPropFieldDefs& FieldDefs() const = 0;
    virtual QVariant GetValue(int Row, const QString& FieldName) const = 0;

    // Sorting and filtering read a column of FieldDefs with this, row by row.
    virtual TValue ReadValue(int Row, int Field) const
    {
        return ToValue(GetValue(Row, FieldDefs()[Field].Name));
    }
    virtual QByteArray GetBlob(int Row, const QString& FieldName) const
    {
        return GetValue(Row, FieldName).toByteArray();
    }

    virtual void Refresh() { Notify(EDataChange::Reset); }
    virtual IDataEdit* GetDataEdit(); // none when the rows can only be read

    // The identity of a row, which stays with its object wherever the row goes, if the list can tell.
    virtual quint64 RowId(int Row) const { return static_cast<quint64>(Row) + 1; }

    void AddListener(IDataViewNotify& Listener);
    void RemoveListener(IDataViewNotify& Listener);

protected:
    void Notify(EDataChange Kind, int Index = -1);

private:
    QList<IDataViewNotify*> FListeners;
};

// How the rows of such a list are changed. A new row stands in the list at once; Cancel removes it again.
class IDataEdit {
public:
    virtual ~IDataEdit() = default;

    virtual int Append() = 0; // the new row, or -1 from a list that doesn't grow
    virtual void Insert(int Index) = 0;
    virtual void Delete(int Index) = 0;
    virtual void Edit() = 0;
    virtual void Post() = 0;
    virtual void Cancel() = 0;
    virtual void SetValue(int Row, const QString& FieldName, const QVariant& Value) = 0;
    virtual void SetBlob(int Row, const QString& FieldName, const QByteArray& Bytes)
    {
        SetValue(Row, FieldName, Bytes);
    }
};
