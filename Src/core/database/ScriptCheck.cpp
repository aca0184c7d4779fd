#include "Src/core/database/ScriptCheck.h"

#include "Platform/values/Errors.h"

#include <QRegularExpression>

bool BeginsWith(const QString& Statement, const char* Words)
{
    const QRegularExpression Beginning(QString(R"(\A(\s|--[^\n]*(\n|\z)|/\*.*?\*/)*(%1)\b)").arg(Words),
                                       QRegularExpression::CaseInsensitiveOption |
                                           QRegularExpression::DotMatchesEverythingOption);
    return Beginning.match(Statement).hasMatch();
}

void CheckStatements(const QStringList& Statements)
{
    for (const QString& Statement : Statements)
        if (BeginsWith(Statement,
                       R"(COMMIT|ROLLBACK|CONNECT|DISCONNECT|SET\s+TRANSACTION|(CREATE|DROP)\s+DATABASE)"))
            throw EError("Обновяването съдържа недопустима команда: " + Statement.left(100));
}

bool IsSchemaChange(const QString& Statement)
{
    return BeginsWith(Statement, "CREATE|ALTER|RECREATE|DROP|DECLARE|COMMENT|GRANT|REVOKE");
}

QList<QStringList> CommittedAtOnce(const QStringList& Statements)
{
    QList<QStringList> Units;
    bool MayJoin = false;
    for (const QString& Statement : Statements) {
        const bool IsData = !IsSchemaChange(Statement) && !BeginsWith(Statement, R"(EXECUTE\s+BLOCK)");
        if (IsData && MayJoin)
            Units.last() += Statement;
        else
            Units += QStringList(Statement);
        MayJoin = IsData;
    }
    return Units;
}
