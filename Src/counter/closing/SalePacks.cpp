#include "Src/counter/closing/SalePacks.h"

#include "Src/core/Messages.h"
#include "Src/counter/document/SaleLine.h"
#include "Src/verification/packs/PackRegistry.h"

bool ConfirmMissingPacks(const QList<TSaleLine*>& Lines)
{
    int ShortLines = 0, Missing = 0;
    for (const TSaleLine* Line : Lines) {
        const int Packs = Line->TotalGivenDifferentPacksCount() - Line->EMVSBarcodesCount();
        if (Line->Article.EMVS_PRODUCT() && Packs > 0) {
            ++ShortLines;
            Missing += Packs;
        }
    }
    return Missing == 0 ||
           !Confirm(Format("Съществуват позиции, подлежащи на верифициране, за които не са сканирани "
                           "необходимия брой опаковки.\r\n\r\nБрой позиции: %d\r\n"
                           "Брой необходими баркодове: %d\r\n\r\n"
                           "Желаете ли да останете в продажбата и да ги сканирате?",
                           {ShortLines, Missing}));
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
