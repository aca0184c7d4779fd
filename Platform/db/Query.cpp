#include "Platform/db/Query.h"

#include "Platform/db/Database.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/FilteredSelect.h"
#include "Platform/db/SqlText.h"
#include "Platform/values/Errors.h"

#include <QMetaMethod>
#include <QScopedValueRollback>

TQuery::TQuery(TTransaction& Transaction, const QString& Sql, QObject* Owner)
    : TDataSet(Owner), FTransaction(Transaction), FSql(Sql)
{
    connect(&Transaction.Database(), &TDatabase::Disconnecting, this, [this] {
        // Only queries that somebody looks at open again: whoever
        // reads rows one after the other must not begin anew.
        FComesBack =
            (IsOpen() || FComesBack) && isSignalConnected(QMetaMethod::fromSignal(&TDataSet::Opened));
        Close();
        FStatement.reset();
        FFoundIn.reset(); // the search's own connection closes, too
        FSearch.reset();
    });
    connect(&Transaction.Database(), &TDatabase::Reconnected, this, [this] {
        if (!FComesBack)
            return;
        Open();
        if (!FLeftAt.isEmpty())
            Locate(KeyFields, FLeftAt);
    });
}

TQuery::~TQuery() = default;

void TQuery::SetSql(const QString& Sql)
{
    if (Sql == FSql)
        return;
    FSql = Sql;
    if (!IsOpen())
        FStatement.reset();
}

void TQuery::SortBy(const QString& Columns)
{
    if (Columns.isEmpty())
        return;
    QStringList Order;
    for (const QString& Column : Columns.split(';')) {
        const QString Name = Column.section(' ', 0, 0);
        const int Index = FieldIndex(Name); // by its place: tables that are joined may share the name
        Order += Index < 0 ? Column : QString::number(Index + 1) + Column.mid(Name.size());
    }
    SetSql(Ordered(FSql, Order.join(", ")));
    if (IsOpen())
        Refresh();
}

void TQuery::SetFilter(const TRowFilter& Filter)
{
    if (FFilter.empty() && Filter.empty())
        return;
    FFilter = Filter;
    if (IsOpen()) {
        CheckBrowse();
        ShowFiltered();
    }
}

bool TQuery::BestComeFirst() const
{
    return std::any_of(FFilter.begin(), FFilter.end(),
                       [](const TRowCondition& Condition) { return !Condition.First.isEmpty(); });
}

// Where the best rows come first, the first one becomes the current one.
void TQuery::ShowFiltered()
{
    if (!BestComeFirst()) {
        Reopen();
        return;
    }
    THeldStill Still(*this);
    Close();
    Open();
}

TStatement& TQuery::Prepared(const QString& Sql)
{
    if (!FStatement || FFoundIn || FStatement->Text() != Sql)
        FStatement = std::make_unique<TStatement>(FTransaction, Sql);
    FFoundIn.reset();
    return *FStatement;
}

QString TQuery::Filtered(QHash<QString, QVariant>& Params, bool OnlyFirst)
{
    Params = FParams;
    if (FFilter.empty())
        return FSql;
    if (FColumnsOf != FSql) {
        FColumns.clear();
        for (const TColumn& Column : Prepared(FSql).Columns())
            FColumns.push_back(Column.Field);
        FColumnsOf = FSql;
    }
    return FilteredSelect(FSql, FColumns, FFilter, Params, OnlyFirst);
}

void TQuery::SetFilterSoon(const TRowFilter& Filter)
{
    if (!IsOpen() || FColumnsOf != FSql || (FFilter.empty() && Filter.empty()))
        return SetFilter(Filter);
    CheckBrowse();
    FFilter = Filter;
    FShowsFirst = false;
    if (!FSearch) {
        FSearch = std::make_unique<TBackgroundSelect>(FTransaction.Database());
        connect(FSearch.get(), &TBackgroundSelect::Found, this, &TQuery::Show);
    }
    Search(BestComeFirst());
}

void TQuery::Search(bool OnlyFirst)
{
    FSearchesFirst = OnlyFirst;
    QHash<QString, QVariant> Params;
    const QString Sql = Filtered(Params, OnlyFirst);
    FSearch->Start(Sql, Params);
}

