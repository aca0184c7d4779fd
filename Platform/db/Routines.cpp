#include "Platform/db/Routines.h"

#include "Platform/db/Database.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Errors.h"

#include <QRegularExpression>

namespace {

void Start(TStatement& Statement, const TParams& Params)
{
    for (const auto& [Name, Value] : Params)
        Statement.Bind(Name, Value);
    try {
        Statement.Execute();
    } catch (const EDatabaseError& Error) {
        // Somebody else has inserted that row in the same moment: now it is there to be updated.
        static const QRegularExpression MayUpdate("^\\s*(UPDATE OR INSERT|EXECUTE PROCEDURE)\\b");
        if (!Error.IsDoubleKey() || !Statement.Text().contains(MayUpdate))
            throw;
        Statement.Execute();
    }
}

} // namespace

TChangedRows::operator qint64() const
{
    return FExecuted->AffectedRows();
}

TChangedRows Execute(TTransaction& Transaction, const QString& Sql, const TParams& Params)
{
    const auto Statement = std::make_shared<TStatement>(Transaction, Sql);
    Start(*Statement, Params);
    return TChangedRows(Statement);
}

void ExecuteScript(TTransaction& Transaction, const QString& Script)
{
    for (const QString& Sql : SplitScript(Script))
        Execute(Transaction, Sql);
}

QVariant FirstValue(TTransaction& Transaction, const QString& Sql, const TParams& Params)
{
    return FirstRow(Transaction, Sql, Params).value(0);
}

QVariantList FirstRow(TTransaction& Transaction, const QString& Sql, const TParams& Params)
{
    TStatement Statement(Transaction, Sql);
    Start(Statement, Params);
    QVariantList Values;
    if (Statement.Fetch())
        for (int Column = 0; Column < static_cast<int>(Statement.Columns().size()); ++Column)
            Values += Statement.Value(Column);
    return Values;
}

void ForEachRow(TTransaction& Transaction, const QString& Sql, const TParams& Params,
                const std::function<void(const TStatement& Row)>& Work)
{
    TStatement Statement(Transaction, Sql);
    Start(Statement, Params);
    while (Statement.Fetch())
        Work(Statement);
}

QHash<QString, QVariant> CallProcedure(TTransaction& Transaction, const QString& Name, const TParams& Inputs)
{
    static const QRegularExpression Identifier("^[A-Za-z_][A-Za-z0-9_$]*$");
    Check(Identifier.match(Name).hasMatch(), "Not a procedure name: " + Name);
    const QStringList Names = Transaction.ProcedureInputs(Name);
    TStatement Statement(Transaction, "EXECUTE PROCEDURE " + Name +
                                          (Names.isEmpty() ? QString() : "(:" + Names.join(", :") + ")"));
    Start(Statement, Inputs);
    QHash<QString, QVariant> Outputs;
    if (Statement.Fetch())
        for (const TColumn& Column : Statement.Columns())
            Outputs.insert(Column.Field.Name, Statement.Value(Column.Field.Name));
    return Outputs;
}
