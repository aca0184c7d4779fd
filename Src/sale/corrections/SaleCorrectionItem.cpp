#include "Src/sale/corrections/SaleCorrectionItem.h"

#include "Src/fiscal/documents/Cents.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/model/FreeSalePart.h"

void TSaleCorrectionItem::SetDeltaQuantity(int Value)
{
    FDeltaQuantity = std::clamp(Value, -std::max(Quantity, 0), 0);
    if (FDeltaQuantity < 0)
        FDeltaPrice = 0;
    FOwner.SetModified(true);
}

void TSaleCorrectionItem::SetDeltaPrice(Currency Value)
{
    FDeltaPrice = QuantityBefore > 0 ? std::min(std::max(Value, -UnitSalePrice()), Currency()) : 0;
    if (FDeltaPrice < 0)
        FDeltaQuantity = 0;
    FOwner.SetModified(true);
}

int TSaleCorrectionItem::CountedMeasureID() const
{
    const bool IsBlank = FOwner.IsOfPrescription() || FOwner.SaleKind() == sdkDrugSale;
    return IsBlank || Line.MeasureID() < 0 ? Line.Article.AtomicMeasureID() : Line.MeasureID();
}

QString TSaleCorrectionItem::CountedName() const
{
    const int At = IndexOfMeasure(Line.Article.Measures(), CountedMeasureID());
    return At < 0 ? MeasureName() : Line.Article.Measures()[At].ShortName;
}

QString TSaleCorrectionItem::QuantityText(int Units) const
{
    return (Units < 0 ? "-" : "") +
           QuantityToMeasuresText(std::abs(Units), CountedMeasureID(), Line.Article.Measures());
}

int TSaleCorrectionItem::ParseDelta(const QString& Text) const
{
    const QString Typed = Text.trimmed();
    const bool IsReturn = Typed.startsWith('-');
    int Units = 0;
    if (!Typed.isEmpty() &&
        !ParseMeasuresQuantity(Typed.mid(IsReturn), Units, CountedMeasureID(), Line.Article.Measures()))
        throw EError(
            QString("„%1“ не е количество. Въведете брой, а части от опаковка – след наклонена черта: -1/5.")
                .arg(Typed));
    return IsReturn ? -Units : Units;
}

Currency TSaleCorrectionItem::TotalOf(int DeltaQuantity, Currency DeltaPrice) const
{
    return (UnitSalePrice() * DeltaQuantity + DeltaPrice * QuantityBefore) / Line.AtomicFactor();
}

Currency TSaleCorrectionItem::TotalDeltaPrice() const
{
    return FOwner.IsOfPrescription() ? GetTotalWithDiscount() : TotalOf(FDeltaQuantity, FDeltaPrice);
}

Currency TSaleCorrectionItem::GetStoredTotal() const
{
    return TotalOf(StoredDeltaQuantity, StoredDeltaPrice);
}

Currency TSaleCorrectionItem::GetTotalWithDiscount() const
{
    if (!HasDelta())
        return 0;
    if (FOwner.IsOfPrescription()) // a prescription is returned whole, and gives back what the patient paid
        return -Line.PrintedTotal(Part);
    const auto& Sold = static_cast<const TFreeSalePart&>(Part);
    return -ToCents(Sold.TotalAt(FDeltaQuantity < 0 ? UnitSalePrice() : -FDeltaPrice, CreditedQuantity()));
}

bool TSaleCorrectionItem::LacksPacks() const
{
    return Line.Article.EMVS_PRODUCT() && GetRequiredPacks() > Packs.ItemsCount();
}

int TSaleCorrectionItem::GetRequiredPacks() const
{
    return (-FDeltaQuantity + Line.AtomicFactor() - 1) / Line.AtomicFactor();
}

QString TSaleCorrectionItem::EMVSBarcodesInfo() const
{
    return Line.Article.EMVS_PRODUCT() ? QString("%1 / %2").arg(Packs.ItemsCount()).arg(GetRequiredPacks())
                                       : QString();
}

int TSaleCorrectionItem::EMVSBarcodesStatus() const
{
    return Line.Article.EMVS_PRODUCT() ? Packs.GetBarcodesStatus() : -1;
}
