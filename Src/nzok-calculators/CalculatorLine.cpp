#include "Src/nzok-calculators/CalculatorLine.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/counter/document/SaleRounding.h"
#include "Src/documents/VATGroups.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-calculators/FundCalculation.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Src/nzok-prescriptions/model/PriceLimits.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/transfers/LinkedLots.h"

namespace {

// The values of the setting PrescriptionCalcUnitSalePriceSource.
enum TCalculatorPriceSource { cpMaxPrice, cpLastLot, cpLastLotInStock, cpFirstLotInStock };

auto OpenPriceLot(int ArticleID, bool InStock, bool First)
{
    const bool AnyStore = MayUseGeneralStore() && GeneralOptions->UseFreeDelInfoPrescrCalcSalePrice();
    return OpenQuery(QString(R"(SELECT FIRST 1 L.SALE_PRICE, L.QUANTITY_LEFT, L.SUPPLIER_UNIT_PRICE, L.VAT
                                FROM DELIVERY_ITEM L
                                JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                WHERE L.ARTICLEID = :ARTICLE AND %1 AND %2
                                ORDER BY L.ID + 0 %3)")
                         .arg(AnyStore ? "TRUE" : "D.DEL_TYPE_ID + 0 = 2",
                              InStock ? "L.QUANTITY_LEFT > 0" : "TRUE", First ? "ASC" : "DESC"),
                     {{"ARTICLE", ArticleID}});
}

} // namespace

void TCalculatorLine::Clear()
{
    ClearLine();
    SetQuantity(0);
    UnitSalePrice = SupplierUnitPriceVAT = 0;
    Discount = 0;
    WarningMessage.clear();
    ScannedPacks.clear();
}

void TCalculatorLine::SetArticle(int ArticleID)
{
    Clear();
    if (!Article.LoadForNHIFDate(ArticleID, N18Date()))
        throw EError(Format("Стока с код %d вече не съществува. Изберете друга.", {ArticleID}));
    const QString Name = Article.CYR_NAME();
    const QString Refusal =
        !Article.HasAtomicMeasure() ? Format("Стоката %d няма атомарна мярка!", {ArticleID})
        : Article.IS_DRUG()
            ? Format("%s се продава само по специална рецепта. Използвайте \"Рец. Опиати\".", {Name})
        : Article.NZOK_CODE().isEmpty()
            ? Format("%s няма код на НЗОК и не се продава оттук. Използвайте директна продажба.", {Name})
            : WhyNotListed(Article, N18Date());
    if (!Refusal.isEmpty()) {
        Clear();
        throw EError(Refusal);
    }
    SetMeasureID(Article.PackMeasureID() >= 0 ? Article.PackMeasureID() : Article.AtomicMeasureID());
    SetQuantity(AtomicFactor());
    if (GeneralOptions->AutoFillPosDiscountsInPrescrCalc())
        Discount = std::max(Article.GetGroupDefaultNZOKDiscount(), Article.DEFAULT_DISCOUNT_NZOK());
}

// Reads the article again after it was edited. When the fund's prices have changed, the line's own price has
// to be found anew.
void TCalculatorLine::ReloadArticle()
{
    const auto FundPrices = [this] {
        return std::pair(ToCents(Article.REINBURSEMENT()), ToCents(Article.MAX_PRICE()));
    };
    const auto Before = FundPrices();
    Article.LoadForNHIFDate(Article.ID(), N18Date());
    if (FundPrices() != Before)
        UnitSalePrice = 0;
}

void TCalculatorLine::SetDefaultUnitSalePrice()
{
    if (UnitSalePrice > 0)
        return;
    const TAppGeneralOptions& Options = *GeneralOptions;
    WarningMessage.clear();
    Currency Price = Article.MAX_PRICE();
    if (Options.UseStrictDefaultNZOKSalePrice() && Article.DEFAULT_NZOK_SALE_PRICE() > 0)
        Price = Article.DEFAULT_NZOK_SALE_PRICE();
    else if (Options.PRESCR_QNT_DISTRIBUTE_TYPE() == 1 && Options.PRESCR_DEF_PRICE_FROM_DELS())
        Price = PriceOfLot();
    UnitSalePrice = ToCents(Price);
}

