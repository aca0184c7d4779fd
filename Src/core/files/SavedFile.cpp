#include "Src/core/files/SavedFile.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"

#include <QCryptographicHash>
#include <QFile>

// Empty without a file that can be read.
static QString DigestOf(const QString& FileName)
{
    QFile File(FileName);
    return File.open(QFile::ReadOnly)
               ? QCryptographicHash::hash(File.readAll(), QCryptographicHash::Sha256).toHex()
               : QString();
}

void NoteSavedFile(const QString& FileName, int DocumentNo)
{
    if (const QString Digest = DigestOf(FileName); !Digest.isEmpty())
        ExecSQL("UPDATE OR INSERT INTO SAVED_FILE (DIGEST, DOCUMENT_NO) VALUES (:DIGEST, :NO)",
                {{"DIGEST", Digest}, {"NO", DocumentNo}});
}

int NumberOfSaved(TKeptWork& Kept, const QString& Message)
{
    const int DocumentNo = GetQueryValue("SELECT DOCUMENT_NO FROM SAVED_FILE WHERE DIGEST = :DIGEST",
                                         {{"DIGEST", DigestOf(Kept.FileName())}})
                               .toInt();
    if (DocumentNo <= 0)
        return 0;
    ShowInfo(Format(Message, {DocumentNo}));
    DropRecoverFile(Kept);
    return DocumentNo;
}

void DropRecoverFile(TKeptWork& Kept)
{
    const QString Digest = DigestOf(Kept.FileName());
    Kept.Drop();
    if (!Digest.isEmpty() && !Kept.IsWaiting())
        ChangeDatabase({}, [&] {
            ExecSQL("DELETE FROM SAVED_FILE WHERE DIGEST = :DIGEST", {{"DIGEST", Digest}});
        });
}
