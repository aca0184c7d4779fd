#include "Src/core/database/DatabaseRoutines.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DataModule.h"

std::unique_ptr<TQuery> CreateQuery(const QString& Sql, const TParams& Params)
{
    auto Query = std::make_unique<TQuery>(DM->MainTransaction, Sql);
    for (const auto& [Name, Value] : Params)
        Query->SetParam(Name, Value);
    return Query;
}

std::unique_ptr<TQuery> OpenQuery(const QString& Sql, const TParams& Params)
{
    auto Query = CreateQuery(Sql, Params);
    Query->Open();
    return Query;
}

QVariant GetQueryValue(const QString& Sql, const TParams& Params)
{
    const QVariantList Row = FirstRow(DM->MainTransaction, Sql, Params);
    return Row.size() > 1 ? QVariant(Row) : Row.value(0);
}

bool QueryHasRows(const QString& Sql, const TParams& Params)
{
    return !FirstRow(DM->MainTransaction, Sql, Params).isEmpty();
}

TChangedRows ExecSQL(const QString& Sql, const TParams& Params)
{
    return Execute(DM->MainTransaction, Sql, Params);
}

QHash<QString, QVariant> ExecStoredProc(const QString& Name, const TParams& Inputs)
{
    return CallProcedure(DM->MainTransaction, Name, Inputs);
}

void ExecuteSQLScript(const QString& Script)
{
    ExecuteScript(DM->MainTransaction, Script);
}

int NextID(const QString& Generator)
{
    const auto Draw = [&] { return GetQueryValue("SELECT GEN_ID(" + Generator + ", 1) FROM DUMMY").toInt(); };
    if (const bool IsInUnit = &DM->MainTransaction.Acting() != &DM->MainTransaction; IsInUnit)
        return Draw();
    int ID = 0;
    ChangeDatabase({}, [&] { ID = Draw(); });
    return ID;
}

int GetMaxValue(const QString& Column, const QString& Table)
{
    return GetQueryValue("SELECT MAX(" + Column + ") FROM " + Table).toInt();
}

bool RecordExistsByKey(const QString& Table, const QString& KeyColumn, int ID)
{
    return QueryHasRows(QString("SELECT %1 FROM %2 WHERE %1 = :ID").arg(KeyColumn, Table), {{"ID", ID}});
}

QDateTime GetServerTime()
{
    return GetQueryValue("SELECT CURRENT_TIMESTAMP FROM DUMMY").toDateTime();
}

TKeyItems FillKeyedListsFromQuery(const QString& Sql, const QString& KeyColumn, const QString& NameColumn,
                                  const TParams& Params)
{
    TKeyItems Items;
    ForEachRow(DM->MainTransaction, Sql, Params, [&](const TStatement& Row) {
        Items.push_back({Row.Value(NameColumn).toString(), Row.Value(KeyColumn).toInt()});
    });
    return Items;
}

QStringList FillStringsFromQuery(const QString& Sql, const QString& Column, const TParams& Params)
{
    QStringList Texts;
    ForEachRow(DM->MainTransaction, Sql, Params,
               [&](const TStatement& Row) { Texts += Row.Value(Column).toString(); });
    return Texts;
}

void AddFieldLinesToStrings(TDataSet& DataSet, const QString& Column, QStringList& Lines, bool AllRows)
{
    const int First = AllRows ? 0 : DataSet.Row();
    const int End = AllRows ? DataSet.RowCount() : First + 1;
    for (int Row = std::max(First, 0); Row < End; ++Row) {
        QString Text = DataSet.Value(Row, Column).toString().remove('\r');
        if (Text.endsWith('\n'))
            Text.chop(1);
        if (!Text.isEmpty())
            Lines += Text.split('\n');
    }
}
