#include "Library/Controls/TypedDate.h"

#include <algorithm>

namespace {

constexpr int Sizes[] = {2, 2, 4}, Largest[] = {31, 12, 9999}, FirstYear = 1900;

int YearOf(int Short, const TDateField& Field)
{
    return 2000 + Short - (2000 + Short > Field.Today.year() + Field.YearsAhead ? 100 : 0);
}

// In says which date the typed day and month are in a year. Debts are asked for some months ahead, and a
// period that began with "01.01" may end with this year's "31.12". Any later day is last year's: in January
// "01.10" begins the last quarter.
int YearGoneBy(const auto& In, const TDateField& Field)
{
    int Year = Field.Before.year();
    // A day of the last months stands there from the last time, as in January the period of December.
    if (Year < Field.Today.year() && Field.Before >= Field.Today.addMonths(-7) &&
        (Field.PeriodStart.isValid() ? In(Year) < Field.PeriodStart : In(Year + 1) <= Field.Today))
        ++Year;
    const bool IsUnderWay = Field.PeriodStart > In(Year - 1);
    const QDate Latest = Field.Today.addMonths(IsUnderWay ? 10 : 4);
    return Year == Field.Today.year() && In(Year) > Latest ? Year - 1 : Year;
}

int YearToCome(const auto& In, const TDateField& Field)
{
    const QDate Today = Field.Today, Before = Field.Before, Lately = Today.addMonths(-2);
    int Year = Before.year();
    QDate First = Field.Earliest;
    if (Field.PeriodStart.isValid()) {
        Year = Field.PeriodStart.year();
        First = Field.PeriodStart;
    } else if (Before >= Lately && Before <= Today.addYears(1)) {
        // In December "30.12" may be typed over a day of January.
        if (In(Year) > Before.addMonths(10) && In(Year - 1) >= Today)
            --Year;
        // "31.03" is next year's then, but "30.11" may be meant.
        First = std::max({First, Lately, std::min(Today, Before.addMonths(-10))});
    }
    return In(Year) < First ? Year + 1 : Year;
}

} // namespace

void TTypedDate::Type(QChar Char)
{
    if (!FIsFromDay) {
        FKeys += Char;
        if (Char.isDigit() ? HasYear() : !FParts[2].isEmpty()) { // nothing follows a year: it was the day
            *this = FromDay();
            return;
        }
    }
    QString& Part = FParts[FPart];
    if (Char.isDigit()) {
        if (HasYear())
            return;
        Part += Char;
        if (Part.size() < Sizes[FPart] && Part.toInt() * 10 <= Largest[FPart])
            return;
    } else if (Part.isEmpty()) {
        return; // the last digit has already led on to this part
    }
    FPart = std::min(FPart + 1, 2);
}

void TTypedDate::End()
{
    const QString &Month = FParts[1], &Year = FParts[2];
    // Behind a click into the month "05.12" is a day and its month, no month of 2012. So is "2812".
    const bool IsMonth = Year.size() < 3 ? Year.toInt() <= 12 : FKeys.size() == 4;
    if (!FIsFromDay && !Month.isEmpty() && !Year.isEmpty() && IsMonth)
        *this = FromDay();
}

TTypedDate TTypedDate::Corrected(int Part) const
{
    TTypedDate Next(Part);
    Next.FWrong = {Text(0), Text(1), Text(2)};
    return Next;
}

// Where the day and the month are both typed anew, the year from before the correction doesn't count.
QString TTypedDate::YearText() const
{
    const bool IsAnew = !FParts[0].isEmpty() && !FParts[1].isEmpty();
    return IsAnew ? FParts[2] : Text(2);
}

TTypedDate TTypedDate::FromDay() const
{
    TTypedDate Whole;
    for (const QChar Key : FKeys)
        Whole.Type(Key);
    return Whole;
}

void TTypedDate::Erase()
{
    while (!FKeys.isEmpty() && !FKeys.back().isDigit()) // the dot behind it goes with it
        FKeys.chop(1);
    FKeys.chop(1);
    if (FParts[FPart].isEmpty() && FPart > 0)
        --FPart;
    FParts[FPart].chop(1);
}

QDate TTypedDate::Over(const TDateField& Field) const
{
    const auto Number = [this](int Part, int Kept) {
        return Text(Part).isEmpty() ? Kept : Text(Part).toInt();
    };
    const QString Year = YearText();
    const int Y = Year.size() == 4   ? Year.toInt()
                  : Year.size() == 2 ? YearOf(Year.toInt(), Field)
                                     : Field.Before.year();
    const int M = Number(1, Field.Before.month()), D = Number(0, Field.Before.day());
    if (Year.size() % 2 || D > Largest[0] || Y < FirstYear || Y > Field.Today.year() + 100)
        return {};
    const auto In = [&](int Y) { return QDate(Y, M, std::min(D, QDate(Y, M, 1).daysInMonth())); };
    return In(!IsWithoutYear() ? Y : Field.LooksAhead ? YearToCome(In, Field) : YearGoneBy(In, Field));
}

QStringList TTypedDate::Texts(QDate Before) const
{
    QStringList Texts = Before.toString("dd.MM.yyyy").split('.');
    for (int At = 0; At < 3; ++At)
        if (!Text(At).isEmpty())
            Texts[At] = Text(At);
    return Texts;
}
