#include "Src/core/database/DatabaseSchema.h"

#include "Src/core/database/DatabaseRoutines.h"

bool TableExists(const QString& Table)
{
    return QueryHasRows(
        "SELECT FIRST 1 RDB$RELATION_NAME FROM RDB$RELATION_FIELDS WHERE RDB$RELATION_NAME = :NAME",
        {{"NAME", Table}});
}

bool ProcedureExists(const QString& Procedure)
{
    return QueryHasRows("SELECT 1 FROM RDB$PROCEDURES WHERE RDB$PROCEDURE_NAME = :NAME",
                        {{"NAME", Procedure}});
}

QStringList GetTableFieldNames(const QString& Table)
{
    return FillStringsFromQuery(R"(
        SELECT TRIM(RDB$FIELD_NAME) NAME
        FROM RDB$RELATION_FIELDS
        WHERE RDB$RELATION_NAME = :NAME
        ORDER BY RDB$FIELD_POSITION)",
                                "NAME", {{"NAME", Table}});
}

bool FieldExists(const QString& Table, const QString& Column)
{
    return GetTableFieldNames(Table).contains(Column, Qt::CaseInsensitive);
}

int ColumnLength(const QString& Table, const QString& Column)
{
    static QHash<QString, QHash<QString, int>> Tables;
    if (!Tables.contains(Table))
        for (const auto Columns = OpenQuery(R"(SELECT TRIM(C.RDB$FIELD_NAME), F.RDB$CHARACTER_LENGTH
                                               FROM RDB$RELATION_FIELDS C
                                               JOIN RDB$FIELDS F ON F.RDB$FIELD_NAME = C.RDB$FIELD_SOURCE
                                               WHERE C.RDB$RELATION_NAME = :NAME)",
                                            {{"NAME", Table}});
             !Columns->IsEof(); Columns->Next())
            Tables[Table][Columns->Field(0).AsString()] = Columns->Field(1).AsInteger();
    return Tables.value(Table).value(Column);
}
