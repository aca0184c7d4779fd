#include "Src/sale/model/RetailSale.h"

#include "Src/core/Messages.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"

namespace {

std::vector<TObjectColumn<TSaleItem>> ItemColumns()
{
    return {
        {"ARTICLE_ID", [](const TSaleItem& Line) { return Line.Article.ID(); }},
        {"ARTICLE_NAME", [](const TSaleItem& Line) { return Line.Article.CYR_NAME(); }, 100},
        {"GIVEN_QUANTITY", "Quantity"},
        {"QUANTITY_VISUAL", "QuantityVisual", 20},
        {"MEASURE_ID", "MeasureID"},
        {"MEASURE_NAME", [](const TSaleItem& Line) { return Line.Measure().Name; }, 100},
        {"TOTAL_PRICE", &TSaleItem::GetTotalPrice},
        {"RED_IN_GRID", &TSaleItem::ExpiryWarningState},
        {"MEASURE_FACTOR", [](const TSaleItem& Line) { return Line.Measure().Factor; }},
        {"IS_STORNED", &TSaleItem::IsStorned},
        {"NZOK_CODE", [](const TSaleItem& Line) { return Line.Article.NZOK_CODE(); }, 10},
        {"MKB", &TSaleItem::MKB, 5},
        {"SALE_PRICE_WITH_POS_TO", &TSaleItem::UnitPriceWithPosDiscount},
        {"PATIENT_TOTAL", &TSaleItem::PatientTotalPrice},
        {"RZOK_TOTAL", &TSaleItem::RZOKTotalPrice},
        {"PERIOD", &TSaleItem::Period},
        {"EMVS_BARCODES_INFO", &TSaleItem::EMVSBarcodesInfo, 20},
        {"EMVS_BARCODES_STATUS", &TSaleItem::EMVSBarcodesStatus},
        {"EMVS_PRODUCT",
         [](const TSaleItem& Line) { return QString(Line.Article.EMVS_PRODUCT() ? "T" : "F"); }, 1},
    };
}

std::unique_ptr<TSaleItem> LineOfArticle(TSale& Sale, int ArticleID)
{
    auto Line = std::make_unique<TSaleItem>(Sale);
    if (!Line->SetArticle(ArticleID))
        throw EError(QString("Стоката с код %1 вече не съществува.").arg(ArticleID));
    return Line;
}

} // namespace

TSale::TSale() : Items(ItemColumns()), FEditItem(std::make_unique<TSaleItem>(*this))
{
    UseSaveTimeAsSaleDate = true;
    Clear();
}

void TSale::Clear()
{
    ClearDocument();
    Items.Clear();
    MixedPaymentsInfo.Clear();
    ApplyPriceRules = true;
    FSIndexPrevDate = FSespaExportPlannedDate = SaleDate();
    FPrescriptionDate = SaleDate().date();
    FIsVeteranSale = false;
    FPrescriptionNo = FSIndex = 0;
    FPatientAge = FAdditionalDiscountAdded = FLoyaltyPointsGenerated = 0;
    FLoyaltyDiscountSum = 0;
    FLoyaltyEventID = FLoyaltyDiscountSumEventID = FPartnerOrderID = -1;
    FRemark = FInvoiceRemark = FPharmacistUIN = FLoyaltySaleRemark = FSespaCountryCode = QString();
    FAmbSheetNo = FAmbSheetPrescrNo = FPatientBookletNo = QString();
}

QList<TSaleLine*> TSale::Lines() const
{
    QList<TSaleLine*> Result;
    for (TSaleItem& Line : Items)
        Result.append(&Line);
    return Result;
}

TSaleItem* TSale::AddEditItemToItems()
{
    Check(EditItem().HasArticle(), "The working line has no article");
    TSaleItem* Line = nullptr;
    if (EditItem().Quantity() != 0) {
        Line = &Items.Add(std::make_unique<TSaleItem>(*this), 0);
        Line->Assign(EditItem());
        Line->EnsureMinimumTotal();
        Line->SetModified(false);
        SetModified(true);
    }
    EditItem().Clear();
    return Line;
}

void TSale::DeleteItem(int Index)
{
    Items.Delete(Index);
    SetModified(true);
}

