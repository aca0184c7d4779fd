#include "Src/nzok-prescriptions/model/FundArithmetic.h"

#include "Src/counter/document/SaleRounding.h"
#include "Src/fiscal/documents/Cents.h"

namespace {

// An amount with five decimals, one more than money has: so exactly does the fund price a tablet. It is
// counted in whole numbers, so that no cut falls a digit short.
class TFiveDecimals {
public:
    static TFiveDecimals CutPerUnit(Currency PackPrice, int AtomicFactor)
    {
        return {PackPrice.Units() * 10 / AtomicFactor};
    }
    static TFiveDecimals RoundedPerUnit(Currency PackPrice, int AtomicFactor)
    {
        return {(PackPrice.Units() * 20 + AtomicFactor) / (2 * AtomicFactor)};
    }

    TFiveDecimals operator*(int Quantity) const { return {FCount * Quantity}; }

    Currency ToMoney() const { return Currency::FromUnits(FCount) / 10; }
    Currency CentsHalfUp() const { return Currency::FromUnits((FCount + 500) / 1000 * 100); }
    Currency CentsHalfEven() const { return Currency::FromUnits(FCount) / 1000 * 100; }

private:
    TFiveDecimals(qint64 Count) : FCount(Count) {}

    qint64 FCount;
};

// The whole price in the units of a rate. Percentages are counted in ten-thousandths, as they are stored:
// with floating point a tie would be rounded by chance.
constexpr int Whole = 100'0000;

int RateOf(double Percent)
{
    return int(Currency(Percent).Units());
}

Currency AtLeastZero(Currency Amount)
{
    return std::max(Amount, Currency());
}

} // namespace

TFundRounding TFundRounding::Of(int SaleRounding)
{
    return {.FiveSigns = (SaleRounding & srFiveSigns) != 0,
            .RoundsPatientSide = (SaleRounding & srPatientSide) != 0,
            .RoundsFundShare = (SaleRounding & srFundCut) == 0};
}

Currency CutToCents(Currency Amount)
{
    return RoundCurrencyTo2(rmDown, Amount);
}

Currency DiscountedPackPrice(const TFundPrices& Prices, double Discount)
{
    const Currency OfPatient = Prices.UnitSalePrice - Prices.UnitReimbursationPrice;
    if (Prices.DiscountMethod == dmMathematical)
        return Prices.UnitSalePrice - ToCents(OfPatient * RateOf(Discount) / Whole);
    return ToCents(OfPatient * Whole / (Whole + RateOf(Discount))) + Prices.UnitReimbursationPrice;
}

TFundShares ShareLine(const TFundPrices& Prices, double Discount, int Quantity, TFundRounding Rounding)
{
    const Currency Discounted = DiscountedPackPrice(Prices, Discount);
    const auto ByPacks = [&](Currency Price) { return Price * Quantity / Prices.AtomicFactor; };
    const auto ByUnits = [&](Currency Price) {
        return TFiveDecimals::CutPerUnit(Price, Prices.AtomicFactor) * Quantity;
    };

    if (Rounding.FiveSigns) {
        const Currency Fund = ByUnits(Prices.UnitReimbursationPrice).CentsHalfUp();
        return {Fund, AtLeastZero(ByUnits(Discounted).CentsHalfUp() - Fund),
                CutToCents(ByPacks(Prices.UnitSalePrice) - Fund)};
    }

    const Currency Share =
        Rounding.RoundsFundShare
            ? ToCents(ByUnits(Prices.UnitReimbursationPrice).ToMoney())
            : (TFiveDecimals::RoundedPerUnit(Prices.UnitReimbursationPrice, Prices.AtomicFactor) * Quantity)
                  .ToMoney();
    if (Rounding.RoundsPatientSide) {
        const Currency Fund = ToCents(Share);
        return {Fund, AtLeastZero(ByUnits(Discounted).CentsHalfEven() - Fund),
                AtLeastZero(ByUnits(Prices.UnitSalePrice).CentsHalfEven() - Fund)};
    }
    const Currency Fund = CutToCents(Share);
    return {Fund, CutToCents(AtLeastZero(ByPacks(Discounted) - Fund)),
            CutToCents(ByPacks(Prices.UnitSalePrice) - Fund)};
}

Currency PatientShareOfPart(const TFundPrices& Prices, double Discount, int Quantity)
{
    return ToCents(DiscountedPackPrice(Prices, Discount) * Quantity / Prices.AtomicFactor) -
           ToCents(Prices.UnitReimbursationPrice * Quantity / Prices.AtomicFactor);
}

std::optional<double> DiscountForPatientPrice(const TFundPrices& Prices, int Quantity, Currency PatientPrice,
                                              double PrescriptionDiscount)
{
    const double Full =
        (Prices.UnitSalePrice - Prices.UnitReimbursationPrice).ToDouble() * Quantity / Prices.AtomicFactor;
    const double Wanted = PatientPrice.ToDouble();
    if (Full == 0)
        return {};
    if (Prices.DiscountMethod != dmMathematical)
        return Wanted == 0 ? 0 : std::max(0.0, (Full / Wanted - 1) * 100);
    if (PrescriptionDiscount >= 100)
        return {};
    return std::max(0.0, 100 - Wanted * 100 * 100 / (Full * (100 - PrescriptionDiscount)));
}

Currency WithPrescriptionDiscount(Currency Amount, double Discount, TDiscountMethod DiscountMethod)
{
    const int Rate = RateOf(Discount);
    if (DiscountMethod == dmMathematical)
        return ToCents(Currency::FromUnits(Amount.Units() * (Whole - Rate) / Whole));
    return ToCents(RoundCurrencyTo3(rmHalfUp, Currency::FromUnits(Amount.Units() * Whole / (Whole + Rate))));
}

Currency WithDiscountOnChosenLines(Currency Amount, double Discount, TDiscountMethod DiscountMethod)
{
    const int Rate = RateOf(Discount);
    const Currency Exact =
        DiscountMethod == dmMathematical ? Amount * (Whole - Rate) / Whole : Amount * Whole / (Whole + Rate);
    return ToCents(RoundCurrencyTo3(rmHalfUp, Exact));
}

Currency FundShareByUnits(Currency UnitReimbursationPrice, int AtomicFactor, int Quantity)
{
    return (TFiveDecimals::RoundedPerUnit(UnitReimbursationPrice, AtomicFactor) * Quantity).CentsHalfUp();
}
