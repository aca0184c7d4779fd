#include "Src/deliveries/receipt/RecoverFile.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/document/Delivery.h"

#include <QDir>

QString DeliveryRecoverFile(TDeliveryKind Kind)
{
    return QDir(AppOptions->BackupFolder())
        .filePath("DeliveryAutoRecover" + QStringList{"", "Free", "NZOK", "Consign"}[StoreID(Kind)] + ".rci");
}

bool SaveWithRecoverFile(TDelivery& Delivery, const QString& FileName)
{
    bool IsStored = false;
    ChangeDatabase({lkStock, lkArticles}, [&] {
        IsStored = Delivery.Save();
        if (IsStored)
            NoteSavedFile(FileName, Delivery.DOCUMENT_NO());
    });
    return IsStored;
}
