#include "Library/values/Rounding.h"

#include "Platform/values/Decimal.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

#include <cmath>

namespace {

constexpr int Units = 10000; // of money in a whole

} // namespace

Currency RND(int Factor, uchar Mode, Currency Value)
{
    Check(Factor <= Units, "More than 4 decimal places not allowed in function RND.");
    Check(Factor > 0, "The factor of RND must be positive.");
    // The value in parts of 1/Factor; whole and fraction apart, so that nothing overflows.
    const qint64 Fraction = Value.Units() % Units * Factor;
    qint64 Parts = Value.Units() / Units * Factor + Fraction / Units;
    const qint64 Rest = std::abs(Fraction % Units);
    if ((Mode == rmHalfUp && Rest >= Units / 2) || (Mode == rmUp && Rest > 0))
        Parts += Value < Currency() ? -1 : 1;
    return Currency(Parts / Factor) + Currency(Parts % Factor) / Factor;
}

double RoundByMode(uchar Mode, double Value, double Factor)
{
    const double Scaled = std::nearbyint(std::fabs(Value * Factor) * Units);
    if (!(Scaled < 9223372036854775807.0))
        throw EError(Format("Overflow on rounding %g with a factor of %g.", {Value, Factor}));
    quint64 Parts = static_cast<quint64>(Scaled);
    if (Mode == rmHalfUp)
        Parts += Units / 2;
    else if (Mode == rmUp)
        Parts += Units - 1;
    return std::copysign(static_cast<double>(Parts / Units) / Factor, Value);
}

double RoundExtended(int Decimals, uchar Mode, double Value)
{
    Check(Decimals >= 5, "With less than 5 decimal places should be used function RND5 instead.");
    return Mode == rmHalfUp ? TDecimal(Value).Round(Decimals).ToDouble()
                            : RoundByMode(Mode, Value, std::pow(10.0, Decimals));
}
