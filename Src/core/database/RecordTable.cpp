#include "Src/core/database/RecordTable.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Platform/values/TypedText.h"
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
QVariant ForProperty(const QMetaProperty& Property, const QVariant& Value)
{
    if (Value.isNull())
        return QVariant(Property.metaType());
    return Property.typeId() == QMetaType::Bool && Value.typeId() == QMetaType::QString
               ? Value.toString() == "T"
               : Value;
}

QMetaProperty PropertyOf(const QObject& Record, const QByteArray& Name)
{
    return Record.metaObject()->property(Record.metaObject()->indexOfProperty(Name));
}

// The value as the user knows it from the windows; empty for IDs and flags, which he sees in other words.
QString ShownValue(const QString& Column, const QVariant& Value)
{
    const bool IsShown = !Column.endsWith("ID") && Value.typeId() != QMetaType::Bool;
    return IsShown ? ValueToText(Value, EditTypeOf(Value.metaType()), {}) : QString();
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
        OpenQuery(QString("SELECT T.*, T.RDB$RECORD_VERSION ROW_VERSION FROM %1 T WHERE %2 = :ID")
                      .arg(FName, Key().Name),
                  {{"ID", ID}});
    if (Row->IsEmpty())
        return false;
    LoadFromDataSet(Record, *Row);
    return true;
}

void TRecordTable::LoadFromDataSet(QObject& Record, const TDataSet& DataSet,
                                   const QString& VersionColumn) const
{
    for (const TColumn& Column : FColumns) {
        const QMetaProperty Property = PropertyOf(Record, Column.Property);
        const QVariant Value = DataSet.Value(DataSet.Row(), Column.Name);
        if (Column.IsNull && Value.isNull())
            continue;
        Check(Property.write(&Record, ForProperty(Property, Value)),
              QString("%1 can't hold the value of its column").arg(Column.Property));
    }
    TMemory Memory = Values(Record);
    if (const int Version = DataSet.FieldIndex(VersionColumn); Version >= 0)
        Memory.last() = DataSet.Value(DataSet.Row(), Version);
    Remember(Record, Memory);
}

TRecordTable& TRecordTable::Reckons(const QStringList& Columns)
{
    for (TColumn& Column : FColumns)
        Column.IsReckoned |= Columns.contains(Column.Name);
    return *this;
}

TRecordTable& TRecordTable::NullWhen(const TNullRule& Rule, const QStringList& Columns)
{
    for (TColumn& Column : FColumns)
        if (Columns.contains(Column.Name))
            Column.IsNull = Rule;
    return *this;
}

TRecordTable::TMemory TRecordTable::Values(const QObject& Record) const
{
    TMemory Result;
    Result.reserve(FColumns.size() + 1);
    for (const TColumn& Column : FColumns) {
        const QVariant Value = Record.property(Column.Property);
        Result += Column.IsNull && Column.IsNull(Record, Value) ? QVariant() : Value;
    }
    return Result += QVariant();
}

TRecordTable::TMemory TRecordTable::Remembered(const QObject& Record) const
{
    const TMemory Stored = Record.property(FMemory).toList();
    return Stored.value(0) == Record.property(Key().Property) ? Stored : TMemory();
}

// Takes a constant record: what it remembers is no part of its value.
void TRecordTable::Remember(const QObject& Record, const TMemory& Memory) const
{
    const_cast<QObject&>(Record).setProperty(FMemory, Memory);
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
    const TMemory Old = Remembered(Record);
    TMemory New = Values(Record);
    if (Old.isEmpty() || !UpdateChanged(Record, Old, New)) {
        if (MustExist && !Old.isEmpty())
            throw EError(
                "Записът междувременно е изтрит от друга работна станция и не може да бъде променен.");
        WriteWhole(New);
    }
    RememberAfterRollback(Record, Old);
    Remember(Record, New);
}

void TRecordTable::RememberAfterRollback(const QObject& Record, const TMemory& Memory) const
{
    OnRollback([Record = QPointer(const_cast<QObject*>(&Record)), Name = FMemory, Memory] {
        if (Record)
            Record->setProperty(Name, Memory);
    });
}

bool TRecordTable::UpdateChanged(const QObject& Record, const TMemory& Old, TMemory& New) const
{
    TParams Params{{Key().Name, New.first()}};
    QStringList Changes;
    for (qsizetype At = 1; At < FColumns.size(); ++At)
        if (New[At] != Old[At]) {
            Changes += QString("%1 = :%1").arg(FColumns[At].Name);
            Params.append({FColumns[At].Name, New[At]});
        }
    if (Changes.isEmpty()) {
        New.last() = Old.last();
        return RecordExistsByKey(FName, Key().Name, New.first().toInt());
    }
    const QString Update = QString("UPDATE %1 SET %2 WHERE %3 = :%3 %4 RETURNING RDB$RECORD_VERSION")
                               .arg(FName, Changes.join(", "), Key().Name);
    if (!Old.last().isNull()) {
        New.last() = GetQueryValue(Update.arg("AND RDB$RECORD_VERSION = :LOADED_VERSION"),
                                   Params + TParams{{"LOADED_VERSION", Old.last()}});
        if (!New.last().isNull())
            return true;
    }
    RefuseRivals(Record, Old, New);
    return !GetQueryValue(Update.arg(QString()), Params).isNull();
}

