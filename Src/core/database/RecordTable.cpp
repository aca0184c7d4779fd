#include "Src/core/database/RecordTable.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DatabaseSchema.h"

#include <QMetaProperty>
#include <QPointer>

namespace {

constexpr char MemoryPrefix[] = "stored in ";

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
    : FName(Table), FMemory(MemoryPrefix + Table.toLatin1()), FStreamed(Columns.size())
{
    for (const QString& Column : Columns + UnstreamedColumns) {
        const QStringList Parts = Column.split('=');
        FColumns.append({Parts.first(), Parts.last().toLatin1()});
    }
}

int TRecordTable::TextLength(const QString& Property) const
{
    const auto Column = std::ranges::find(FColumns, Property.toLatin1(), &TColumn::Property);
    return Column == FColumns.end() ? 0 : ColumnLength(FName, Column->Name);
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
    Remember(Record, Values(Record));
}

QVariantList TRecordTable::Values(const QObject& Record) const
{
    QVariantList Result;
    Result.reserve(FColumns.size());
    for (const TColumn& Column : FColumns)
        Result += Record.property(Column.Property);
    return Result;
}

QVariantList TRecordTable::Remembered(const QObject& Record) const
{
    const QVariantList Stored = Record.property(FMemory).toList();
    return Stored.value(0) == Record.property(Key().Property) ? Stored : QVariantList();
}

// What a record remembers is no part of its value.
void TRecordTable::Remember(const QObject& Record, const QVariantList& Values) const
{
    const_cast<QObject&>(Record).setProperty(FMemory, Values);
}

void TRecordTable::Store(QObject& Record) const
{
    const QVariant OldKey = Record.property(Key().Property);
    if (OldKey.toInt() < 1) {
        OnRollback([Record = QPointer(&Record), Property = Key().Property, OldKey] {
            if (Record)
                Record->setProperty(Property, OldKey);
        });
        Record.setProperty(Key().Property, NextID(FName + "_ID"));
    }
    Write(Record, true);
}

void TRecordTable::StoreRow(const QObject& Record) const
{
    Write(Record, false);
}

void TRecordTable::Write(const QObject& Record, bool MustExist) const
{
    const QVariantList Old = Remembered(Record), New = Values(Record);
    if (Old.isEmpty() || !UpdateChanged(Old, New)) {
        if (MustExist && !Old.isEmpty())
            throw EError(
                "Записът междувременно е изтрит от друга работна станция и не може да бъде променен.");
        WriteWhole(New);
    }
    OnRollback([Record = QPointer(const_cast<QObject*>(&Record)), Memory = FMemory, Old] {
        if (Record)
            Record->setProperty(Memory, Old);
    });
    Remember(Record, New);
}

bool TRecordTable::UpdateChanged(const QVariantList& Old, const QVariantList& New) const
{
    TParams Params{{Key().Name, New.first()}};
    QStringList Changes;
    for (qsizetype At = 1; At < FColumns.size(); ++At)
        if (New[At] != Old[At]) {
            Changes += QString("%1 = :%1").arg(FColumns[At].Name);
            Params.append({FColumns[At].Name, New[At]});
        }
    if (Changes.isEmpty())
        return RecordExistsByKey(FName, Key().Name, New.first().toInt());
    return !GetQueryValue(QString("UPDATE %1 SET %2 WHERE %3 = :%3 RETURNING %3")
                              .arg(FName, Changes.join(", "), Key().Name),
                          Params)
                .isNull();
}

void TRecordTable::WriteWhole(const QVariantList& Values) const
{
    QStringList Names;
    TParams Params;
    for (qsizetype At = 0; At < FColumns.size(); ++At) {
        Names += FColumns[At].Name;
        Params.append({FColumns[At].Name, Values[At]});
    }
    ExecSQL(QString("UPDATE OR INSERT INTO %1 (%2) VALUES (:%3) MATCHING (%4)")
                .arg(FName, Names.join(", "), Names.join(", :"), Key().Name),
            Params);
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

void RememberLike(QObject& Copy, const QObject& Original)
{
    for (const QByteArray& Name : Original.dynamicPropertyNames())
        if (Name.startsWith(MemoryPrefix))
            Copy.setProperty(Name, Original.property(Name));
}
