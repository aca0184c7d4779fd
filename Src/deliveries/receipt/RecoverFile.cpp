#include "Src/deliveries/receipt/RecoverFile.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/settings/AppOptions.h"

#include <QCryptographicHash>
#include <QDir>

namespace {

// Empty without a file that can be read.
QString RecoverFileDigest(TDeliveryKind Kind)
{
    QFile File(DeliveryRecoverFile(Kind));
    return File.open(QFile::ReadOnly)
               ? QCryptographicHash::hash(File.readAll(), QCryptographicHash::Sha256).toHex()
               : QString();
}

} // namespace

QString DeliveryRecoverFile(TDeliveryKind Kind)
{
    return QDir(AppOptions->BackupFolder())
        .filePath("DeliveryAutoRecover" + QStringList{"Free", "NZOK", "Consign"}[Kind] + ".rci");
}

bool SaveWithRecoverFile(TDelivery& Delivery)
{
    const QString Digest = RecoverFileDigest(Delivery.DeliveryKind());
    bool IsStored = false;
    ChangeDatabase({lkStock, lkArticles}, [&] {
        IsStored = Delivery.Save();
        if (IsStored && !Digest.isEmpty())
            ExecSQL("UPDATE OR INSERT INTO SAVED_DELIVERY_FILE (DIGEST, DOCUMENT_NO) VALUES (:DIGEST, :NO)",
                    {{"DIGEST", Digest}, {"NO", Delivery.DOCUMENT_NO()}});
    });
    return IsStored;
}

int SavedFromRecoverFile(TDeliveryKind Kind)
{
    return GetQueryValue("SELECT DOCUMENT_NO FROM SAVED_DELIVERY_FILE WHERE DIGEST = :DIGEST",
                         {{"DIGEST", RecoverFileDigest(Kind)}})
        .toInt();
}

void DeleteRecoverFile(TDeliveryKind Kind)
{
    const QString Digest = RecoverFileDigest(Kind);
    if (QFile File(DeliveryRecoverFile(Kind)); File.exists() && !File.remove())
        ShowWarning("Файлът " + File.fileName() +
                    " не може да бъде изтрит. Не продължавайте доставката от него.");
    else if (!Digest.isEmpty())
        ChangeDatabase({}, [&] {
            ExecSQL("DELETE FROM SAVED_DELIVERY_FILE WHERE DIGEST = :DIGEST", {{"DIGEST", Digest}});
        });
}
