#include "Src/nzok-prescriptions/model/PrescriptionItem.h"

#include "Src/core/CutoverDates.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-prescriptions/model/PriceLimits.h"
#include "Src/settings/AppGeneralOptions.h"

TFundPrices TPrescriptionItem::Prices() const
{
    return {UnitSalePrice(), UnitReimbursationPrice(), AtomicFactor(), Prescription.DiscountMethod()};
}

void TPrescriptionItem::SetUnitSalePrice(const Currency& Price)
{
    Publish(FUnitSalePrice, ToCents(Price));
}

void TPrescriptionItem::SetDiscount(const double& Percent)
{
    const double Bounded =
        std::max(std::min(std::abs(Percent), 100.0), IsCardItem(cpPfizer) ? Card.StandardDiscount : 0);
    Publish(FDiscount, Currency(Bounded).ToDouble()); // rounded to four decimals, as it is stored
}

void TPrescriptionItem::AddDiscount(double Percent)
{
    FOwnDiscount = FDiscount;
    SetDiscount(FDiscount + Percent);
}

void TPrescriptionItem::TakeDiscountOff(double Percent)
{
    SetDiscount(std::max(FDiscount - Percent, FDiscount >= FOwnDiscount ? FOwnDiscount : 0.0));
}

void TPrescriptionItem::SetPatientPrice(Currency Amount)
{
    if (const auto Percent =
            DiscountForPatientPrice(Prices(), GivenQuantity(), Amount, Prescription.Discount()))
        SetDiscount(*Percent);
}

void TPrescriptionItem::SetPatientPriceFromBuyPrice()
{
    const bool IsAtCost = GeneralOptions->AllowNZOKPosDiscountForSUPriceVat();
    const Currency MaxPrice = Article.MAX_PRICE();
    if (!IsAtCost && MaxPrice == 0)
        return;
    Currency Amount;
    for (const auto& Part : FDeliveries) {
        const Currency Cost = Part->SupplierUnitPriceVAT;
        // When not at cost, the patient pays the same share of
        // the supplier's price as of the fund's highest price.
        const double OfPack = IsAtCost ? (Cost - UnitReimbursationPrice()).ToDouble()
                                       : (MaxPrice - Article.REINBURSEMENT()).ToDouble() /
                                             MaxPrice.ToDouble() * (Cost == 0 ? 1 : Cost.ToDouble());
        Amount += ToCents(Currency(OfPack * Part->GivenQuantity() / AtomicFactor()));
    }
    SetPatientPrice(Amount);
}

void TPrescriptionItem::SetDefaultUnitSalePrice()
{
    if (UnitSalePrice() > 0)
        return;
    const TAppGeneralOptions& Options = *GeneralOptions;
    Currency Price = Article.MAX_PRICE();
    if (Options.UseStrictDefaultNZOKSalePrice() && Article.DEFAULT_NZOK_SALE_PRICE() > 0) {
        Price = Article.DEFAULT_NZOK_SALE_PRICE();
    } else if (Options.PRESCR_QNT_DISTRIBUTE_TYPE() == 1 && Options.PRESCR_DEF_PRICE_FROM_DELS()) {
        Currency Value;
        for (const auto& Part : FDeliveries)
            Value += Part->SalePrice * Part->GivenQuantity();
        Price = Value / std::max(1, DistributedQuantity());
    }
    SetPriceBeforeCard(ToCents(Price));
}

double TPrescriptionItem::DefaultDiscount() const
{
    return std::max(Article.GetGroupDefaultNZOKDiscount(),
                    AppOptions->UseDefNZOKDiscountAfterKey() ? 0 : Article.DEFAULT_DISCOUNT_NZOK());
}

// Whether the terms are those of the card that the line has, apart from a lower sum: the user has let the
// price be raised to what the fund pays, and that leaves the card less to give.
bool TPrescriptionItem::IsCardAtFundPrice(TCardTerms Terms) const
{
    if (Terms.USPDiscountSum <= Card.USPDiscountSum || UnitSalePrice() != ArticleReimbursement())
        return false;
    Terms.USPDiscountSum = Card.USPDiscountSum;
    return Terms == Card;
}

void TPrescriptionItem::SetCard(const TCardTerms& Terms)
{
    if (IsCardAtFundPrice(Terms))
        return;
    const Currency Price = UnitSalePrice(), FullPrice = Price + Card.USPDiscountSum;
    const bool IsOfCard = Card.StandardDiscount > 0 && Discount() == Card.StandardDiscount;
    TSaleLine::SetCard(Terms);
    if (Price > 0) // without a price yet, that comes with the lots
        SetPriceBeforeCard(FullPrice);
    for (const auto& Part : FDeliveries)
        Part->CardDiscount = Card.StandardDiscount;
    SetDiscount(std::max(IsOfCard ? DefaultDiscount() : Discount(), Card.StandardDiscount));
    MarkModified();
    Prescription.Recalculate({.ItemIndex = Index()});
}

