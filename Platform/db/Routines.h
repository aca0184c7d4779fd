#pragma once

#include <QHash>
#include <QVariant>

#include <functional>
#include <memory>

class TStatement;
class TTransaction;

// One-line work with the database. Values always travel as parameters, by name.
using TParams = QList<std::pair<QString, QVariant>>;

// How many rows a statement changed. The server is asked only when somebody wants to know.
class TChangedRows {
public:
    explicit TChangedRows(std::shared_ptr<const TStatement> Executed) : FExecuted(std::move(Executed)) {}
    operator qint64() const;

private:
    std::shared_ptr<const TStatement> FExecuted;
};

TChangedRows Execute(TTransaction& Transaction, const QString& Sql, const TParams& Params = {});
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