// Refuses to store where others, too, have changed what this record changes.
void TRecordTable::RefuseRivals(const QObject& Record, const TMemory& Old, const TMemory& New) const
{
    const auto Row = OpenQuery(QString("SELECT * FROM %1 WHERE %2 = :ID WITH LOCK").arg(FName, Key().Name),
                               {{"ID", New.first()}});
    if (Row->IsEmpty())
        return;
    TMemory Seen = Old;
    QStringList Rivals;
    for (qsizetype At = 1; At < FColumns.size(); ++At) {
        const TColumn& Column = FColumns[At];
        QVariant Current =
            ForProperty(PropertyOf(Record, Column.Property), Row->Value(Row->Row(), Column.Name));
        if (Column.IsNull && (Current.isNull() || Column.IsNull(Record, Current)))
            Current = {};
        if (Column.IsReckoned || New[At] == Old[At] || Current == Old[At] || Current == New[At])
            continue;
        Seen[At] = Current;
        Rivals += ShownValue(Column.Name, Current);
    }
    if (Rivals.isEmpty())
        return;
    RememberAfterRollback(Record, Seen);
    RefuseOverwriting("записът", Rivals);
}

void RefuseOverwriting(const QString& Record, QStringList TheirValues)
{
    TheirValues.removeAll(QString());
    throw EError(
        "Докато " + Record + " беше отворен, същите данни са променени и на друго работно място" +
        (TheirValues.isEmpty() ? "" : ". Там сега стои „" + TheirValues.join("“, „") + "“") +
        ".\nЗапишете още веднъж, за да остане вашата промяна, или затворете без запис, за да остане другата.");
}

void TRecordTable::WriteWhole(TMemory& New) const
{
    QStringList Names;
    TParams Params;
    for (qsizetype At = 0; At < FColumns.size(); ++At) {
        Names += FColumns[At].Name;
        Params.append({FColumns[At].Name, New[At]});
    }
    New.last() = GetQueryValue(QString("UPDATE OR INSERT INTO %1 (%2) VALUES (:%3) MATCHING (%4) "
                                       "RETURNING RDB$RECORD_VERSION")
                                   .arg(FName, Names.join(", "), Names.join(", :"), Key().Name),
                               Params);
}

bool TRecordTable::IsChanged(const QObject& Record, const QByteArray& Property) const
{
    const TMemory Old = Remembered(Record), New = Values(Record);
    for (qsizetype At = 0; At < FColumns.size(); ++At)
        if ((Property.isEmpty() || FColumns[At].Property == Property) && New[At] != Old.value(At))
            return true;
    return Old.isEmpty();
}

void TRecordTable::Forget(QObject& Record) const
{
    Remember(Record, {});
}

void TRecordTable::DeleteRow(QObject& Record) const
{
    Delete(Record.property(Key().Property).toInt());
    RememberAfterRollback(Record, Remembered(Record));
    Forget(Record);
}

void TRecordTable::CountAsLoaded(const QObject& Record) const
{
    const TMemory Loaded = Remembered(Record);
    if (Loaded.isEmpty())
        return;
    TMemory Present = Values(Record);
    Present.last() = Loaded.last();
    Remember(Record, Present);
}

// What the record remembers, or else the values of a new one.
TRecordTable::TMemory TRecordTable::RememberedOrBlank(const QObject& Record) const
{
    TMemory Result = Remembered(Record);
    if (Result.isEmpty()) {
        Result = Values(*std::unique_ptr<QObject>(Record.metaObject()->newInstance()));
        Result.first() = Record.property(Key().Property);
    }
    return Result;
}

bool TRecordTable::IsSameRow(const QObject& Record, const QObject& Present) const
{
    const TMemory Old = Remembered(Record), New = Remembered(Present);
    if (Old.isEmpty() || New.isEmpty())
        return Old.isEmpty() && New.isEmpty();
    return !Old.last().isNull() && Old.last() == New.last();
}

QStringList TRecordTable::Rivals(const QObject& Record, const QObject& Present) const
{
    if (IsSameRow(Record, Present))
        return {};
    const TMemory Mine = Values(Record), Theirs = RememberedOrBlank(Present);
    TMemory Seen = RememberedOrBlank(Record);
    QStringList Result;
    for (qsizetype At = 1; At < FColumns.size(); ++At)
        if (Mine[At] != Seen[At] && Theirs[At] != Seen[At] && Theirs[At] != Mine[At]) {
            Result += ShownValue(FColumns[At].Name, Theirs[At]);
            Seen[At] = Theirs[At];
        }
    if (!Result.isEmpty()) {
        Seen.last() = {};
        Remember(Record, Seen);
    }
    return Result;
}

void TRecordTable::TakeOver(QObject& Record, const QObject& Present) const
{
    if (IsSameRow(Record, Present))
        return;
    const TMemory Mine = Values(Record), Seen = RememberedOrBlank(Record),
                  Theirs = RememberedOrBlank(Present);
    for (qsizetype At = 1; At < FColumns.size(); ++At)
        if (Mine[At] == Seen[At] && Theirs[At] != Seen[At])
            Record.setProperty(FColumns[At].Property, Present.property(FColumns[At].Property));
    Remember(Record, Remembered(Present));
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
