#include "Src/verification/packs/SalePackList.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

// The packs that were scanned for the lines of some sales, by sale and article.
QHash<std::pair<int, int>, QList<TSoldPack>> ReadScannedPacks(TTransaction& Transaction,
                                                              const QString& OfSales, const TParams& Params)
{
    QHash<std::pair<int, int>, QList<TSoldPack>> Packs;
    ForEachRow(Transaction,
               QString(R"(
        SELECT S.ID, SI.ARTICLE_ID, P.ID, P.PRODUCT_CODE, P.SERIAL_NUMBER, P.BATCH_ID, P.EXPIRY_DATE, P.BARCODE_TEXT
        FROM SALE S
        INNER JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        INNER JOIN EMVS_SALE_ITEM_INFO I ON I.SALE_ITEM_ID = SI.ID
        INNER JOIN EMVS_PACK_OPERATION O ON O.ID = I.EMVS_PACK_OPERATION_ID
        INNER JOIN EMVS_PACK P ON P.ID = O.EMVS_PACK_ID
        WHERE %1 AND P.BATCH_ID <> ''
        ORDER BY I.ID)")
                   .arg(OfSales),
               Params, [&](const TStatement& Row) {
                   const auto Text = [&](int Column) { return Row.Value(Column).toString(); };
                   Packs[{Row.Value(0).toInt(), Row.Value(1).toInt()}].append(
                       {Row.Value(2).toInt(), Text(3), Text(4), Text(5), Text(6), Text(7)});
               });
    return Packs;
}

QList<TSoldPack> SoldLots(const TParams& SaleAndArticle)
{
    QList<TSoldPack> Lots;
    const auto Rows = OpenQuery(R"(SELECT P.PARCEL_NO, P.EXPIRY_DATE, SI.GIVEN_QUANTITY, DI.ID
                                   FROM SALE_ITEM SI
                                   INNER JOIN DELIVERY_ITEM DI ON DI.ID = SI.DELIVERY_ITEM_ID
                                   LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
                                   WHERE SI.SALE_ID = :SALE AND DI.ARTICLEID = :ARTICLE
                                   ORDER BY SI.ID)",
                                SaleAndArticle);
    for (; !Rows->IsEof(); Rows->Next()) {
        TSoldPack& Lot = Lots.emplace_back();
        Lot.BatchID = Rows->Field(0).AsString();
        Lot.ExpiryDate = Rows->Field(1).AsDate().toString("yyMMdd");
        Lot.GivenQuantity = Rows->Field(2).AsInteger();
        Lot.DeliveryItemID = Rows->Field(3).AsInteger();
    }
    return Lots;
}

// Each pack that has nothing yet takes up to its size from the lots, in their order.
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
    : FPacks(ReadScannedPacks(Transaction,
                              "S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2",
                              {{"SINCE", First}, {"UNTIL", Last.addDays(1)}}))
{}

TScannedPacks::TScannedPacks(TTransaction& Transaction, int SaleID)
    : FPacks(ReadScannedPacks(Transaction, "S.ID = :ID", {{"ID", SaleID}}))
{}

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

QList<TSoldPack> BuildSaleEMVSPackList(int SaleID, int ArticleID)
{
    return TScannedPacks(DM->MainTransaction, SaleID)
        .Divide(SaleID, ArticleID, std::max(1, GetAtomicMeasureFactor(ArticleID)),
                SoldLots({{"SALE", SaleID}, {"ARTICLE", ArticleID}}));
}

bool IsNHIFReportEMVSInfoDate(QDate Date)
{
    return Date >= GeneralOptions->NHIFXMLReportEMVSInfoStartDate();
}
