#include "Platform/db/Query.h"

#include "Platform/db/Database.h"
#include "Platform/db/FilteredSelect.h"
#include "Platform/db/SqlText.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Errors.h"

TQuery::TQuery(TTransaction& Transaction, const QString& Sql, QObject* Owner)
    : TDataSet(Owner), FTransaction(Transaction), FSql(Sql)
{
    connect(&Transaction.Database(), &TDatabase::Disconnecting, this, [this] {
        Close();
        FStatement.reset();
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
    SetSql(Ordered(FSql, Columns.split(';').join(", ")));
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
        Reopen();
    }
}

TStatement& TQuery::Prepared(const QString& Sql)
{
    if (!FStatement || FStatement->Text() != Sql)
        FStatement = std::make_unique<TStatement>(FTransaction, Sql);
    return *FStatement;
}

TFieldDefs TQuery::DoOpen()
{
    QHash<QString, QVariant> Params = FParams;
    if (FFilter.empty()) {
        Prepared(FSql);
    } else {
        if (FColumnsOf != FSql) {
            FColumns.clear();
            for (const TColumn& Column : Prepared(FSql).Columns())
                FColumns.push_back(Column.Field);
            FColumnsOf = FSql;
        }
        Prepared(FilteredSelect(FSql, FColumns, FFilter, Params));
    }
    for (const QString& Name : FStatement->ParameterNames())
        FStatement->Bind(Name, Params.value(Name));
    FStatement->Execute();
    FRows.Reset(FStatement->Columns());
    FHasMore = true;
    TFieldDefs Fields;
    for (const TColumn& Column : FStatement->Columns())
        Fields.push_back(Column.Field);
    return Fields;
}

void TQuery::DoClose()
{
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
    return FRows.Value(Row, Field, FTransaction);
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
