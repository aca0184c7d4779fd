#include "Platform/db/Statement.h"

#include "Platform/db/Handles.h"
#include "Platform/db/Parameters.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

static constexpr unsigned OctetsCharSet = 1;

struct TStatement::THandle {
    Fb::TRef<Fb::IStatement> Statement;
    Fb::TRef<Fb::IMessageMetadata> Input;
    Fb::TRef<Fb::IMessageMetadata> Output;
    Fb::TRef<Fb::IResultSet> Cursor;
};

TStatement::TStatement(TTransaction& Transaction, const QString& Sql)
    : FTransaction(Transaction), FText(Sql), FParsed(Sql), FHandle(std::make_unique<THandle>())
{
    Transaction.Start();
    const QByteArray Text = ToWin1251(FParsed.Sql);
    Fb::TStatus Status;
    FHandle->Statement.reset(Transaction.Database().FHandle->Attachment->prepare(
        &Status, Transaction.FHandle->Transaction.get(), static_cast<unsigned>(Text.size()), Text.constData(),
        SQL_DIALECT_V6, Fb::IStatement::PREPARE_PREFETCH_METADATA));
    FHandle->Input.reset(FHandle->Statement->getInputMetadata(&Status));
    FHandle->Output.reset(FHandle->Statement->getOutputMetadata(&Status));
    FValues.resize(FHandle->Input->getCount(&Status));
    FHasCursor = FHandle->Statement->getFlags(&Status) & Fb::IStatement::FLAG_HAS_CURSOR;
    ReadColumns();
}

TStatement::~TStatement()
{
    try {
        CloseCursor();
    } catch (const EError&) { // the connection is gone, and the cursor with it
    }
}

void TStatement::ReadColumns()
{
    Fb::TStatus Status;
    Fb::IMessageMetadata& Output = *FHandle->Output;
    const unsigned Count = Output.getCount(&Status);
    FColumns.reserve(Count);
    for (unsigned At = 0; At < Count; ++At) {
        TColumn Column;
        Column.Type = static_cast<int>(Output.getType(&Status, At));
        Column.SubType = Output.getSubType(&Status, At);
        Column.IsBytes = Column.IsText() && Output.getCharSet(&Status, At) == OctetsCharSet;
        Column.Scale = Output.getScale(&Status, At);
        Column.Length = Output.getLength(&Status, At);
        Column.Offset = Output.getOffset(&Status, At);
        Column.NullOffset = Output.getNullOffset(&Status, At);
        Column.Field.Name = FromWin1251(Output.getAlias(&Status, At));
        Column.Field.Required = !Output.isNullable(&Status, At);
        Column.Field.Type = Column.FieldType();
        Column.Field.Size = Column.IsText() ? static_cast<int>(Column.Length) : 0;
        FColumns.push_back(Column);
    }
    FRow = std::make_unique<char[]>(Output.getMessageLength(&Status));
}

void TStatement::Bind(const QString& Name, const QVariant& Value)
{
    bool Found = false;
    for (int At = 0; At < FParsed.Names.size(); ++At)
        if (FParsed.Names[At].compare(Name, Qt::CaseInsensitive) == 0) {
            FValues[At] = Value;
            Found = true;
        }
    Check(Found, "Parameter not found: " + Name);
}

void TStatement::Bind(int Position, const QVariant& Value)
{
    FValues.at(Position) = Value;
}

void TStatement::Execute()
{
    CloseCursor();
    FTransaction.Start();
    Fb::TStatus Status;
    TParameters Parameters(FTransaction, *FHandle->Input, FValues);
    Fb::ITransaction* Transaction = FTransaction.FHandle->Transaction.get();
    if (FHasCursor) {
        FHandle->Cursor.reset(FHandle->Statement->openCursor(&Status, Transaction, Parameters.Metadata(),
                                                             Parameters.Data(), FHandle->Output.get(), 0));
        return;
    }
    FHandle->Statement->execute(&Status, Transaction, Parameters.Metadata(), Parameters.Data(),
                                FHandle->Output.get(), FRow.get());
    FSingleRowWaits = ReturnsRows();
}

bool TStatement::Fetch()
{
    if (!FHandle->Cursor)
        return std::exchange(FSingleRowWaits, false);
    Fb::TStatus Status;
    if (FHandle->Cursor->fetchNext(&Status, FRow.get()) == Fb::IStatus::RESULT_OK)
        return true;
    CloseCursor();
    return false;
}

void TStatement::CloseCursor()
{
    FSingleRowWaits = false;
    if (!FHandle->Cursor)
        return;
    Fb::TRef<Fb::IResultSet> Cursor = std::move(FHandle->Cursor);
    Fb::TStatus Status;
    Cursor->close(&Status);
    (void)Cursor.release(); // a closed cursor gives its reference back
}

qint64 TStatement::AffectedRows() const
{
    Fb::TStatus Status;
    return static_cast<qint64>(FHandle->Statement->getAffectedRecords(&Status));
}

QVariant TStatement::Value(int Index) const
{
    const TColumn& Column = FColumns.at(Index);
    const char* Row = FRow.get();
    if (*reinterpret_cast<const short*>(Row + Column.NullOffset) != 0)
        return {};
    const char* Data = Row + Column.Offset;
    if (Column.Type == SQL_VARYING)
        return Column.Decode(Data + 2, *reinterpret_cast<const unsigned short*>(Data), FTransaction);
    return Column.Decode(Data, Column.Length, FTransaction);
}

QVariant TStatement::Value(const QString& Name) const
{
    for (int At = 0; At < static_cast<int>(FColumns.size()); ++At)
        if (FColumns[At].Field.Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Value(At);
    throw EAssertion("Field not found: " + Name);
}
