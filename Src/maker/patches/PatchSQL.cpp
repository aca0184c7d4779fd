#include "Src/maker/patches/PatchSQL.h"

#include "Platform/db/SqlText.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/ScriptCheck.h"

#include <algorithm>

QStringList ReadScript(const QString& FileName)
{
    return SplitScript(TXMLDocument::Decode(ReadFile(FileName)));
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
