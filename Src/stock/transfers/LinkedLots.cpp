#include "Src/stock/transfers/LinkedLots.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/transfers/StoreTransfer.h"

namespace {

void StepLinkedLot(TLinkedLot& Lot, int Step)
{
    const int Wanted = Lot.GivenQuantity + Step;
    if (Wanted <= Lot.QuantityLeft || Lot.IsDivisible)
        Lot.GivenQuantity = std::clamp(Wanted, 0, Lot.QuantityLeft);
}

} // namespace

bool MayUseGeneralStore()
{
    return GeneralOptions->UseGeneralStoreForNZOK() &&
           UserHasRight(GetCurrentUserID(), raSellFreeStockToFund);
}

TLinkedLots::TLinkedLots()
    : TObjectList({
          {"DELIVERY_ITEM_ID", &TLinkedLot::DeliveryItemID},
          {"ARTICLE_ID", &TLinkedLot::ArticleID},
          {"NZOK_CODE", &TLinkedLot::NZOKCode},
          {"ARTICLE_CYR_NAME", &TLinkedLot::ArticleName},
          {"PARCEL_NO", &TLinkedLot::ParcelNo},
          {"EXPIRY_DATE", &TLinkedLot::ExpiryDate},
          {"DELIVERY_NO", &TLinkedLot::DeliveryNo},
          {"DEL_TYPE_NAME", &TLinkedLot::DelTypeName},
          {"SALE_PRICE", &TLinkedLot::SalePrice},
          {"SHELF_NAME", &TLinkedLot::ShelfName},
          {"ATOMIC_FACTOR", &TLinkedLot::AtomicFactor},
          {"QUANTITY_LEFT", &TLinkedLot::QuantityLeft},
          {"GIVEN_QUANTITY", &TLinkedLot::GivenQuantity},
          {"QUANTITY_LEFT_PACKS",
           [](const TLinkedLot& L) { return QuantityToMeasuresText(L.QuantityLeft, 0, L.Measures); }},
          {"GIVEN_QUANTITY_PACKS",
           [](const TLinkedLot& L) { return QuantityToMeasuresText(L.GivenQuantity, 0, L.Measures); }},
      })
{}

void TLinkedLots::Load(const QString& NZOKCode, bool IsSpecialSupplier)
{
    const QString Code = NZOKCode.left(5);
    ReadLots(R"(SELECT DISTINCT OTHER.NZOK_CODE
                FROM NHIF_MAPPING OWN
                JOIN NHIF_MAPPING OTHER ON OTHER.CPR_CODE = OWN.CPR_CODE
                WHERE OWN.NZOK_CODE = :WHICH AND OWN.CPR_CODE <> '')",
             Code, FindArticleIDByNZOKCode(Code), IsSpecialSupplier);
}

void TLinkedLots::LoadFrom(int ArticleID, int ForArticleID, bool IsSpecialSupplier)
{
    ReadLots("SELECT NZOK_CODE FROM ARTICLE_NZOK WHERE ID = :WHICH", ArticleID, ForArticleID,
             IsSpecialSupplier);
}

