#include "Src/counter/closing/SalePacks.h"

#include "Src/core/Messages.h"
#include "Src/counter/document/SaleLine.h"
#include "Src/verification/packs/MissingPacks.h"
#include "Src/verification/packs/PackRegistry.h"

bool ConfirmMissingPacks(const QList<TSaleLine*>& Lines)
{
    TMissingPacks Missing;
    for (const TSaleLine* Line : Lines) {
        const int Packs = Line->TotalGivenDifferentPacksCount() - Line->EMVSBarcodesCount();
        if (Line->Article.EMVS_PRODUCT() && Packs > 0) {
            ++Missing.Lines;
            Missing.Packs += Packs;
        }
    }
    return !Missing.WantsToScan("Желаете ли да останете в продажбата и да ги сканирате?");
}

QList<int> SuppliedPacks(const QList<TSaleLine*>& Lines)
{
    QList<int> PackIDs;
    for (const TSaleLine* Line : Lines)
        for (const TEMVSPackInfo& Pack : Line->EMVSInfo.Packs())
            if (Pack.CheckedState == csPassed)
                PackIDs += Pack.PackID;
    return PackIDs;
}

void WarnOfUnsoldPacks(const QList<int>& PackIDs)
{
    QStringList Serials;
    for (const int PackID : PackIDs)
        Serials += LoadEMVSPackProductInfo(PackID).Serial;
    if (!Serials.isEmpty())
        ShowWarning("Има опаковки, които не са продадени, а са отчетени в БОВЛ като отпуснати.\r\n"
                    "Серийни номера: " +
                    Serials.join(", ") +
                    "\r\n\r\n"
                    "Сканирайте ги с \"ВРЪЩАНЕ В ПРОДАЖБА\" в прозореца \"Верификация\".");
}
