#include "Src/deliveries/receipt/LotLabels.h"

#include "Src/core/Messages.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/lookups/MasterData.h"

void TLotLabels::AddArticleLabels(const TDeliveryItem& Lot, int Count)
{
    const QString First = GetArticleBarcode1(Lot.ARTICLE_ID);
    const QString Barcode = First.isEmpty() ? GetArticleBarcode2(Lot.ARTICLE_ID) : First;
    Add(Lot, Barcode, Count);
    if (!Barcode.isEmpty() && FStore != dkNZOK)
        FDearer.Compare(Lot.ARTICLE_ID, Lot.SALE_PRICE);
}

void TLotLabels::AddLotLabels(const TDeliveryItem& Lot, int Count)
{
    Add(Lot, MakeDeliveryItemBarcode(Lot.ID), Count);
}

void TLotLabels::Add(const TDeliveryItem& Lot, const QString& Barcode, int Count)
{
    if (Barcode.isEmpty())
        return;
    TArticle Article;
    Article.Load(Lot.ARTICLE_ID);
    const Currency Now = SalePriceAt(N18Now(), Article, Lot.SALE_PRICE);
    FPrinter.Add({.Name = Lot.ARTICLE_NAME,
                  .Barcode = Barcode,
                  .Price = Lot.SALE_PRICE,
                  .PromotionPrice = Now < Lot.SALE_PRICE ? Now : Currency(),
                  .Reimbursement = GetArticleReimbursement(Lot.ARTICLE_ID),
                  .NZOKCode = Lot.NZOK_CODE,
                  .ArticleNo = Lot.ARTICLE_ID,
                  .ParcelNo = Lot.PARCEL_NO,
                  .ExpiryDate = Lot.EXPIRY_DATE,
                  .Shelf = GetShelfName(Lot.SHELF_ID),
                  .Count = qMax(1, Count)}); // a broken pack gets a label, too
}

void TLotLabels::Print() const
{
    if (FPrinter.Count() == 0) {
        ShowWarning("Няма стоки, за които да е отбелязан печат на баркод!");
        return;
    }
    FPrinter.Print();
    FDearer.Tell();
}
