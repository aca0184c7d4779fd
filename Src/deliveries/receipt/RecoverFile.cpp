#include "Src/deliveries/receipt/RecoverFile.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/settings/AppOptions.h"

#include <QCryptographicHash>
#include <QDir>

namespace {

// Empty without a file that can be read.
QString DigestOf(const QString& FileName)
{
    QFile File(FileName);
    return File.open(QFile::ReadOnly)
               ? QCryptographicHash::hash(File.readAll(), QCryptographicHash::Sha256).toHex()
               : QString();
}

} // namespace

QString DeliveryRecoverFile(TDeliveryKind Kind)
{
    return QDir(AppOptions->BackupFolder())
        .filePath("DeliveryAutoRecover" + QStringList{"", "Free", "NZOK", "Consign"}[StoreID(Kind)] + ".rci");
}

bool SaveWithRecoverFile(TDelivery& Delivery, const QString& FileName)
{
    const QString Digest = DigestOf(FileName);
    bool IsStored = false;
    ChangeDatabase({lkStock, lkArticles}, [&] {
        IsStored = Delivery.Save();
        if (IsStored && !Digest.isEmpty())
            ExecSQL("UPDATE OR INSERT INTO SAVED_DELIVERY_FILE (DIGEST, DOCUMENT_NO) VALUES (:DIGEST, :NO)",
                    {{"DIGEST", Digest}, {"NO", Delivery.DOCUMENT_NO()}});
    });
    return IsStored;
}

int SavedFromRecoverFile(const QString& FileName)
{
    return GetQueryValue("SELECT DOCUMENT_NO FROM SAVED_DELIVERY_FILE WHERE DIGEST = :DIGEST",
                         {{"DIGEST", DigestOf(FileName)}})
        .toInt();
}

void DropRecoverFile(TKeptWork& Kept)
{
    const QString Digest = DigestOf(Kept.FileName());
    Kept.Drop();
    if (!Digest.isEmpty() && !Kept.IsWaiting())
        ChangeDatabase({}, [&] {
            ExecSQL("DELETE FROM SAVED_DELIVERY_FILE WHERE DIGEST = :DIGEST", {{"DIGEST", Digest}});
        });
}