void TLinkedLots::ReadLots(const char* Codes, const QVariant& Of, int ForArticleID, bool IsSpecialSupplier)
{
    Clear();
    FArticleID = ForArticleID;
    FMeasures = LoadArticleMeasures(FArticleID);
    if (FArticleID < 0)
        return;
    const auto Rows = OpenQuery(
        QString(
            R"(SELECT DI.ID, D.DEL_TYPE_ID, A.ID ARTICLE_ID, AN.NZOK_CODE, A.CYR_NAME, AN.IS_DIVISIBLE, P.PARCEL_NO,
                      P.EXPIRY_DATE, D.DOCUMENT_NO, T.NAME TYPE_NAME, H.NAME SHELF_NAME, DI.SALE_PRICE, DI.QUANTITY_LEFT,
                      COALESCE(M.FACTOR, 1) FACTOR
               FROM (%1) LINKED
               JOIN ARTICLE_NZOK AN ON AN.NZOK_CODE = LINKED.NZOK_CODE
               LEFT JOIN ARTICLE A ON A.ID = AN.ID
               LEFT JOIN DELIVERY_ITEM DI ON DI.ARTICLEID = A.ID
               LEFT JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
               LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
               LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
               LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
               LEFT JOIN SHELF H ON H.ID = DI.SHELF_ID
               LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
               WHERE A.ID <> :ARTICLE AND %2 AND (D.DEL_TYPE_ID = 2 OR :ALL_STORES = 'T')
                 AND (:ANY_SUPPLIER = 'T' OR COALESCE(S.IS_SPECIAL, 'F') = :IS_SPECIAL)
               ORDER BY IIF(D.DEL_TYPE_ID = 2, 0, 1), D.DEL_DATE, DI.ID)")
            .arg(Codes, SalableLot),
        {{"WHICH", Of},
         {"ARTICLE", FArticleID},
         {"ALL_STORES", MayUseGeneralStore()},
         {"ANY_SUPPLIER", !GeneralOptions->UseSpecialSupplierForNZOKPrescr()},
         {"IS_SPECIAL", IsSpecialSupplier}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Add() = {.DeliveryItemID = Row["ID"].AsInteger(),
                 .Store = KindOfStore(Row["DEL_TYPE_ID"].AsInteger()),
                 .ArticleID = Row["ARTICLE_ID"].AsInteger(),
                 .NZOKCode = Row["NZOK_CODE"].AsString(),
                 .ArticleName = Row["CYR_NAME"].AsString(),
                 .ParcelNo = Row["PARCEL_NO"].AsString(),
                 .DelTypeName = Row["TYPE_NAME"].AsString(),
                 .ShelfName = Row["SHELF_NAME"].AsString(),
                 .ExpiryDate = Row["EXPIRY_DATE"].AsDate(),
                 .DeliveryNo = Row["DOCUMENT_NO"].AsInteger(),
                 .SalePrice = Row["SALE_PRICE"].AsCurrency(),
                 .Measures = LoadArticleMeasures(Row["ARTICLE_ID"].AsInteger()),
                 .AtomicFactor = Row["FACTOR"].AsInteger(),
                 .IsDivisible = Row["IS_DIVISIBLE"].AsBoolean(),
                 .QuantityLeft = Row["QUANTITY_LEFT"].AsInteger()};
}

int TLinkedLots::Total() const
{
    int Sum = 0;
    for (const TLinkedLot& Lot : *this)
        Sum += Lot.GivenQuantity;
    return Sum;
}

void TLinkedLots::AddPacks(TLinkedLot& Lot, int Count) const
{
    CheckSamePacks(Lot.AtomicFactor, AtomicFactor(FMeasures));
    StepLinkedLot(Lot, Count * Lot.AtomicFactor);
}

void TLinkedLots::AddUnits(TLinkedLot& Lot, int Count) const
{
    CheckSamePacks(Lot.AtomicFactor, AtomicFactor(FMeasures));
    if (!Lot.IsDivisible)
        throw EError(
            "Продуктът не е делим според актуализацията на НЗОК.\r\nНе можете да прехвърляте части от опаковката!");
    StepLinkedLot(Lot, Count);
}

QStringList TLinkedLots::Distribute(int RequiredQuantity)
{
    QStringList Refusals;
    for (const bool InPacks : {true, false})
        for (TLinkedLot& Lot : *this)
            try {
                const int Step = InPacks ? Lot.AtomicFactor : 1;
                for (int Before = -1; RequiredQuantity - Total() >= Step && Before != Lot.GivenQuantity;) {
                    Before = Lot.GivenQuantity;
                    InPacks ? AddPacks(Lot, 1) : AddUnits(Lot, 1);
                }
            } catch (const EError& Why) {
                Refusals += Why.Message();
            }
    Refusals.removeDuplicates();
    return Refusals;
}

void TLinkedLots::Transfer()
{
    for (TLinkedLot& Lot : *this) {
        if (Lot.GivenQuantity == 0)
            continue;
        TStoreTransfer Move;
        Move.IsNZOKLinkedArticlesTransfer = true;
        Move.TransferQuantity(GetCurrentUserID(), Lot.Store, Lot.Store,
                              {Lot.DeliveryItemID, Lot.ArticleID, Lot.AtomicFactor}, Lot.GivenQuantity,
                              FArticleID);
        Lot.QuantityLeft -= std::exchange(Lot.GivenQuantity, 0);
    }
}

void TLinkedNZOKArticleTransferInfoItems::AddIfShort(int ArticleID, int RequiredQuantity)
{
    const int Missing = RequiredQuantity -
                        GetArticleQuantityLeft(ArticleID, dkNZOK, GeneralOptions->UseGeneralStoreForNZOK());
    if (Missing > 0 && HasNZOKStockForMappedCodes(ArticleID))
        append({GetArticleNZOKCode(ArticleID), Missing});
}

QString TLinkedNZOKArticleTransferInfoItems::CodesText() const
{
    QStringList Codes;
    for (const TLinkedNZOKArticleTransferInfo& Line : *this)
        if (!Line.NZOKCode.isEmpty())
            Codes += Line.NZOKCode;
    return Codes.join(", ");
}
