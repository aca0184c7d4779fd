#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"

// The database in one line each, on the program's own connection and transaction. Values travel as
// parameters. Writing is refused outside ChangeDatabase.
std::unique_ptr<TQuery> CreateQuery(const QString& Sql, const TParams& Params = {});
std::unique_ptr<TQuery> OpenQuery(const QString& Sql, const TParams& Params = {});

// One column gives its value, several give a list of values; null when there is no row.
QVariant GetQueryValue(const QString& Sql, const TParams& Params = {});
bool QueryHasRows(const QString& Sql, const TParams& Params = {});

TChangedRows ExecSQL(const QString& Sql, const TParams& Params = {});
QHash<QString, QVariant> ExecStoredProc(const QString& Name, const TParams& Inputs = {});
void ExecuteSQLScript(const QString& Script);

// The next number of a generator, which reaches the disk only with a commit: a server that dies before it
// draws the same number again. Outside a unit of work this commits. A number that is drawn inside one is
// forgotten when the unit fails.
int NextID(const QString& Generator);

// The largest value of a column; 0 in an empty table. Both names are the program's own.
int GetMaxValue(const QString& Column, const QString& Table);
bool RecordExistsByKey(const QString& Table, const QString& KeyColumn, int ID);

QDateTime GetServerTime();
inline QDate GetServerDate()
{
    return GetServerTime().date();
}

// What a combo or a list offers, in the order of the query.
TKeyItems FillKeyedListsFromQuery(const QString& Sql, const QString& KeyColumn, const QString& NameColumn,
                                  const TParams& Params = {});
QStringList FillStringsFromQuery(const QString& Sql, const QString& Column, const TParams& Params = {});

// Appends the lines of a text column: those of the current row, or of all rows one after the other.
void AddFieldLinesToStrings(TDataSet& DataSet, const QString& Column, QStringList& Lines,
                            bool AllRows = false);

// A flag column holds 'T' or 'F'.
inline bool IsTrue(const QString& Flag)
{
    return Flag == "T";
}
