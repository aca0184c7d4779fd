#include "Library/streams/Numbers.h"

#include <cmath>

namespace {

constexpr int Bias = 16383;
constexpr int Special = 0x7FFF; // the exponent of infinity and of no number
constexpr double DayLength = 86'400'000;

const QDate& FirstDay()
{
    static const QDate Date(1899, 12, 30);
    return Date;
}

} // namespace

TExtended ToExtended(double Value)
{
    int Exponent = 0;
    quint64 Significand = 0;
    if (!std::isfinite(Value)) {
        Exponent = Special;
        Significand = std::isnan(Value) ? 0xC000'0000'0000'0000 : 0x8000'0000'0000'0000;
    } else if (Value != 0) {
        const double Fraction = std::frexp(std::fabs(Value), &Exponent); // 0.5 to 1
        Significand = static_cast<quint64>(std::ldexp(Fraction, 64));
        Exponent += Bias - 1;
    }
    const int Head = Exponent | (std::signbit(Value) ? 0x8000 : 0);
    TExtended Bytes;
    for (int At = 0; At < 8; ++At)
        Bytes[At] = static_cast<uchar>(Significand >> (8 * At));
    Bytes[8] = static_cast<uchar>(Head);
    Bytes[9] = static_cast<uchar>(Head >> 8);
    return Bytes;
}

double FromExtended(const TExtended& Bytes)
{
    quint64 Significand = 0;
    for (int At = 7; At >= 0; --At)
        Significand = Significand << 8 | Bytes[At];
    const int Exponent = (Bytes[9] & 0x7F) << 8 | Bytes[8];
    const double Size = Exponent != Special
                            ? std::ldexp(static_cast<double>(Significand), Exponent - Bias - 63)
                        : Significand << 1 ? std::numeric_limits<double>::quiet_NaN()
                                           : std::numeric_limits<double>::infinity();
    return Bytes[9] & 0x80 ? -Size : Size;
}

double ToDayNumber(QDate Date, QTime Time)
{
    if (!Date.isValid())
        return 0;
    const auto Day = static_cast<double>(FirstDay().daysTo(Date));
    const double Fraction = Time.isValid() ? Time.msecsSinceStartOfDay() / DayLength : 0;
    return Day < 0 ? Day - Fraction : Day + Fraction; // the fraction counts forward on early days too
}

bool FromDayNumber(double Number, QDate& Date, QTime& Time)
{
    Date = {};
    Time = {};
    if (!(Number > -693594 && Number < 2958466))
        return false;
    if (Number == 0)
        return true;
    const double Day = std::trunc(Number);
    const int Milliseconds = static_cast<int>(std::round(std::fabs(Number - Day) * DayLength));
    const bool NextDay = Milliseconds == DayLength;
    Date = FirstDay().addDays(static_cast<qint64>(Day) + NextDay);
    Time = QTime::fromMSecsSinceStartOfDay(NextDay ? 0 : Milliseconds);
    return true;
}
