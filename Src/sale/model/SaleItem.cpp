#include "Src/sale/model/SaleItem.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/sale/model/Distribution.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/model/SaleQntDistributeDlgForm.h"

namespace {

std::vector<TObjectColumn<TDeliverySale>> PartColumns()
{
    using TPart = TDeliverySale;
    const auto Writes = [](auto Write) {
        return [Write](TPart& Part, const QVariant& Value) {
            Write(Part, Value);
            Part.SaleItem().SetModified(true);
        };
    };
    return {
        {"DOCUMENT_NO", &TPart::DocumentNo},
        {"PARCEL_NO", &TPart::ParcelNo, 20},
        {"EXPIRY_DATE", &TPart::ExpiryDate},
        {"QUANTITY_VISUAL", &TPart::GetQuantityVisual, 100},
        {"MEASURE_NAME", [](const TPart& Part) { return Part.SaleItem().Measure().Name; }, 100},
        {"UNIT_PRICE", &TPart::UnitSalePrice, Writes([](TPart& Part, const QVariant& Value) {
             const auto Price = Value.value<Currency>();
             Part.SetUnitSalePrice(std::max(Price, -Price));
         })},
        {"DISCOUNT", &TPart::Discount, Writes([](TPart& Part, const QVariant& Value) {
             Part.SetDiscount(ReadDiscount(Value.toString()).toDouble());
         })},
        {"TOTAL_PRICE", &TPart::TotalPrice,
         Writes([](TPart& Part, const QVariant& Value) { Part.SetTotalPrice(Value.value<Currency>()); })},
        {"BUY_PRICE", &TPart::BuyPrice},
        {"SUPPLIER_UNIT_PRICE_VAT", &TPart::SupplierUnitPriceVAT},
        {"INVOICE_NO", &TPart::InvoiceNo, 20},
        {"INVOICE_DATE", &TPart::InvoiceDate},
        {"SUPPLIER", &TPart::Supplier, 100},
        {"EMVS_BARCODES_INFO", [](const TPart& Part) { return Part.SaleItem().EMVSBarcodesInfo(); }, 20},
    };
}

} // namespace

TSaleItem::TSaleItem(TSale& Sale) : DeliverySales(PartColumns()), FSale(&Sale) {}

void TSaleItem::Clear()
{
    ClearLine();
    DeliverySales.Clear();
    FQuantity = FPeriod = QuantityLeft = QuantityLeftNZOK = ExpiryWarningState = 0;
    GeneralTOLimitWarningState = ELimitAnswer::NotAsked;
    FMKB.clear();
    AvgUnitSalePrice = 0;
    NotDistributed = false;
    SetModified(false);
}

void TSaleItem::Assign(const TSaleItem& Other)
{
    AssignLine(Other);
    FQuantity = Other.FQuantity;
    FMKB = Other.FMKB;
    FPeriod = Other.FPeriod;
    QuantityLeft = Other.QuantityLeft;
    QuantityLeftNZOK = Other.QuantityLeftNZOK;
    AvgUnitSalePrice = Other.AvgUnitSalePrice;
    ExpiryWarningState = Other.ExpiryWarningState;
    GeneralTOLimitWarningState = Other.GeneralTOLimitWarningState;
    DeliverySales.Clear();
    for (const TDeliverySale& Part : Other.DeliverySales)
        DeliverySales.Add(std::make_unique<TDeliverySale>(*this, Part));
    SetModified(Other.IsModified());
}

bool TSaleItem::SetArticle(int ArticleID)
{
    Clear();
    if (!Article.Load(ArticleID))
        return false;
    // The first article sets the time of the sale anew: the window may have waited for its customer since
    // noon, and promotions go by the hour.
    if (FSale->IsNew() && FSale->UseSaveTimeAsSaleDate && FSale->Items.Count() == 0)
        FSale->DateNow();
    SetMeasureID(Article.Measures().empty() ? -1 : Article.Measures().front().ID);
    return true;
}