// Stays on the current row only where it is among the first ones: looking further would take the time that
// the search has saved.
void TQuery::Show(TBackgroundSelect::TFound& Found)
{
    if (!IsOpen())
        return;
    if (FSearchesFirst && Found.Rows.Count() == 0) {
        Found = {};
        Search(false);
        return;
    }
    THeldStill Still(*this);
    const bool HasMore = Found.Statement && Found.HasMore;
    const QScopedValueRollback Taking(FFound, Found.Statement ? &Found : nullptr);
    if (std::exchange(FShowsFirst, FSearchesFirst))
        Reopen();
    else
        ShowFiltered();
    if (HasMore)
        FHasMore = true;
    if (FSearchesFirst)
        Search(false);
}

// Most often a refresh notices that the connection is lost. The rows are closed by then, so this notes that
// they shall come back.
TFieldDefs TQuery::DoOpen()
try {
    if (FFound) {
        FStatement = std::move(FFound->Statement);
        FFoundIn = std::move(FFound->Transaction);
        FRows = std::move(FFound->Rows);
        FHasMore = false; // until Show() has looked for the current row
        FFound = nullptr;
    } else {
        if (FSearch)
            FSearch->Stop();
        FShowsFirst = false;
        QHash<QString, QVariant> Params;
        Prepared(Filtered(Params));
        for (const QString& Name : FStatement->ParameterNames())
            FStatement->Bind(Name, Params.value(Name));
        FStatement->Execute();
        FRows.Reset(FStatement->Columns());
        FHasMore = !FStatement->RanInStandIn(); // a stand-in ends soon, and its cursors with it
        while (!FHasMore && FStatement->Fetch())
            FRows.Add(*FStatement);
    }
    TFieldDefs Fields;
    for (const TColumn& Column : FStatement->Columns())
        Fields.push_back(Column.Field);
    if (FFilter.empty()) {
        FColumns = Fields;
        FColumnsOf = FSql;
    }
    FComesBack = false;
    return Fields;
} catch (const EDatabaseError& Error) {
    FComesBack = Error.IsConnectionLost();
    throw;
}

void TQuery::DoClose()
{
    FLeftAt = CurrentKey();
    FHasMore = false;
    FEdited.clear();
    FRows.Reset({});
    FStatement->CloseCursor();
}

void TQuery::Fetch(int Rows)
{
    const int Known = KnownRows();
    while (FHasMore && KnownRows() < Rows) {
        FHasMore = FStatement->Fetch();
        if (FHasMore)
            FRows.Add(*FStatement);
    }
    if (KnownRows() > Known && State() != EState::Inactive)
        emit RowsFetched(Known, KnownRows() - 1);
}

QVariant TQuery::Value(int Row, int Field) const
{
    if (!FEdited.isEmpty())
        if (const auto Edited = FEdited.constFind(FRows.Id(Row)); Edited != FEdited.cend())
            return (*Edited)[Field];
    return FRows.Value(Row, Field, FStatement->Transaction());
}

bool TQuery::CanModify() const
{
    return !InsertSql.isEmpty() || !UpdateSql.isEmpty() || !DeleteSql.isEmpty();
}

int TQuery::DoInsert(int Row)
{
    Check(!InsertSql.isEmpty(), "The query has no statement for new rows");
    FRows.Insert(Row);
    return Row;
}

void TQuery::DoSetValue(int Row, int Field, const QVariant& Value)
{
    const char* Id = FRows.Id(Row);
    if (!FEdited.contains(Id))
        FEdited.insert(Id, Values(Row));
    FEdited[Id][Field] = Value;
}

int TQuery::DoPost(int Row, bool IsNew, const QVariantList& OldValues)
{
    Run(IsNew ? InsertSql : UpdateSql, Row, OldValues);
    return Row;
}

void TQuery::DoCancel(int Row, bool IsNew, const QVariantList& OldValues)
{
    FEdited.remove(FRows.Id(Row));
    if (IsNew)
        FRows.Remove(Row);
    else
        FEdited.insert(FRows.Id(Row), OldValues);
}

void TQuery::DoDelete(int Row)
{
    Run(DeleteSql, Row, Values(Row));
    FEdited.remove(FRows.Id(Row));
    FRows.Remove(Row);
}

void TQuery::Run(const QString& Sql, int Row, const QVariantList& OldValues)
{
    Check(!Sql.isEmpty(), "The query has no statement for this change");
    TStatement Statement(FTransaction, Sql);
    for (const QString& Name : Statement.ParameterNames()) {
        if (const int Field = FieldIndex(Name); Field >= 0)
            Statement.Bind(Name, Value(Row, Field));
        else if (const int Old = Name.startsWith("OLD_") ? FieldIndex(Name.mid(4)) : -1; Old >= 0)
            Statement.Bind(Name, OldValues.value(Old));
        else
            Statement.Bind(Name, Param(Name));
    }
    Statement.Execute();
}