void TPrescriptionItem::SetPriceBeforeCard(Currency Price)
{
    Card.USPDiscountSum = std::min(Card.USPDiscountSum, Price);
    SetUnitSalePrice(Price - Card.USPDiscountSum);
    for (const auto& Part : FDeliveries)
        Part->ProgrammeDiscountSum = Card.USPDiscountSum;
}

// Raises the price. The card's part gets smaller by the same amount.
void TPrescriptionItem::RaisePriceTo(Currency Price)
{
    Card.USPDiscountSum = std::max(Card.USPDiscountSum - (Price - UnitSalePrice()), Currency());
    for (const auto& Part : FDeliveries)
        Part->ProgrammeDiscountSum = Card.USPDiscountSum;
    SetUnitSalePrice(Price);
}

Currency TPrescriptionItem::ArticleReimbursement() const
{
    return Article.NHIF_PERIOD_ID() < 0 && Prescription.UsesPreviousFundPrices() ? Article.REINBURSEMENT_OLD()
                                                                                 : Article.REINBURSEMENT();
}

void TPrescriptionItem::Recalculate(const TRecalculation& How)
{
    if (!HasArticle())
        return;
    const bool IsEdited = How.ItemIndex == Index();
    if (IsEdited || How.ForceReload)
        SetUnitReimbursationPrice(ArticleReimbursement());
    // The price comes with the lots, so it is left open until there is a quantity.
    const bool AwaitsQuantity = GivenQuantity() == 0 && UnitSalePrice() == 0;
    if ((IsEdited || How.ItemIndex < 0) && !AwaitsQuantity)
        KeepPriceAboveReimbursement(How);
    if (!How.WarnOnly)
        KeepPriceBelowMaximum();

    const TFundRounding Rounding = TFundRounding::Of(Prescription.Rounding());
    FShares = ShareLine(Prices(), Discount(), GivenQuantity(), Rounding);
    if (IsBelowMinimumMargin()) {
        LimitDiscountToMinimumMargin();
        FShares = ShareLine(Prices(), Discount(), GivenQuantity(), Rounding);
    }
}

void TPrescriptionItem::KeepPriceAboveReimbursement(const TRecalculation& How)
{
    if (UnitReimbursationPrice() <= UnitSalePrice())
        return;
    if (How.WarnOnly) {
        ShowWarning("Продажната цена е по-ниска от реимбурсната цена!\r\nПозиция: " + Article.NZOK_CODE());
        return;
    }
    if (!IsPumpConsumable() && How.AskRaisePrice && ConfirmRaiseToReimbursement())
        RaisePriceTo(UnitReimbursationPrice());
    else
        SetUnitReimbursationPrice(UnitSalePrice());
}

void TPrescriptionItem::KeepPriceBelowMaximum()
{
    if (Prescription.SaleDate().date() < CutoverDate20121116 || !Article.HasFundMaxPrice() ||
        UnitSalePrice() <= ToCents(Article.MAX_PRICE()))
        return;
    if (GeneralOptions->DoNotAskForPrescrSalePriceChange() ||
        ConfirmLowerToMaxPrice(UnitSalePrice(), Article.MAX_PRICE()))
        SetUnitSalePrice(Article.MAX_PRICE());
}

bool TPrescriptionItem::IsBelowMinimumMargin() const
{
    if (!GeneralOptions->LimitSalePriceToSupplierPriceInSaleNZOK() || Discount() <= 0 ||
        IsCardItem(cpPfizer) || !(Prescription.IsNew() || HasNewDeliveries()))
        return false;
    const Currency Price = DiscountedPackPrice(Prices(), Discount());
    return std::ranges::any_of(
        FDeliveries, [Price](const auto& Part) { return Price - Part->MinimumPackPrice() < Currency(0.01); });
}

void TPrescriptionItem::LimitDiscountToMinimumMargin()
{
    if (UnitSalePrice() == UnitReimbursationPrice()) // a discount on the patient's share changes nothing
        return;
    Currency Least;
    for (const auto& Part : FDeliveries)
        Least += (std::min(Part->MinimumPackPrice(), UnitSalePrice()) - UnitReimbursationPrice()) *
                 Part->GivenQuantity() / AtomicFactor();
    const auto Most = DiscountForPatientPrice(Prices(), GivenQuantity(), std::max(Least, Currency()),
                                              Prescription.Discount());

    // The line gets the discount that gives exactly the rounded price. When the prescription's discount is
    // 100 %, no discount is left.
    const Currency Price = DiscountedPackPrice(Prices(), RoundByMode(rmHalfUp, Most.value_or(0), 100));
    const Currency Amount =
        std::max(Price * GivenQuantity() / AtomicFactor() - ReimbursationPrice(), Currency());
    SetDiscount(
        std::min(Discount(), DiscountForPatientPrice(Prices(), GivenQuantity(), Amount, 0).value_or(0)));
}