void TSaleItem::RefreshQuantityLeft()
{
    QuantityLeft = GetArticleQuantityLeft(Article.ID(), dkFreeSale);
    if (AppOptions->AdvancedOptions()->ShowQuantityLeftNZOKInDirectSale())
        QuantityLeftNZOK = GetArticleQuantityLeft(Article.ID(), dkNZOK);
    if (AppOptions->DirectSaleType() == dstTextMode)
        AvgUnitSalePrice = GetArticleAvgSalePrice(Article.ID(), dkFreeSale);
}

void TSaleItem::SetQuantityVisual(const QString& Text)
{
    SetQuantity(ParseQuantity(Text));
    ApplyIgnoredSaleDiscount();
}

int TSaleItem::ParseQuantity(const QString& Text) const
{
    int Parsed = 0;
    if (!Text.trimmed().isEmpty() && !ParseMeasuresQuantity(Text, Parsed, MeasureID(), Article.Measures()))
        throw EError(
            QString("„%1“ не е количество. Въведете брой, а части от опаковка – след наклонена черта: 1/5.")
                .arg(Text));
    return Parsed;
}

void TSaleItem::SetQuantityInMeasure(int Count, int MeasureID)
{
    SetMeasureID(MeasureID);
    SetQuantityVisual(QString::number(Count));
}

void TSaleItem::ChangeMeasure(int MeasureID)
{
    const int OldFactor = Measure().Factor;
    SetMeasureID(MeasureID);
    SetQuantity(int(std::min<qint64>(qint64(OldFactor) * Quantity() / Measure().Factor, INT_MAX)));
}

bool TSaleItem::DistributeQuantity(int DeliveryItemID)
{
    NotDistributed = false;
    if (Quantity() <= 0)
        return false;
    if (DeliveryItemID >= 0)
        NotDistributed = !DistributeAutomatically(DeliveryItemID);
    else if (AppOptions->DirectSaleType() == dstChooseLots)
        NotDistributed = !DistributeWithDialog();
    else
        return DistributeAutomatically();
    return !NotDistributed;
}

bool TSaleItem::DistributeAutomatically(int DeliveryItemID)
{
    const bool ByExpiry = AppOptions->DirectSaleType() == dstAutomaticLots &&
                          AppOptions->UseParcelsWhichExpirationDateIsEarliestInDirectSale();
    TQuantityDistribution Distribution(*this);
    const bool IsCovered = Distribution.LoadBatches(
        ByExpiry ? QList{loExpiryDate, loDeliveryDate} : QList{loDeliveryDate}, DeliveryItemID);
    Distribution.Fill();
    Distribution.Apply();
    return IsCovered && Quantity() > 0;
}

bool TSaleItem::DistributeWithDialog()
{
    return TSaleQntDistributeDlgForm(*this).Execute();
}

QList<TLotPart*> TSaleItem::Parts() const
{
    QList<TLotPart*> Result;
    for (TDeliverySale& Part : DeliverySales)
        Result.append(&Part);
    return Result;
}

TDeliverySale& TSaleItem::AddDeliverySale()
{
    TDeliverySale& Part = DeliverySales.Add(std::make_unique<TDeliverySale>(*this));
    Part.VAT = SaleVAT();
    return Part;
}

TDeliverySale* TSaleItem::FindDeliverySale(int DeliveryItemID) const
{
    for (TDeliverySale& Part : DeliverySales)
        if (Part.DeliveryItemID == DeliveryItemID)
            return &Part;
    return nullptr;
}

double TSaleItem::SaleVAT() const
{
    return Sale().IsTaxed() ? Article.VAT() : 0;
}

QList<TVoidLine> TSaleItem::VoidLines() const
{
    QList<TVoidLine> Result;
    for (const TDeliverySale& Part : DeliverySales)
        Result.append(Part.VoidLine());
    return Result;
}
