#pragma once

#include "Platform/db/Routines.h"

#include <QObject>
#include <QStringList>

#include <functional>

class TDataSet;
class TDVReader;
class TDVWriter;

// Which columns of which table keep which properties of a record. Stands once beside the class; loading,
// storing and streaming run from it.
//
//     const TRecordTable Table{"MEASURE_NAME", {"ID", "NAME", "SHORT_NAME"}};
//     Table.Load(Measure, 7);
//
// The first column is the key; its generator is called like the table, with _ID behind it. "COLUMN=Property"
// names a property that is not called like its column. The order is that of the values in streams; columns
// that don't travel there stand in a second list.
class TRecordTable {
public:
    TRecordTable(const QString& Table, const QStringList& Columns, const QStringList& UnstreamedColumns = {});

    // Columns that are computed from other rows, under the locks of the unit that stores them: the latest
    // value is right, whoever has changed it.
    TRecordTable& Reckons(const QStringList& Columns);

    // Columns that hold null in place of a value that means nothing there. Where a null is loaded, the record
    // keeps the value that it has, which in a new one is its first value.
    using TNullRule = std::function<bool(const QObject& Record, const QVariant& Value)>;
    TRecordTable& NullWhen(const TNullRule& Rule, const QStringList& Columns);

    const QString& Name() const { return FName; }
    int TextLength(const QString& Property) const; // of its column; 0 where it has none, or no text

    bool Load(QObject& Record, int ID) const; // false, and nothing changed, when there is no such row
    // With RDB$RECORD_VERSION as ROW_VERSION among its columns, an unchanged row is recognised at once when
    // the record is stored; without it, the values are compared. Where tables are joined, VersionColumn names
    // the one of this table.
    void LoadFromDataSet(QObject& Record, const TDataSet& DataSet,
                         const QString& VersionColumn = "ROW_VERSION") const;

    // Inserts a record whose key is below one, with the next key, and updates any other. Where the unit of
    // work fails, the record gets its old key back.
    //
    // A record remembers what it was loaded or last stored with, and only the columns that differ from that
    // are written: what another workstation has changed in the others stays. Where another one has deleted
    // the row, or changed one of the columns to write to something else, storing is refused with a sentence
    // that says so. The user knows then, so his next try is stored.
    void Store(QObject& Record) const;

    // Like Store, for tables that extend another one and for reserved keys: a missing row is inserted.
    void StoreRow(const QObject& Record) const;
    void Delete(int ID) const;

    // Some records have rows in several tables, in some of them only at times. Forget says that the record
    // has none in this table, and CountAsLoaded that what has changed since belongs to the loading.
    void Forget(QObject& Record) const;
    void CountAsLoaded(const QObject& Record) const;
    bool IsLoaded(const QObject& Record) const { return !Remembered(Record).isEmpty(); } // or stored
    void DeleteRow(QObject& Record) const; // the record may get another row later

    // Both prepare such a record for storing. Present has just been loaded from the same rows. Rivals tells
    // what both sides have changed, each to something else; once that was told, the next try is stored. When
    // no table has any rivals, TakeOver takes what only others have changed.
    QStringList Rivals(const QObject& Record, const QObject& Present) const;
    void TakeOver(QObject& Record, const QObject& Present) const;

    // Whether the record, or this property, was changed since
    // it was loaded or stored; true for one that never was.
    bool IsChanged(const QObject& Record, const QByteArray& Property = {}) const;

    void WriteToStream(const QObject& Record, TDVWriter& Writer) const;
    void ReadFromStream(QObject& Record, TDVReader& Reader) const;

private:
    struct TColumn {
        QString Name;
        QByteArray Property;
        bool IsReckoned = false;
        TNullRule IsNull = {};
    };

    // The values of the columns, and behind them the version of the row; that is null where it isn't known,
    // or where others have changed the row since the values were read.
    using TMemory = QVariantList;

    const TColumn& Key() const { return FColumns.front(); }
    TMemory Values(const QObject& Record) const;
    TMemory Remembered(const QObject& Record) const; // empty unless it is of the record's present key
    TMemory RememberedOrBlank(const QObject& Record) const;
    bool IsSameRow(const QObject& Record, const QObject& Present) const;
    void Remember(const QObject& Record, const TMemory& Memory) const;
    void Write(const QObject& Record, bool MustExist) const;
    bool UpdateChanged(const QObject& Record, const TMemory& Old,
                       TMemory& New) const; // false when the row is gone
    void RememberAfterRollback(const QObject& Record, const TMemory& Memory) const;
    void RefuseRivals(const QObject& Record, const TMemory& Old, const TMemory& New) const;
    void WriteWhole(TMemory& New) const;

    QString FName;
    QByteArray FMemory; // the name under which records keep what they remember
    QList<TColumn> FColumns;
    qsizetype FStreamed; // so many of the first columns travel in streams
};

// "Докато клиентът беше отворен ...": refuses to write over what others have stored meanwhile.
[[noreturn]] void RefuseOverwriting(const QString& Record, QStringList TheirValues);

// Lets a record that takes the values of another one write only what differs from the rows of that one.
void RememberLike(QObject& Copy, const QObject& Original);
