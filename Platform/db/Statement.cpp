#include "Platform/db/Statement.h"

#include "Platform/db/Handles.h"
#include "Platform/db/Parameters.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

static TColumns ColumnsOf(Fb::IMessageMetadata& Output)
{
    constexpr unsigned OctetsCharSet = 1;
    Fb::TStatus Status;
    const unsigned Count = Output.getCount(&Status);
    TColumns Columns;
    Columns.reserve(Count);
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
        Columns.push_back(Column);
    }
    return Columns;
}

// The server takes the length of a text from what it is compared with: from '' it would be 0, and no value
// but an empty one would fit.
static void CheckTexts(Fb::IMessageMetadata& Input, const QStringList& Names)
{
    Fb::TStatus Status;
    for (unsigned At = 0; At < Input.getCount(&Status); ++At) {
        const unsigned Type = Input.getType(&Status, At) & ~1u;
        Check((Type != SQL_TEXT && Type != SQL_VARYING) || Input.getLength(&Status, At) > 0,
              "Parameter " + Names.value(At) + " has no length: write CAST(... AS VARCHAR(...))");
    }
}

TStatement::TStatement(TTransaction& Transaction, const QString& Sql) : FTransaction(Transaction)
{
    Transaction.Acting().Start();
    const auto& Keeper = Transaction.Database().FHandle->Prepared;
    FKeeper = Keeper;
    FPrepared = Keeper->Take(Sql);
    if (!FPrepared)
        Prepare(Sql);
    Fb::TStatus Status;
    FValues.resize(FPrepared->Input->getCount(&Status));
    FRow = std::make_unique<char[]>(FPrepared->Output->getMessageLength(&Status));
}

TStatement::~TStatement()
{
    try {
        CloseCursor();
        if (const auto Keeper = FKeeper.lock(); Keeper && !FPrepared->ChangesSchema)
            Keeper->Keep(std::move(FPrepared));
    } catch (const EError&) { // the connection is gone, and the cursor with it
    }
}

void TStatement::Prepare(const QString& Sql)
{
    auto& Connection = *FTransaction.Database().FHandle;
    FPrepared = std::make_unique<TPreparedStatement>(Sql);
    const QByteArray Text = ToWin1251(FPrepared->Parsed.Sql);
    TServerCall Status = Connection.Call();
    FPrepared->Statement.reset(Connection.Attachment->prepare(
        &Status, FTransaction.Acting().FHandle->Transaction.get(), static_cast<unsigned>(Text.size()),
        Text.constData(), SQL_DIALECT_V6, Fb::IStatement::PREPARE_PREFETCH_METADATA));
    Fb::IStatement& Statement = *FPrepared->Statement;
    FPrepared->Input.reset(Statement.getInputMetadata(&Status));
    CheckTexts(*FPrepared->Input, ParameterNames());
    FPrepared->Output.reset(Statement.getOutputMetadata(&Status));
    FPrepared->Columns = ColumnsOf(*FPrepared->Output);
    FPrepared->HasCursor = Statement.getFlags(&Status) & Fb::IStatement::FLAG_HAS_CURSOR;
    const unsigned Type = Statement.getType(&Status);
    FPrepared->Commits = Type == isc_info_sql_stmt_commit;
    FPrepared->RollsBack = Type == isc_info_sql_stmt_rollback;
    FPrepared->ChangesSchema =
        Type == isc_info_sql_stmt_ddl || Sql.contains("EXECUTE STATEMENT", Qt::CaseInsensitive);
    if (FPrepared->ChangesSchema) { // what a prepared statement names can't be altered
        Connection.Prepared->Clear();
        Connection.ProcedureInputs.clear();
    }
}

const QString& TStatement::Text() const
{
    return FPrepared->Text;
}

const QStringList& TStatement::ParameterNames() const
{
    return FPrepared->Parsed.Names;
}

const TColumns& TStatement::Columns() const
{
    return FPrepared->Columns;
}

TTransaction& TStatement::Transaction() const
{
    return FRanInStandIn ? FTransaction.Acting() : FTransaction;
}

void TStatement::Bind(const QString& Name, const QVariant& Value)
{
    bool Found = false;
    for (int At = 0; At < ParameterNames().size(); ++At)
        if (ParameterNames()[At].compare(Name, Qt::CaseInsensitive) == 0) {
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
    TTransaction& Acting = FTransaction.Acting();
    Acting.Start();
    FRanInStandIn = &Acting != &FTransaction;
    if (FPrepared->Commits || FPrepared->RollsBack) {
        if (FRanInStandIn)
            throw EError("COMMIT и ROLLBACK не могат да се изпълнят тук: промените се потвърждават наведнъж "
                         "накрая. Премахнете ги от командите.");
        return FPrepared->Commits ? Acting.Commit() : Acting.Rollback();
    }
    TParameters Parameters(Acting, *FPrepared->Input, FValues);
    Fb::ITransaction* Transaction = Acting.FHandle->Transaction.get();
    TServerCall Status = FTransaction.Database().FHandle->Call();
    if (FPrepared->HasCursor) {
        FPrepared->Cursor.reset(FPrepared->Statement->openCursor(
            &Status, Transaction, Parameters.Metadata(), Parameters.Data(), FPrepared->Output.get(), 0));
        return;
    }
    FPrepared->Statement->execute(&Status, Transaction, Parameters.Metadata(), Parameters.Data(),
                                  FPrepared->Output.get(), FRow.get());
    FSingleRowWaits = ReturnsRows();
}

bool TStatement::Fetch()
{
    if (!FPrepared->Cursor)
        return std::exchange(FSingleRowWaits, false);
    TServerCall Status = FTransaction.Database().FHandle->Call();
    if (FPrepared->Cursor->fetchNext(&Status, FRow.get()) == Fb::IStatus::RESULT_OK)
        return true;
    CloseCursor();
    return false;
}

void TStatement::CloseCursor()
{
    FSingleRowWaits = false;
    if (!FPrepared->Cursor)
        return;
    Fb::TRef<Fb::IResultSet> Cursor = std::move(FPrepared->Cursor);
    Fb::TStatus Status;
    Cursor->close(&Status);
    (void)Cursor.release(); // a closed cursor gives its reference back
}

qint64 TStatement::AffectedRows() const
{
    TServerCall Status = FTransaction.Database().FHandle->Call();
    return static_cast<qint64>(FPrepared->Statement->getAffectedRecords(&Status));
}

QVariant TStatement::Value(int Index) const
{
    const TColumn& Column = Columns().at(Index);
    const char* Row = FRow.get();
    if (*reinterpret_cast<const short*>(Row + Column.NullOffset) != 0)
        return {};
    const char* Data = Row + Column.Offset;
    if (Column.Type == SQL_VARYING)
        return Column.Decode(Data + 2, *reinterpret_cast<const unsigned short*>(Data), Transaction());
    return Column.Decode(Data, Column.Length, Transaction());
}

QVariant TStatement::Value(const QString& Name) const
{
    for (int At = 0; At < static_cast<int>(Columns().size()); ++At)
        if (Columns()[At].Field.Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Value(At);
    throw EAssertion("Field not found: " + Name);
}
