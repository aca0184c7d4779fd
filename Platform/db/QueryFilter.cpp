// Narrowing a query. The database does it, beside the program: the user types on.
#include "Platform/data/CompareValues.h"
#include "Platform/db/FilteredSelect.h"
#include "Platform/db/QueryAhead.h"
#include "Platform/forms/Guard.h"

QString TQuery::Text(QHash<QString, QVariant>& Params)
{
    if (FFilter.empty())
        return FSql;
    if (FColumnsOf != FSql) {
        const TStatement Whole(FTransaction, FSql);
        FColumns.clear();
        for (const TColumn& Column : Whole.Columns())
            FColumns.push_back(Column.Field);
        FColumnsOf = FSql;
    }
    return FilteredSelect(FSql, FColumns, FFilter, Params);
}

void TQuery::SetFilter(const TRowFilter& Filter)
{
    FilterSoon(Filter);
    while (FAhead)
        TakeAhead();
}

void TQuery::FilterSoon(const TRowFilter& Filter)
{
    if (Filter == FFilter)
        return;
    FFilter = Filter;
    if (!IsOpen())
        return;
    CheckBrowse();
    if (FAhead)
        FAhead->IsOld = true;
    else
        ReadAhead();
}

void TQuery::ReadAhead()
{
    static quint64 Count = 0;
    auto Ahead = std::make_unique<TAhead>();
    Ahead->Id = ++Count;
    Ahead->Params = FParams;
    Ahead->Sql = Text(Ahead->Params);
    Ahead->ReadsToKey = FFilter.empty();
    if (Row() >= 0)
        for (const QString& Key : KeyFields.split(';', Qt::SkipEmptyParts)) {
            Ahead->KeyFields += FieldIndex(Key);
            Ahead->Keys += Value(Row(), Key);
        }
    FAhead = std::move(Ahead);
    FAhead->Thread = std::thread([this, &Ahead = *FAhead, Id = Count] {
        Ahead.Read(FTransaction);
        QMetaObject::invokeMethod(
            this,
            [this, Id] {
                if (FAhead && FAhead->Id == Id)
                    Guarded([this] { TakeAhead(); });
            },
            Qt::QueuedConnection);
    });
}

void TQuery::TAhead::Read(TTransaction& Transaction)
try {
    constexpr int Page = 100;
    Statement = std::make_unique<TStatement>(Transaction, Sql);
    for (const QString& Name : Statement->ParameterNames())
        Statement->Bind(Name, Params.value(Name));
    Statement->Execute();
    Rows.Reset(Statement->Columns());
    bool Found = Keys.isEmpty();
    while (HasMore && (Rows.Count() < Page || (ReadsToKey && !Found))) {
        HasMore = Statement->Fetch();
        if (!HasMore)
            break;
        Rows.Add(*Statement);
        if (Found)
            continue;
        Found = true;
        for (int At = 0; Found && At < Keys.size(); ++At)
            Found = SameValue(Rows.Value(Rows.Count() - 1, KeyFields[At], Transaction), Keys[At], Exact);
        if (Found)
            Row = Rows.Count() - 1;
    }
} catch (...) {
    Failure = std::current_exception();
}

void TQuery::TakeAhead()
{
    FAhead->Thread.join();
    const std::unique_ptr<TAhead> Ahead = std::move(FAhead);
    if (Ahead->IsOld)
        return ReadAhead();
    if (Ahead->Failure)
        std::rethrow_exception(Ahead->Failure);
    FEdited.clear();
    FStatement = std::move(Ahead->Statement);
    FRows = std::move(Ahead->Rows);
    FHasMore = Ahead->HasMore;
    SetRow(Ahead->Row);
    emit Rearranged();
    emit Scrolled();
}

void TQuery::DropAhead()
{
    if (FAhead)
        FAhead->Thread.join();
    FAhead.reset();
}
