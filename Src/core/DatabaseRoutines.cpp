#include "Src/core/DatabaseRoutines.h"

#include "Src/core/DataModule.h"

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

qint64 ExecSQL(const QString& Sql, const TParams& Params)
{
    return Execute(DM->MainTransaction, Sql, Params);
}

QHash<QString, QVariant> ExecStoredProc(const QString& Name, const TParams& Inputs)
{
    return CallProcedure(DM->MainTransaction, Name, Inputs);
}

int NextID(const QString& Generator)
{
    return GetQueryValue("SELECT GEN_ID(" + Generator + ", 1) FROM DUMMY").toInt();
}

int GetMaxValue(const QString& Column, const QString& Table)
{
    return GetQueryValue("SELECT MAX(" + Column + ") FROM " + Table).toInt();
}
