#include "Src/counter/closing/SalePacks.h"

#include "Src/core/Messages.h"
#include "Src/counter/document/SaleLine.h"
#include "Src/verification/packs/MissingPacks.h"
#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/packs/PackRegistry.h"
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
    for (TSaleLine* Line : Lines) {
        const QList<int> Supplied = SuppliedPacks({Line});
        if (Supplied.size() <= Line->TotalGivenDifferentPacksCount())
            continue;
        QStringList Serials;
        for (const int PackID : Supplied)
            Serials += LoadEMVSPackProductInfo(PackID).Serial;
        Surplus += QString("%1: %2 вместо %3, серийни номера %4")
                       .arg(Line->Article.CYR_NAME())
                       .arg(Supplied.size())
                       .arg(Line->TotalGivenDifferentPacksCount())
                       .arg(Serials.join(", "));
    }
    if (!Surplus.isEmpty())
        ShowWarning(
            "В БОВЛ са отчетени като отпуснати повече опаковки, отколкото са продадени:\r\n" +
            Surplus.join("\r\n") +
            "\r\n\r\nСканирайте онези, които остават в аптеката, с \"ВРЪЩАНЕ В ПРОДАЖБА\" в прозореца "
            "\"Верификация\".");
}