// By how much the line exceeds the sum that the fund pays for one stoma within thirty days, if it does.
std::optional<TOstomyExcess> TPrescriptionItem::AboveOstomyAllowance() const
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    const struct {
        const char *MKB1, *MKB2;
        Currency Limit;
        bool InCents;
    } Allowances[] = {{"Z43.2", "Z43.3", Options.ReimbursationLimitForZ433andZ432(), true},
                      {"Z43.5", "Z43.6", Options.ReimbursationLimitForZ435andZ436(), false}};
    static const QStringList Stomas{"Z43.2", "Z43.3", "Z43.5", "Z43.6"};
    const QDate Last = Prescription.IsNew() ? N18Date() : Prescription.SaleDate().date();
    const QDate First = Last.addDays(-29);
    for (const auto& [MKB1, MKB2, Limit, InCents] : Allowances) {
        if (GivenQuantity() == 0 || !(Prescription.HasItemWithMKB(MKB1) || Prescription.HasItemWithMKB(MKB2)))
            continue;
        Currency Used = ToCents(Prescription.GetPatientReimbursementForDiagnoses(MKB1, MKB2, First, Last));
        for (const TPrescriptionItem* Other : Prescription.Items())
            if (Other->Article.ID() != Article.ID() && Stomas.contains(Other->MKB(), Qt::CaseInsensitive))
                Used += Other->ReimbursationPrice();
        if (ReimbursationPrice() > Limit - Used)
            return TOstomyExcess{MKB1, MKB2, Limit, Used, First, Last, InCents};
    }
    return {};
}

const char OstomyQuestion[] =
    "Този пациент има изписани лекарства с обща реимбурсация %.2f лв. по мкб-та %s и %s \r\n"
    "за периода от %s до %s. Съгласно чл. 33 ал.2 НЗОК налага стойностен лимит от %f лв. на ЗЗОЛ \r\n"
    "за една стома (за период от 30 дни считано от датата на отпускане). \r\n"
    "Желаете ли сумата за реимбурсация да бъде намалена в съответствие с изискването?";

QVariantList TOstomyExcess::Values() const
{
    return {Used,
            MKB1,
            MKB2,
            FormatDateTime("dd.mm.yyyy", First.startOfDay()),
            FormatDateTime("dd.mm.yyyy", Last.startOfDay()),
            Limit};
}

void TPrescriptionItem::LowerTo(const TOstomyExcess& Excess)
{
    const Currency OfPack =
        std::max(Excess.Limit - Excess.Used, Currency()) * AtomicFactor() / GivenQuantity();
    SetUnitReimbursationPrice(Excess.InCents ? CutToCents(OfPack) : OfPack);
    Prescription.Recalculate();
}

void TPrescriptionItem::CheckOstomyReimbursementLimit()
{
    const std::optional<TOstomyExcess> Excess = AboveOstomyAllowance();
    if (Excess && Confirm(Format(OstomyQuestion, Excess->Values())))
        LowerTo(*Excess);
}

Currency TPrescriptionItem::PatientPriceNoVAT() const
{
    return WithoutVAT(PatientPrice(), VAT());
}

Currency TPrescriptionItem::UnitSalePriceWithPosDiscount() const
{
    if (FDeliveries.empty() || GivenQuantity() == 0)
        return 0;
    return std::max(ToCents(TotalPriceVisible()) * AtomicFactor() / GivenQuantity(), Currency());
}

double TPrescriptionItem::TotalCardDiscountPercent() const
{
    const Currency Full = UnitSalePrice() * GivenQuantity() / AtomicFactor() + TotalPfizerDiscountSum();
    return Full == 0 ? 0 : TotalPfizerDiscountSum().ToDouble() / Full.ToDouble() * 100;
}

QList<TVoidLine> TPrescriptionItem::VoidLines() const
{
    return {{.ArticleID = Article.ID(),
             .ArticleName = Article.CYR_NAME(),
             .Quantity = GivenQuantity(),
             .AtomicFactor = AtomicFactor(),
             .UnitSalePrice = UnitSalePrice(),
             .Discount = Discount() + Prescription.Discount(),
             .Gross = PatientPriceNoDiscount(),
             .Total = PatientPrice(),
             .VAT = VAT()}};
}
