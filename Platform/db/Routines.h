#pragma once

#include <QHash>
#include <QVariant>

#include <functional>

class TStatement;
class TTransaction;

// One-line work with the database. Values always travel as parameters, by name.
using TParams = QList<std::pair<QString, QVariant>>;

qint64 Execute(TTransaction& Transaction, const QString& Sql,
               const TParams& Params = {}); // the rows it changed
void ExecuteScript(TTransaction& Transaction, const QString& Script);

// The first column of the first row; null when there is none.
QVariant FirstValue(TTransaction& Transaction, const QString& Sql, const TParams& Params = {});
QVariantList FirstRow(TTransaction& Transaction, const QString& Sql, const TParams& Params = {});
void ForEachRow(TTransaction& Transaction, const QString& Sql, const TParams& Params,
                const std::function<void(const TStatement& Row)>& Work);

// Calls a stored procedure with its inputs by name, types as the database describes them, and gives its
// outputs by name. Inputs that are not named are null.
QHash<QString, QVariant> CallProcedure(TTransaction& Transaction, const QString& Name,
                                       const TParams& Inputs = {});
