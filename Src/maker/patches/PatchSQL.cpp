#include "Src/maker/patches/PatchSQL.h"

#include "Platform/db/SqlText.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

// Whatever comments stand before them.
bool BeginsWith(const QString& Statement, const char* Words)
{
    const QRegularExpression Beginning(QString(R"(\A(\s|--[^\n]*(\n|\z)|/\*.*?\*/)*(%1)\b)").arg(Words),
                                       QRegularExpression::CaseInsensitiveOption |
                                           QRegularExpression::DotMatchesEverythingOption);
    return Beginning.match(Statement).hasMatch();
}

} // namespace

QStringList ReadScript(const QString& FileName)
{
    return SplitScript(TXMLDocument::Decode(ReadFile(FileName)));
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

void RunStatements(const QStringList& Statements)
{
    CheckStatements(Statements);
    for (auto At = Statements.begin(); At != Statements.end();) {
        const auto End = IsSchemaChange(*At) ? At + 1 : std::find_if(At, Statements.end(), IsSchemaChange);
        ChangeDatabase({}, [&] {
            for (; At != End; ++At)
                ExecSQL(*At);
        });
    }
}
