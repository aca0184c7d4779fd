#pragma once

#include "Platform/db/Routines.h"

#include <QObject>
#include <QStringList>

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

    const QString& Name() const { return FName; }

    bool Load(QObject& Record, int ID) const; // false, and nothing changed, when there is no such row
    void LoadFromDataSet(QObject& Record, const TDataSet& DataSet) const;

    // Inserts a record whose key is below one, with the next key, and updates any other. Where the statement
    // fails, the record keeps the key that it had.
    void Store(QObject& Record) const;

    // Writes the row of the record's key, new or not: for tables that extend another one, and for reserved
    // keys.
    void StoreRow(const QObject& Record) const;
    void Delete(int ID) const;

    void WriteToStream(const QObject& Record, TDVWriter& Writer) const;
    void ReadFromStream(QObject& Record, TDVReader& Reader) const;

private:
    struct TColumn {
        QString Name;
        QByteArray Property;
    };

    const TColumn& Key() const { return FColumns.front(); }
    QStringList Names() const;
    TParams Values(const QObject& Record) const;

    QString FName;
    QList<TColumn> FColumns;
    qsizetype FStreamed; // the first so many
};
