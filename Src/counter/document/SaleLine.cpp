#include "Src/counter/document/SaleLine.h"

#include "Src/counter/document/Lots.h"
#include "Src/fiscal/documents/Cents.h"

void TLotPart::SetLot(const TLot& Lot)
{
    DeliveryItemID = Lot.ID;
    ParcelNo = Lot.ParcelNo;
    ExpiryDate = Lot.ExpiryDate;
}

int TSaleLine::DistributedQuantity() const
{
    int Sum = 0;
    for (const TLotPart* Part : Parts())
        Sum += Part->GivenQuantity();
    return Sum;
}

bool TSaleLine::HasPartialPacks() const
{
    return std::ranges::any_of(
        Parts(), [this](const TLotPart* Part) { return Part->GivenQuantity() % AtomicFactor() != 0; });
}

Currency TSaleLine::PrintedTotal(const TLotPart& Part) const
{
    const QList<TLotPart*> All = Parts();
    if (&Part != All.last())
        return ToCents(Part.Row().Total);
    Currency Rest = GetTotalPrice();
    for (const TLotPart* Earlier : All.first(All.size() - 1))
        Rest -= ToCents(Earlier->Row().Total);
    return Rest;
}

TReceiptLine TSaleLine::ReceiptLine() const
{
    const TArticleMeasure* Atomic = FindAtomicMeasure(Article.Measures());
    return {.Name = Article.CYR_NAME(),
            .Measure = Atomic ? Atomic->ShortName : QString(),
            .AtomicFactor = AtomicFactor(),
            .GroupID = Article.GROUP_ID(),
            .VAT = Parts().first()->Row().VAT};
}

void TSaleLine::SetMeasureID(const int& ID)
{
    Check(ID == -1 || !HasArticle() || IndexOfMeasure(Article.Measures(), ID) >= 0,
          "The MEASURE_ID that's being set is not found in ArticleMeasures.");
    Publish(FMeasureID, ID);
}

TArticleMeasure TSaleLine::Measure() const
{
    const int Index = IndexOfMeasure(Article.Measures(), MeasureID());
    return Index < 0 ? TArticleMeasure() : Article.Measures()[Index];
}

QString TSaleLine::QuantityText(int Quantity) const
{
    return QuantityToMeasuresText(Quantity, MeasureID(), Article.Measures());
}

bool TSaleLine::IsWithinMaxPackQuantity() const
{
    return qint64(Card.MaxPackQuantity) * AtomicFactor() >= DistributedQuantity();
}

Currency TSaleLine::TotalCardDiscountSum() const
{
    Currency Sum;
    for (const TLotPart* Part : Parts())
        Sum += Part->Row().CardDiscountSum;
    return Sum;
}

double TSaleLine::TotalCardDiscountPercent() const
{
    const Currency Given = TotalCardDiscountSum();
    const Currency Before = Given + GetTotalPrice();
    return Before.IsZero() ? 0 : Given.ToDouble() / Before.ToDouble() * 100;
}

int TSaleLine::EMVSBarcodesCount() const
{
    return EMVSInfo.ItemsCount();
}

int TSaleLine::GivenPacksCount() const
{
    const int Quantity = DistributedQuantity();
    return Quantity % AtomicFactor() == 0 ? Quantity / AtomicFactor() : TotalGivenDifferentPacksCount();
}

int TSaleLine::TotalGivenDifferentPacksCount() const
{
    int Packs = 0;
    for (const TLotPart* Part : Parts())
        Packs += (Part->GivenQuantity() + AtomicFactor() - 1) / AtomicFactor();
    return Packs;
}

QString TSaleLine::EMVSBarcodesInfo() const
{
    if (!Article.EMVS_PRODUCT())
        return {};
    return QString("%1 / %2").arg(EMVSBarcodesCount()).arg(TotalGivenDifferentPacksCount());
}

int TSaleLine::EMVSBarcodesStatus() const
{
    return Article.EMVS_PRODUCT() ? EMVSInfo.GetBarcodesStatus() : -1;
}

void TSaleLine::ClearLine()
{
    if (HasArticle())
        Article.Clear();
    EMVSInfo = {};
    Card = {};
    FMeasureID = -1;
    FIsStorned = false;
    FIsSubstitution = false;
    FSubstitutedArticleID = -1;
    FSubstitutedSequenceID = "0";
    FSubstitutionType = "G";
    FSubstitutionReason.clear();
}

void TSaleLine::AssignLine(const TSaleLine& Other)
{
    Article.Assign(Other.Article);
    EMVSInfo = Other.EMVSInfo;
    Card = Other.Card;
    FMeasureID = Other.FMeasureID;
    FIsStorned = Other.FIsStorned;
    FIsSubstitution = Other.FIsSubstitution;
    FSubstitutedArticleID = Other.FSubstitutedArticleID;
    FSubstitutedSequenceID = Other.FSubstitutedSequenceID;
    FSubstitutionType = Other.FSubstitutionType;
    FSubstitutionReason = Other.FSubstitutionReason;
}