Currency TCalculatorLine::PriceOfLot()
{
    const int Source = GeneralOptions->PrescriptionCalcUnitSalePriceSource();
    if (Source == cpMaxPrice)
        return Article.MAX_PRICE();
    const bool First = Source == cpFirstLotInStock;
    const bool InStock = Source != cpLastLot;
    auto Lot = OpenPriceLot(Article.ID(), InStock, First);
    if (Lot->IsEmpty() && InStock) {
        WarningMessage = Format("Няма налично количество от %s партида или няма доставки към тази стока!",
                                {First ? "първата" : "последната"});
        if (GeneralOptions->PrescCalcUseLastDelItemSalePrice())
            Lot = OpenPriceLot(Article.ID(), false, First);
    } else if (Lot->IsEmpty()) {
        WarningMessage = "Няма доставки към тази стока!";
    } else if (Lot->Field("QUANTITY_LEFT").AsInteger() <= 0) {
        WarningMessage = "Няма налично количество от последната партида!";
    }
    if (Lot->IsEmpty())
        return Article.MAX_PRICE();
    SupplierUnitPriceVAT =
        ToCents(Lot->Field("SUPPLIER_UNIT_PRICE").AsCurrency() * (1 + Lot->Field("VAT").AsFloat() / 100));
    return Lot->Field("SALE_PRICE").AsCurrency();
}

void TCalculatorLine::SetDiscount(double Percent)
{
    Discount = ToCents(Currency(std::min(std::abs(Percent), 100.0))).ToDouble();
}

void TCalculatorLine::SetTotalPrice(Currency Total)
{
    if (Quantity() < AtomicFactor())
        throw EError("Обща стойност се задава за поне една цяла опаковка.");
    UnitSalePrice = ToCents(std::max(Total, Shares().Reimbursation) * AtomicFactor() / Quantity());
}

bool TCalculatorLine::CheckPriceAboveReimbursement()
{
    const Currency Least = ToCents(Article.REINBURSEMENT());
    if (UnitSalePrice < Least && ConfirmRaiseToReimbursement())
        UnitSalePrice = Least;
    return UnitSalePrice >= Least;
}

bool TCalculatorLine::CheckPriceBelowMaximum()
{
    const Currency Most = ToCents(Article.MAX_PRICE());
    if (!Article.HasFundMaxPrice())
        return true;
    if (UnitSalePrice > Most && ConfirmLowerToMaxPrice(UnitSalePrice, Most))
        UnitSalePrice = Most;
    return UnitSalePrice <= Most;
}

Currency TCalculatorLine::UnitReimbursationPrice() const
{
    return std::min<Currency>(Article.REINBURSEMENT(), UnitSalePrice);
}

TFundShares TCalculatorLine::Shares() const
{
    return ShareLine({UnitSalePrice, UnitReimbursationPrice(), AtomicFactor(), FCalc.DiscountMethod},
                     Discount, Quantity(), TFundRounding::Of(RoundingOfPharmacy()));
}

TItemRow TCalculatorLine::TWhole::Row() const
{
    const TFundShares Shares = FLine.Shares();
    return {.UnitSalePrice = FLine.UnitSalePrice,
            .Discount = FLine.Discount,
            .VAT = GeneralOptions->IS_TAX_REGISTERED() ? ResolveVATRate(-1, FLine.Article.ID(), -1, -1) : 0,
            .Gross = std::max(Shares.PatientNoDiscount, Shares.Patient),
            .Total = Shares.Patient,
            .CardDiscountSum = {}};
}

QList<TVoidLine> TCalculatorLine::VoidLines() const
{
    const TItemRow Money = FWhole.Row();
    return {{.ArticleID = Article.ID(),
             .ArticleName = Article.CYR_NAME(),
             .Quantity = Quantity(),
             .AtomicFactor = AtomicFactor(),
             .UnitSalePrice = UnitSalePrice,
             .Discount = Discount,
             .Gross = Money.Gross,
             .Total = Money.Total,
             .VAT = Money.VAT}};
}

int DivisibleQuantity(const TArticle& Article, int Quantity)
{
    const int Pack = Article.QUANTITY_PER_PACK();
    if (!Article.IS_DIVISIBLE() && Pack > 0 && Quantity % Pack != 0) {
        ShowError("Продуктът не е делим според актуализацията от НЗОК.\r\n"
                  "Количеството ще бъде автоматично коригирано до съотв. по-малък брой\r\nцели опаковки!");
        Quantity -= Quantity % Pack;
    }
    if (Quantity == 0)
        throw EError("Количеството не може да бъде 0!");
    return Quantity;
}
