#include "Src/core/database/RecordTable.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QMetaProperty>

namespace {

QVariant ReadValue(TDVReader& Reader, int Type)
{
    if (Type == qMetaTypeId<Currency>())
        return Reader.ReadCurrency();
    switch (Type) {
    case QMetaType::Int:
        return Reader.ReadInteger();
    case QMetaType::LongLong:
        return Reader.ReadInt64();
    case QMetaType::Bool:
        return Reader.ReadBoolean();
    case QMetaType::Double:
        return Reader.ReadFloat();
    case QMetaType::QDate:
    case QMetaType::QDateTime:
        return Reader.ReadDate();
    default:
        return Reader.ReadString();
    }
}

void WriteValue(TDVWriter& Writer, const QVariant& Value)
{
    if (Value.typeId() == qMetaTypeId<Currency>())
        return Writer.WriteCurrency(Value.value<Currency>());
    switch (Value.typeId()) {
    case QMetaType::Int:
        return Writer.WriteInteger(Value.toInt());
    case QMetaType::LongLong:
        return Writer.WriteInt64(Value.toLongLong());
    case QMetaType::Bool:
        return Writer.WriteBoolean(Value.toBool());
    case QMetaType::Double:
        return Writer.WriteFloat(Value.toDouble());
    case QMetaType::QDate:
        return Writer.WriteDate(Value.toDate());
    case QMetaType::QDateTime:
        return Writer.WriteDate(Value.toDateTime());
    default:
        return Writer.WriteString(Value.toString());
    }
}

// A flag column holds 'T' or 'F'; a null leaves the property empty.
void SetProperty(QObject& Record, const QByteArray& Name, QVariant Value)
{
    const QMetaProperty Property = Record.metaObject()->property(Record.metaObject()->indexOfProperty(Name));
    if (Property.typeId() == QMetaType::Bool && Value.typeId() == QMetaType::QString)
        Value = Value.toString() == "T";
    Check(Property.write(&Record, Value.isNull() ? QVariant(Property.metaType()) : Value),
          QString("%1 can't hold the value of its column").arg(Name));
}

} // namespace

TRecordTable::TRecordTable(const QString& Table, const QStringList& Columns,
                           const QStringList& UnstreamedColumns)
    : FName(Table), FStreamed(Columns.size())
{
    for (const QString& Column : Columns + UnstreamedColumns) {
        const QStringList Parts = Column.split('=');
        FColumns.append({Parts.first(), Parts.last().toLatin1()});
    }
}

bool TRecordTable::Load(QObject& Record, int ID) const
{
    const auto Row =
        OpenQuery(QString("SELECT * FROM %1 WHERE %2 = :ID").arg(FName, Key().Name), {{"ID", ID}});
    if (Row->IsEmpty())
        return false;
    LoadFromDataSet(Record, *Row);
    return true;
}

void TRecordTable::LoadFromDataSet(QObject& Record, const TDataSet& DataSet) const
{
    for (const TColumn& Column : FColumns)
        SetProperty(Record, Column.Property, DataSet.Value(DataSet.Row(), Column.Name));
}

QStringList TRecordTable::Names() const
{
    QStringList Result;
    for (const TColumn& Column : FColumns)
        Result += Column.Name;
    return Result;
}

TParams TRecordTable::Values(const QObject& Record) const
{
    TParams Result;
    for (const TColumn& Column : FColumns)
        Result.append({Column.Name, Record.property(Column.Property)});
    return Result;
}

void TRecordTable::Store(QObject& Record) const
{
    const QVariant OldKey = Record.property(Key().Property);
    if (OldKey.toInt() < 1)
        Record.setProperty(Key().Property, NextID(FName + "_ID"));
    try {
        StoreRow(Record);
    } catch (...) {
        Record.setProperty(Key().Property, OldKey);
        throw;
    }
}

void TRecordTable::StoreRow(const QObject& Record) const
{
    ExecSQL(QString("UPDATE OR INSERT INTO %1 (%2) VALUES (:%3) MATCHING (%4)")
                .arg(FName, Names().join(", "), Names().join(", :"), Key().Name),
            Values(Record));
}

void TRecordTable::Delete(int ID) const
{
    ExecSQL(QString("DELETE FROM %1 WHERE %2 = :ID").arg(FName, Key().Name), {{"ID", ID}});
}

void TRecordTable::WriteToStream(const QObject& Record, TDVWriter& Writer) const
{
    for (const TColumn& Column : FColumns.first(FStreamed))
        WriteValue(Writer, Record.property(Column.Property));
}

void TRecordTable::ReadFromStream(QObject& Record, TDVReader& Reader) const
{
    for (const TColumn& Column : FColumns.first(FStreamed))
        Record.setProperty(Column.Property, ReadValue(Reader, Record.property(Column.Property).typeId()));
}
