#include "Src/nzok-prescriptions/model/PrescriptionItem.h"

#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/documents/VATGroups.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

void TPrescriptionItem::MarkModified()
{
    SetModified(true);
    Prescription.SetModified(true);
}

int TPrescriptionItem::Index() const
{
    int Index = 0;
    while (&Prescription.GetItem(Index) != this)
        ++Index;
    return Index;
}

void TPrescriptionItem::Clear(bool ClearMKB)
{
    if (HasArticle())
        MarkModified();
    ClearLine();
    FDeliveries.clear();
    FAvailableQuantity = FPrescribedQuantity = FGivenQuantity = FItemPeriod = FTreatmentDuration = 0;
    FUnitSalePrice = FUnitReimbursationPrice = 0;
    FDiscount = FOwnDiscount = 0;
    FVAT = 20;
    FShares = {};
    if (ClearMKB) {
        FMKB.clear();
        FDiseaseName.clear();
    }
}

bool TPrescriptionItem::SetArticle(int ArticleID)
{
    if (!Article.LoadForNHIFDate(ArticleID, Prescription.SaleDate().date()))
        return false;
    InitFromArticle();
    return true;
}

void TPrescriptionItem::InitFromArticle()
{
    SetMeasureID(Article.AtomicMeasureID());
    FDeliveries.clear();
    ReloadAvailableQuantity();
    FPrescribedQuantity = FGivenQuantity = FTreatmentDuration = 0;
    FUnitSalePrice = 0;
    FUnitReimbursationPrice = ArticleReimbursement();
    FDiscount = DefaultDiscount();
    FShares = {};
    FVAT = Prescription.IsTaxed() ? ResolveVATRate(-1, Article.ID(), -1, -1) : 0;
    FItemPeriod = Article.PRESCRIPTION_PERIOD();
    Card = {};
    EMVSInfo = {};
    MarkModified();
}

void TPrescriptionItem::LoadFromQuery(TDataSet& Row)
{
    Article.LoadForNHIFDate(Row["ARTICLE_ID"].AsInteger(), Prescription.SaleDate().date());
    Check(Row["MEASURE_ID"].AsInteger() == Article.AtomicMeasureID(),
          "This item's measure differs from the atomic measure for the article. Probably this sale was not "
          "updated after changing the atomic measure for this article!");
    SetMeasureID(Article.AtomicMeasureID());
    SetPrescribedQuantity(Row["PRESCRIBED_QUANTITY"].AsInteger());
    SetUnitSalePrice(Row["UNIT_SALE_PRICE"].AsCurrency());
    SetDiscount(Row["DISCOUNT"].AsFloat());
    SetIsStorned(Row["IS_STORNED"].AsBoolean());
    FVAT = Row["VAT"].AsFloat();
    FUnitReimbursationPrice = Row["UNIT_REIMBURSATION_PRICE"].AsCurrency();
    FMKB = Row["MKB"].AsString();
    FItemPeriod = Row["PERIOD"].AsInteger();
    ReloadAvailableQuantity();
}

void TPrescriptionItem::ReloadAvailableQuantity()
{
    FAvailableQuantity = GetArticleQuantityLeft(Article.ID(), dkNZOK);
}

bool TPrescriptionItem::IsPumpConsumable() const
{
    const auto IsOfPump = [](const TArticleMeasure& Measure) {
        return Measure.Name.contains("инфузионен сет", Qt::CaseInsensitive) ||
               Measure.Name.contains("инсулинов резервоар", Qt::CaseInsensitive);
    };
    return Article.PRODUCT_GROUP_ID() == pgDevices &&
           (Article.MEDICAL_ARTICLE_TYPE_ID() == 5 || std::ranges::any_of(Article.Measures(), IsOfPump));
}

QString TPrescriptionItem::ShelfName() const
{
    return HasArticle() ? Article.GetNZOKShelfName() : QString();
}

void TPrescriptionItem::SetPrescribedQuantity(const int& Quantity)
{
    Publish(FPrescribedQuantity, std::abs(Quantity));
}

