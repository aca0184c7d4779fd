#include "Src/verification/packs/SalePackList.h"

#include "Platform/db/Statement.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

// Fills each pack that is still empty up to its size from the lots, in their order.
void FillPacks(QList<TSoldPack>& Packs, QList<TSoldPack>& Lots, int PackSize, bool OnlyOwnBatch)
{
    for (TSoldPack& Pack : Packs) {
        if (Pack.GivenQuantity > 0)
            continue;
        for (TSoldPack& Lot : Lots) {
            if (OnlyOwnBatch && Lot.BatchID.compare(Pack.BatchID.left(20), Qt::CaseInsensitive) != 0)
                continue;
            const int Taken = std::min(Lot.GivenQuantity, PackSize - Pack.GivenQuantity);
            if (Taken <= 0)
                continue;
            Pack.GivenQuantity += Taken;
            Pack.DeliveryItemID = Lot.DeliveryItemID;
            Lot.GivenQuantity -= Taken;
        }
    }
}

QList<TSoldPack> MergedByBatch(const QList<TSoldPack>& Rows, bool KeepSerials)
{
    QList<TSoldPack> Single, Batches;
    for (const TSoldPack& Row : Rows) {
        if (Row.BatchID.isEmpty() || (KeepSerials && !Row.SerialNumber.isEmpty()))
            Single.append(Row);
        else if (const auto Batch = std::ranges::find(Batches, Row.BatchID, &TSoldPack::BatchID);
                 Batch != Batches.end())
            Batch->GivenQuantity += Row.GivenQuantity;
        else
            Batches.append(
                {-1, {}, {}, Row.BatchID, Row.ExpiryDate, {}, Row.GivenQuantity, Row.DeliveryItemID});
    }
    return Single + Batches;
}

} // namespace

TScannedPacks::TScannedPacks(TTransaction& Transaction, QDate First, QDate Last)
{
    ForEachRow(Transaction, R"(
        SELECT S.ID, SI.ARTICLE_ID, P.ID, P.PRODUCT_CODE, P.SERIAL_NUMBER, P.BATCH_ID, P.EXPIRY_DATE, P.BARCODE_TEXT
        FROM SALE S
        INNER JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        INNER JOIN EMVS_SALE_ITEM_INFO I ON I.SALE_ITEM_ID = SI.ID
        INNER JOIN EMVS_PACK_OPERATION O ON O.ID = I.EMVS_PACK_OPERATION_ID
        INNER JOIN EMVS_PACK P ON P.ID = O.EMVS_PACK_ID
        WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2 AND P.BATCH_ID <> ''
        ORDER BY I.ID)",
               {{"SINCE", First}, {"UNTIL", Last.addDays(1)}}, [&](const TStatement& Row) {
                   const auto Text = [&](int Column) { return Row.Value(Column).toString(); };
                   FPacks[{Row.Value(0).toInt(), Row.Value(1).toInt()}].append(
                       {Row.Value(2).toInt(), Text(3), Text(4), Text(5), Text(6), Text(7)});
               });
}

QList<TSoldPack> TScannedPacks::Divide(int SaleID, int ArticleID, int PackSize, QList<TSoldPack> Lots) const
{
    QList<TSoldPack> Packs = FPacks.value({SaleID, ArticleID});
    FillPacks(Packs, Lots, PackSize, true);
    std::ranges::stable_sort(Lots, {},
                             [](const TSoldPack& Lot) { return std::pair(Lot.GivenQuantity, Lot.BatchID); });
    FillPacks(Packs, Lots, PackSize, false);
    Packs += Lots;
    Packs.removeIf([](const TSoldPack& Row) { return Row.GivenQuantity <= 0; });
    return MergedByBatch(Packs, GeneralOptions->NHIF2019XMLExportEMVSData());
}

bool IsNHIFReportEMVSInfoDate(QDate Date)
{
    return Date >= GeneralOptions->NHIFXMLReportEMVSInfoStartDate();
}