QString TSale::AddItemFromTransfer(const TDocumentToSaleTransferItemInfo& Entry)
{
    std::unique_ptr<TSaleItem> NewLine = LineOfArticle(*this, Entry.ArticleID);
    const TArticle& Article = NewLine->Article;
    if (const QString Why = WhyArticleIsFrozen(Article.ID()); !Why.isEmpty())
        return Why;
    if (Article.GetFirstDirectSaleMeasure() < 0)
        return "Стоката няма мерки, позволени за използване в директна продажба!";

    TLot Lot = LoadLot(Entry.DeliveryItemID);
    Lot.BuyPrice = Entry.BuyPrice;
    Lot.SupplierUnitPrice = Entry.SupplierUnitPrice;
    Lot.VAT = Entry.VAT;

    TSaleItem* Line = FindItemByArticleID(Entry.ArticleID);
    if (!Line) {
        Line = &Items.Add(std::move(NewLine), 0);
        Line->RefreshQuantityLeft();
    }
    Line->SetQuantity(Line->Quantity() + Entry.Quantity);
    TDeliverySale* Part = Line->FindDeliverySale(Lot.ID);
    if (!Part) {
        Part = &Line->AddDeliverySale();
        Part->SetLot(Lot);
        Part->SetUnitSalePrice(Entry.SalePrice);
    }
    Part->SetGivenQuantity(Part->GivenQuantity() + Entry.Quantity);
    for (const TEMVSPackInfo& Pack : Entry.Packs)
        Line->EMVSInfo.AddPack(Pack);
    Line->EnsureMinimumTotal();
    SetModified(true);
    return {};
}

TSaleItem& TSale::AddIssuedBatchPart(int ArticleID, int MeasureID, QDate ExpiryDate, const QString& ParcelNo,
                                     int Quantity)
{
    TSaleItem* Line = FindItemByArticleID(ArticleID);
    if (!Line) {
        Line = &Items.Add(LineOfArticle(*this, ArticleID));
        Line->SetMeasureID(MeasureID);
    }
    TDeliverySale& Part = Line->AddDeliverySale();
    Part.SetGivenQuantity(Quantity);
    Part.ParcelNo = ParcelNo;
    Part.ExpiryDate = ExpiryDate;
    Line->SetQuantity(Line->Quantity() + Quantity);
    return *Line;
}

TSaleItem* TSale::FindItemByArticleID(int ArticleID) const
{
    for (TSaleItem& Line : Items)
        if (Line.Article.ID() == ArticleID)
            return &Line;
    return nullptr;
}

TDeliverySale* TSale::FindDeliverySale(int DeliveryItemID) const
{
    for (const TSaleItem& Line : Items)
        if (TDeliverySale* Part = Line.FindDeliverySale(DeliveryItemID))
            return Part;
    return nullptr;
}

void TSale::ReduceTotal(Currency Sum)
{
    const Currency Before = ToCents(GetItemsTotal());
    const Currency After = ToCents(GetTotalPrice() - Sum);
    SetDiscountAsIs(After <= 0 ? 100 : (Before - After).ToDouble() * 100 / Before.ToDouble());
    SetModified(true);
}

// Takes off the sum that was paid with points, which stays the same whatever the goods cost. When they cost
// less than that now, the sum is kept for another sale.
void TSale::TakeOffPoints()
{
    const Currency Sum = LoyaltyDiscountSum();
    if (Sum <= GetTotalPrice())
        return ReduceTotal(Sum);
    SetLoyaltyDiscountSum(0);
    SetLoyaltyDiscountSumEventID(-1);
    DrawEntryKey(); // the stored discount stays under the old key
    ShowWarning(
        Format("Отстъпката от %.2f лв., платена с точки, вече е повече от сумата и отпада от продажбата.\r\n"
               "Тя се пази за клиента: изберете отново „Програма Лоялност“ в тази или в друга продажба.",
               {Sum}));
}

bool TSale::Redistribute(TSaleLine& Line)
{
    const bool HasPoints = IsNew() && LoyaltyDiscountSum() > 0;
    if (HasPoints)
        ReduceTotal(-LoyaltyDiscountSum());
    auto& Item = static_cast<TSaleItem&>(Line);
    const bool IsCovered = Item.DistributeQuantity();
    if (Item.Quantity() == 0)
        DeleteItem(Items.IndexOf(Item));
    else if (Item.Quantity() != Item.DistributedQuantity()) // the quantity was cut, and the dialog given up
        Item.DistributeAutomatically();
    if (HasPoints)
        TakeOffPoints();
    SetModified(true);
    Items.Refresh();
    return IsCovered;
}