void TPrescriptionItem::SetGivenQuantity(const int& Quantity)
{
    Publish(FGivenQuantity, std::min(std::abs(Quantity), PrescribedQuantity()));
}

QString TPrescriptionItem::PackQuantityText(int Quantity) const
{
    if (!HasArticle() || Article.Measures().empty())
        return "0";
    return QuantityToMeasuresText(Quantity, Article.PackMeasureID(), Article.Measures());
}

QString TPrescriptionItem::AvailablePackQuantity() const
{
    return HasArticle() ? PackQuantityText(AvailableQuantity()) : QString();
}

QString TPrescriptionItem::FreeStoreNote() const
{
    const int Quantity = GetArticleQuantityLeft(Article.ID(), dkFreeSale);
    return Quantity > 0 ? Format("В склад \"Своб. продажба\" има %s оп.", {PackQuantityText(Quantity)})
                        : QString();
}

bool TPrescriptionItem::IsPackOnly() const
{
    return !Article.IS_DIVISIBLE() || (Article.HAS_STICKER() && IsDistributedByStickers());
}

int TPrescriptionItem::QuantityToGive() const
{
    return PrescribedQuantity() - (IsPackOnly() ? PrescribedQuantity() % AtomicFactor() : 0);
}

QList<TRpDelivery*> TPrescriptionItem::Deliveries() const
{
    QList<TRpDelivery*> All;
    for (const auto& Part : FDeliveries)
        All.append(Part.get());
    return All;
}

QList<TLotPart*> TPrescriptionItem::Parts() const
{
    const QList<TRpDelivery*> All = Deliveries();
    return {All.begin(), All.end()};
}

TRpDelivery* TPrescriptionItem::FindDeliveryByDeliveryItem(int LotID) const
{
    const auto Found = std::ranges::find(FDeliveries, LotID, &TRpDelivery::DeliveryItemID);
    return Found == FDeliveries.end() ? nullptr : Found->get();
}

TRpDelivery& TPrescriptionItem::AddDelivery(const TLot& Lot)
{
    auto Part = std::make_unique<TRpDelivery>(*this, Lot);
    Part->CardDiscount = Card.StandardDiscount;
    Part->ProgrammeDiscountSum = Card.USPDiscountSum;
    return *FDeliveries.emplace_back(std::move(Part));
}

void TPrescriptionItem::TakeFromLots(const QList<TLot>& Lots, bool WithStickers)
{
    for (const auto& Part : FDeliveries)
        Part->SetGivenQuantity(0);
    for (const TLot& Lot : Lots) {
        if (Lot.Taken == 0)
            continue;
        TRpDelivery* Held = FindDeliveryByDeliveryItem(Lot.ID);
        TRpDelivery& Part = Held ? *Held : AddDelivery(Lot);
        Part.SetGivenQuantity(Lot.Taken);
        if (WithStickers)
            Part.Sticker = Lot.Sticker;
    }
    std::erase_if(FDeliveries, [](const auto& Part) { return Part->GivenQuantity() == 0; });
    SetGivenQuantity(DistributedQuantity());
    MarkModified();
}

bool TPrescriptionItem::HasNewDeliveries() const
{
    return std::ranges::count(FDeliveries, -1, &TRpDelivery::ID) > 0;
}

bool TPrescriptionItem::HasNonNZOKDeliveries() const
{
    return std::ranges::any_of(FDeliveries, [](const auto& Part) {
        return GetDeliveryItemDelType(Part->DeliveryItemID) != StoreID(dkNZOK);
    });
}

QString TPrescriptionItem::StickersStr() const
{
    if (!Article.HAS_STICKER())
        return {};
    QStringList Stickers;
    for (const auto& Part : FDeliveries)
        if (!Stickers.contains(Part->Sticker, Qt::CaseInsensitive))
            Stickers.append(Part->Sticker);
    static const QRegularExpression NeedsQuotes(R"([\x00-\x20,"])");
    for (QString& Sticker : Stickers)
        if (Sticker.contains(NeedsQuotes) || (Sticker.isEmpty() && Stickers.size() == 1))
            Sticker = '"' + Sticker.replace('"', "\"\"") + '"';
    return Stickers.join(',');
}
