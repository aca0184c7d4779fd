#include "Src/sale/entry/SaleDiscounts.h"

#include "Library/values/Rounding.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

void ForEachPart(TSale& Sale, const std::function<void(TDeliverySale& Part)>& Change)
{
    for (const TSaleItem* Line : Sale.LinesWithWorkingOne())
        for (TDeliverySale& Part : Line->DeliverySales)
            Change(Part);
    Sale.SetModified(true);
}

} // namespace

void ApplyDefaultDiscount(TSaleItem& Line)
{
    const double Own = Line.CalculateDefaultDiscount(), OfCard = Line.Card.StandardDiscount;
    for (TDeliverySale& Part : Line.DeliverySales)
        Part.TakeMarkupOff();
    Line.SetDiscount(OfCard > 0 ? std::max(Own, OfCard) : Own);
    if (Line.Sale().IsAdditionalDiscountAdded())
        for (TDeliverySale& Part : Line.DeliverySales)
            Part.AddDiscount(Line.Sale().AdditionalDiscountAdded());
}

void ApplyDefaultDiscounts(TSale& Sale)
{
    for (TSaleItem* Line : Sale.LinesWithWorkingOne())
        ApplyDefaultDiscount(*Line);
    Sale.SetModified(true);
}

TTypedDiscounts::TTerms TTypedDiscounts::TermsOf(const TDeliverySale& Part)
{
    return {Part.Markup(), Part.Discount()};
}

TTypedDiscounts::TTypedDiscounts(const TSaleItem& Line)
{
    if (Line.DeliverySales.Count() == 0)
        return;
    TSaleItem Usual(Line.Sale());
    Usual.Assign(Line);
    Usual.SetQuantity(Line.DistributedQuantity()); // the line may ask for another quantity already
    ApplyDefaultDiscount(Usual);
    const TTerms First = TermsOf(Line.DeliverySales[0]);
    bool IsSame = true;
    for (int At = 0; At < Line.DeliverySales.Count(); ++At) {
        const TDeliverySale& Part = Line.DeliverySales[At];
        const TTerms Terms = TermsOf(Part);
        const bool IsTyped = Terms != TermsOf(Usual.DeliverySales[At]);
        FOfLots.insert(Part.DeliveryItemID, IsTyped ? std::optional(Terms) : std::nullopt);
        FIsAnyTyped = FIsAnyTyped || IsTyped;
        IsSame = IsSame && Terms == First;
    }
    if (IsSame && FIsAnyTyped)
        FOfLine = First;
}

bool TTypedDiscounts::Restore(TSaleItem& Line) const
{
    bool AreKept = true;
    for (TDeliverySale& Part : Line.DeliverySales) {
        if (const auto Terms = FOfLots.value(Part.DeliveryItemID, FOfLine)) {
            Part.TakeMarkupOff();
            if (Terms->Markup != 0)
                Part.SetDiscount(Terms->Markup);
            Part.SetDiscount(Terms->Discount);
        } else if (FIsAnyTyped && !FOfLots.contains(Part.DeliveryItemID)) {
            AreKept = false;
        }
    }
    return AreKept;
}

void ApplyVeteranDiscountRules(TSale& Sale)
{
    if (AppOptions->DisablePosTOForVeteranSale())
        ForEachPart(Sale, [](TDeliverySale& Part) { Part.SetDiscount(0); });
    if (Sale.DiscountMethod() != dmMathematical)
        Sale.ChangeDiscountMethod(dmMathematical);
}

void DiscountDownToBuyPrices(TSale& Sale)
{
    Sale.SetDiscount(0);
    ForEachPart(Sale, [](TDeliverySale& Part) {
        const Currency Cost =
            RoundCurrencyTo2(rmHalfUp, Part.BuyPrice) * Part.GivenQuantity() / Part.SaleItem().AtomicFactor();
        Part.SetDiscount(0);
        Part.SetTotalPrice(RoundCurrencyTo2(rmHalfUp, Cost));
    });
}

void AddDiscountSum(TSale& Sale, Currency Sum)
{
    const Currency Before = Sale.GetItemsTotal();
    const Currency After = RoundCurrencyTo2(rmHalfUp, Sale.GetTotalPrice() - Sum);
    if (Before <= 0 || After < 0)
        throw EError("Отстъпката е най-много сумата за плащане. Въведете коректна сума!");
    if (After > Before && !GeneralOptions->AllowNegativeDiscountInSale())
        throw EError("Въведете коректна сума!");
    const Currency Off = Before - After, Whole = Sale.DiscountMethod() == dmMathematical ? Before : After;
    if (Off > Whole)
        throw EError(
            "С метод \"Търговски\" отстъпката е най-много половината от сумата. Изберете метод \"Матем.\".");
    Sale.SetDiscountAsIs(Off.ToDouble() * 100 / Whole.ToDouble());
}

bool LimitSaleDiscount(TSale& Sale, const std::function<bool(const TSaleItem& Line)>& MayLower)
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    if (!Options.LimitSalePriceToSupplierPriceInDirectSale() ||
        !Options.LimitDirectSaleTOInAddToPosTOLimits() || Sale.Discount() <= 0)
        return false;
    using enum ELimitAnswer;
    double Allowed = Sale.Discount();
    for (TSaleItem& Line : Sale.Items)
        for (const TDeliverySale& Part : Line.DeliverySales) {
            ELimitAnswer& Answer = Line.GeneralTOLimitWarningState;
            if (Answer == KeepDiscount || Part.GetMinimumTotal() <= Part.GetTotalPriceWithSaleDiscount())
                continue;
            if (Answer == NotAsked)
                Answer = !Options.UseConfirmationForDirectSaleTOLimits() || MayLower(Line) ? LowerDiscount
                                                                                           : KeepDiscount;
            if (Answer == LowerDiscount)
                Allowed = std::clamp(Part.GetOverratePercent(), 0.0, Allowed);
        }
    if (Allowed == Sale.Discount())
        return false;
    Sale.SetDiscount(Allowed);
    return true;
}
