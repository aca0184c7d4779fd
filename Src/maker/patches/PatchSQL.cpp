#include "Src/maker/patches/PatchSQL.h"

#include "Platform/db/SqlText.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/ScriptCheck.h"

QStringList ReadScript(const QString& FileName)
{
    return SplitScript(TXMLDocument::Decode(ReadFile(FileName)));
}

void RunStatements(const QStringList& Statements)
{
    CheckStatements(Statements);
    const QList<QStringList> Units = CommittedAtOnce(Statements);
    TBackupProgress Progress("Обновяване на базата данни ...", Units.size());
    qint64 Done = 0;
    for (const QStringList& Unit : Units) {
        ChangeDatabase({}, [&] {
            for (const QString& Statement : Unit)
                ExecSQL(Statement);
        });
        Progress(++Done); // whoever sees a program that doesn't answer ends it
    }
}
