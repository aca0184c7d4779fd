#include "Library/Controls/TypedDate.h"

#include <algorithm>

namespace {

constexpr int Sizes[] = {2, 2, 4}, Largest[] = {31, 12, 9999}, FirstYear = 1900;

int YearOf(int Short, int YearsAhead)
{
    return 2000 + Short - (2000 + Short > QDate::currentDate().year() + YearsAhead ? 100 : 0);
}

} // namespace

void TTypedDate::Type(QChar Char)
{
    QString& Part = FParts[FPart];
    if (Char.isDigit()) {
        if (IsWhole())
            return;
        Part += Char;
        if (Part.size() < Sizes[FPart] && Part.toInt() * 10 <= Largest[FPart])
            return;
    } else if (Part.isEmpty()) {
        return; // the last digit has already led on to this part
    }
    FPart = std::min(FPart + 1, 2);
}

void TTypedDate::Erase()
{
    if (FParts[FPart].isEmpty() && FPart > 0)
        --FPart;
    FParts[FPart].chop(1);
}

QDate TTypedDate::Over(QDate Before, int YearsAhead, bool LooksAhead) const
{
    const auto Number = [this](int Part, int Kept) {
        return FParts[Part].isEmpty() ? Kept : FParts[Part].toInt();
    };
    const QString& Year = FParts[2];
    const int Y = IsWhole()          ? Year.toInt()
                  : Year.size() == 2 ? YearOf(Year.toInt(), YearsAhead)
                                     : Before.year();
    const int M = Number(1, Before.month()), D = Number(0, Before.day());
    if (D > Largest[0] || Y < FirstYear || Y > QDate::currentDate().year() + 100)
        return {};
    const auto In = [&](int Y) { return QDate(Y, M, std::min(D, QDate(Y, M, 1).daysInMonth())); };
    if (!IsWithoutYear())
        return In(Y);
    constexpr int TenMonths = 300;
    const QDate Today = QDate::currentDate();
    if (!LooksAhead) { // another year was there on purpose
        const bool IsGone = Y == Today.year() && Today.daysTo(In(Y)) > TenMonths;
        return In(IsGone ? Y - 1 : Y);
    }
    if (Before > Today.addYears(1)) // so was one that is far off
        return In(Y);
    // At the turn of the year "30.12" may come sooner than what stands there, and "15.01" after it.
    const qint64 Later = Before.daysTo(In(Y));
    if (Later > TenMonths && In(Y - 1) >= Today)
        return In(Y - 1);
    // In December "31.03" is next year's, but "30.11" may be meant.
    const bool IsGone = In(Y) < Today && (Later < -TenMonths || In(Y) < Today.addMonths(-2));
    return In(IsGone && Before >= Today ? Y + 1 : Y);
}

QStringList TTypedDate::Texts(QDate Before) const
{
    QStringList Texts = Before.toString("dd.MM.yyyy").split('.');
    for (int At = 0; At < 3; ++At)
        if (!FParts[At].isEmpty())
            Texts[At] = FParts[At];
    return Texts;
}
