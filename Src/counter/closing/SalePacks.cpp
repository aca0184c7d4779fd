#include "Src/counter/closing/SalePacks.h"

#include "Src/core/Messages.h"
#include "Src/counter/document/SaleLine.h"
#include "Src/verification/packs/MissingPacks.h"
#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/PackScanning.h"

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

bool StaysForFailedPacks(const QList<TSaleLine*>& Lines)
{
    QStringList Failed;
    for (const TSaleLine* Line : Lines)
        Failed += DescribeFailedPacks(Line->Article.CYR_NAME(), Line->EMVSInfo);
    return !Failed.isEmpty() &&
           Confirm("Съществуват верифицирани позиции с предупреждения:\r\n\r\n" + Failed.join("\r\n") +
                   "\r\n\r\nЖелаете ли да останете в продажбата и да коригирате данните?");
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
    WarnOfPacks("Има опаковки, които не са продадени, а са отчетени в БОВЛ като отпуснати.", PackIDs);
}

void WarnOfSurplusPacks(const QList<TSaleLine*>& Lines)
{
    QStringList Surplus;
    for (const TSaleLine* Line : Lines)
        Surplus += DescribeSurplusPacks(Line->Article.CYR_NAME(), Line->EMVSInfo,
                                        Line->TotalGivenDifferentPacksCount());
    WarnOfSurplusPacks(Surplus);
}
