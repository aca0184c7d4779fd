#include "Src/special-sales/drugs/DrugSaleItem.h"

#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/sale/entry/ResolveArticle.h"
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/special-sales/drugs/Opiates.h"
#include "Src/special-sales/drugs/SaleDrugQntDistributeDlgForm.h"

void TDrugSaleItem::Changed()
{
    SetModified(true);
    FSale.SetModified(true);
}

void TDrugSaleItem::Clear()
{
    ClearLine();
    FParts.clear();
    FAvailableQuantity = 0;
    FUnitSalePrice = 0;
    FDiscount = 0;
}

void TDrugSaleItem::SetArticle(int ArticleID)
{
    Clear();
    if (!Article.Load(ArticleID))
        throw NoSuchArticle(QString::number(ArticleID));
    SetMeasureID(Article.AtomicMeasureID());
    FAvailableQuantity = GetArticleQuantityLeft(ArticleID, dkFreeSale);
    FVAT = FSale.IsTaxed() ? Article.VAT() : 0;
    Changed();
}

// Adds a stored row. MEASURE_ID isn't needed: quantities are always stored in the smallest unit.
void TDrugSaleItem::AddStoredPart(TDataSet& Row)
{
    if (!HasArticle()) {
        SetArticle(Row["ARTICLE_ID"].AsInteger());
        SetIsStorned(Row["IS_STORNED"].AsBoolean());
        FUnitSalePrice = Row["UNIT_SALE_PRICE"].AsCurrency();
        FDiscount = Row["DISCOUNT"].AsFloat();
        FVAT = Row["VAT"].AsFloat();
    }
    TDSDelivery& Part = FParts.emplace_back(*this, TLot{.ID = Row["DELIVERY_ITEM_ID"].AsInteger(),
                                                        .ParcelNo = Row["PARCEL_NO"].AsString(),
                                                        .ExpiryDate = Row["EXPIRY_DATE"].AsDate(),
                                                        .SalePrice = FUnitSalePrice});
    Part.ID = Row["ID"].AsInteger();
    Part.SetGivenQuantity(Row["GIVEN_QUANTITY"].AsInteger());
}

QList<TLotPart*> TDrugSaleItem::Parts() const
{
    QList<TLotPart*> All;
    for (TDSDelivery& Part : FParts)
        All.append(&Part);
    return All;
}

bool TDrugSaleItem::ChangeQuantity(int Quantity)
{
    if (Quantity <= 0)
        throw EError("Въведете количество, по-голямо от нула, или изтрийте лекарството от рецептата.");
    if (Card.Programme != cpNone && Quantity % AtomicFactor() != 0)
        throw EError(Format("%s : Отпуснатото количество трябва да бъде само по партиди в цели опаковки!",
                            {Article.CYR_NAME()}));
    if (Card.MaxPackQuantity > 0 && Quantity / AtomicFactor() > Card.MaxPackQuantity)
        throw EError(
            Format("%s : Отпуснатото количество надвишава максималното по промоцията за тази карта - %d!",
                   {Article.CYR_NAME(), Card.MaxPackQuantity}));
    return Distribute(Quantity, true, AppOptions->AdvancedOptions()->AllowDelItemSelectInDrugSale());
}

bool TDrugSaleItem::DistributeAnew()
{
    return Distribute(Quantity(), false, AppOptions->AdvancedOptions()->AllowDelItemSelectInDrugSale());
}

bool TDrugSaleItem::ChooseLots()
{
    return Distribute(Quantity(), true, true);
}

void TDrugSaleItem::DropQuantity()
{
    FParts.clear();
    CalcUnitSalePriceFromLots();
    Changed();
}

QList<TLot> TDrugSaleItem::LoadOwnLots(bool AsTaken)
{
    QList<TLot> Lots = LoadLots({.ArticleID = Article.ID(), .SaleID = FSale.ID()});
    for (TLot& Lot : Lots)
        if (const auto Part = std::ranges::find(FParts, Lot.ID, &TLotPart::DeliveryItemID);
            AsTaken && Part != FParts.end())
            Lot.Take(Part->GivenQuantity());
    FAvailableQuantity = GetArticleQuantityLeft(Article.ID(), dkFreeSale);
    return Lots;
}

bool TDrugSaleItem::Distribute(int Wanted, bool KeepParts, bool ByUser)
{
    if (!ByUser && KeepParts && Wanted <= Quantity()) {
        GiveBack(Quantity() - Wanted);
    } else {
        QList<TLot> Lots = LoadOwnLots(KeepParts);
        if (ByUser ? Lots.isEmpty() : Pour(Lots, Wanted - TotalTaken(Lots)) > 0) {
            OfferDenial(NoStockMessage, Article.ID(), N18Now());
            return false;
        }
        if (ByUser && !TSaleDrugQntDistributeDlgForm::Execute(Article, Lots, Wanted))
            return false;
        TakeLots(Lots);
    }
    CalcUnitSalePriceFromLots();
    Changed();
    return true;
}

void TDrugSaleItem::GiveBack(int Quantity)
{
    while (Quantity > 0 && Quantity >= FParts.back().GivenQuantity()) {
        Quantity -= FParts.back().GivenQuantity();
        FParts.pop_back();
    }
    FParts.back().SetGivenQuantity(FParts.back().GivenQuantity() - Quantity);
}

// Makes the parts from the lots. A part whose lot is still used keeps its row and its price.
void TDrugSaleItem::TakeLots(const QList<TLot>& Lots)
{
    std::list<TDSDelivery> Taken;
    for (const TLot& Lot : Lots) {
        if (Lot.Taken == 0)
            continue;
        if (const auto Part = std::ranges::find(FParts, Lot.ID, &TLotPart::DeliveryItemID);
            Part != FParts.end())
            Taken.splice(Taken.end(), FParts, Part);
        else
            Taken.emplace_back(*this, Lot);
        Taken.back().SetGivenQuantity(Lot.Taken);
    }
    FParts = std::move(Taken);
}

QList<TVoidLine> TDrugSaleItem::VoidLines() const
{
    return {{.ArticleID = Article.ID(),
             .ArticleName = Article.CYR_NAME(),
             .Quantity = Quantity(),
             .AtomicFactor = AtomicFactor(),
             .UnitSalePrice = UnitSalePrice(),
             .Discount = Discount() + FSale.Discount(),
             .Gross = PriceNoDiscount(),
             .Total = GetTotalPrice(),
             .VAT = VAT()}};
}
