#include "Src/maker/patches/PatchSQL.h"

#include "Platform/db/SqlText.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/ScriptCheck.h"

QStringList ReadScript(const QString& FileName)
{
    return SplitScript(TXMLDocument::Decode(ReadFile(FileName)));
}

void RunStatements(const QStringList& Statements)
{
    CheckStatements(Statements);
    for (const QStringList& Unit : CommittedAtOnce(Statements))
        ChangeDatabase({}, [&] {
            for (const QString& Statement : Unit)
                ExecSQL(Statement);
        });
}
