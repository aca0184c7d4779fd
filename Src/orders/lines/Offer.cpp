#include "Src/orders/lines/Offer.h"

#include "Library/values/Rounding.h"

#include <algorithm>

int TOffer::StepCount() const
{
    return static_cast<int>(
        std::ranges::count_if(Steps, [](const TPromotionStep& Step) { return Step.From > 0; }));
}

const TPromotionStep* TOffer::StepFor(int Ordered) const
{
    for (size_t At = Steps.size(); At-- > 0;)
        if (Steps[At].From > 0 && Steps[At].From <= Ordered)
            return &Steps[At];
    return nullptr;
}

const TPromotionStep* TOffer::ShownStepFor(int Ordered) const
{
    const TPromotionStep* Reached = StepFor(Ordered);
    const bool HasFirst = !Steps.empty() && Steps.front().From > 0;
    return !Reached && ShowsFirstStep && HasFirst ? &Steps.front() : Reached;
}

std::optional<Currency> TOffer::PriceFor(int Ordered) const
{
    const TPromotionStep* Step = StepFor(Ordered);
    return Price && Step && Step->Discount > Discount ? PromotionPrice(*Price, Discount, Step->Discount)
                                                      : Price;
}

Currency PromotionPrice(Currency Price, double Discount, double PromotionDiscount)
{
    const auto Round = [](Currency Value) { return RoundCurrencyTo2(rmHalfUp, Value); };
    const Currency WithVAT(1.2);
    const Currency BeforeDiscount = Round(Price * Currency(1 + Discount / 100));
    const Currency BeforeVAT = Round(BeforeDiscount / WithVAT);
    return Round(BeforeVAT / Round(Currency(1 + PromotionDiscount / 100))) * WithVAT;
}
