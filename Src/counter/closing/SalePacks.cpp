#include "Src/counter/closing/SalePacks.h"

#include "Src/core/Messages.h"
#include "Src/counter/document/SaleLine.h"
#include "Src/verification/packs/MissingPacks.h"
#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/packs/PackSales.h"
#include "Src/verification/PackScanning.h"

int MissingPacks(const TSaleLine& Line)
{
    return Line.Article.EMVS_PRODUCT()
               ? std::max(0, Line.TotalGivenDifferentPacksCount() - Line.EMVSBarcodesCount())
               : 0;
}

bool ConfirmMissingPacks(const QList<TSaleLine*>& Lines)
{
    TMissingPacks Missing;
    for (const TSaleLine* Line : Lines) {
        const int Packs = MissingPacks(*Line);
        Missing.Lines += Packs > 0;
        Missing.Packs += Packs;
    }
    return !Missing.WantsToScan("Желаете ли да останете в продажбата и да ги сканирате?");
}

bool StaysForPacksSoldElsewhere(const QList<TSaleLine*>& Lines, int SaleID)
{
    QStringList Sold;
    for (const TSaleLine* Line : Lines)
        for (const TEMVSPackInfo& Pack : Line->EMVSInfo.Packs())
            if (const TPackSale Sale = FindSaleOfPack(Pack.PackID, SaleID); Sale.ID >= 0)
                Sold += QString("%1, сериен № %2: %3")
                            .arg(Line->Article.CYR_NAME(), LoadEMVSPackProductInfo(Pack.PackID).Serial,
                                 Sale.Name);
    return !Sold.isEmpty() &&
           ConfirmStaying("Има опаковки, които вече са в друга продажба:\r\n\r\n" + Sold.join("\r\n") +
                          "\r\n\r\nЖелаете ли да останете в продажбата и да ги проверите?");
}

bool StaysForFailedPacks(const QList<TSaleLine*>& Lines)
{
    QStringList Failed;
    for (const TSaleLine* Line : Lines)
        Failed += DescribeFailedPacks(Line->Article.CYR_NAME(), Line->EMVSInfo);
    return !Failed.isEmpty() &&
           ConfirmStaying("Съществуват верифицирани позиции с предупреждения:\r\n\r\n" + Failed.join("\r\n") +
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
    QList<int> Unsold;
    std::ranges::copy_if(PackIDs, std::back_inserter(Unsold),
                         [](int PackID) { return FindSaleOfPack(PackID).ID < 0; });
    WarnOfPacks("Има опаковки, които не са продадени, а са отчетени в БОВЛ като отпуснати.", Unsold);
}

void WarnOfSurplusPacks(const QList<TSaleLine*>& Lines)
{
    QStringList Surplus;
    for (const TSaleLine* Line : Lines)
        Surplus += DescribeSurplusPacks(Line->Article.CYR_NAME(), Line->EMVSInfo,
                                        Line->TotalGivenDifferentPacksCount());
    WarnOfSurplusPacks(Surplus);
}
