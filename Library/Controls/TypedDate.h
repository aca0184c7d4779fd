#pragma once

#include <QDate>
#include <QString>

#include <array>

// A date while it is being typed over another one: "31122026", "31.12.2026" or "5.1.26". What isn't typed
// stays as it was, but a new day isn't checked against the old month, which may be typed next.
class TTypedDate {
public:
    TTypedDate() = default;
    explicit TTypedDate(int Part) : FPart(Part) {}

    void Type(QChar Char); // a digit, or what stands between two parts
    void Erase();          // the last digit

    bool IsEmpty() const { return FParts == decltype(FParts)(); }
    bool IsWhole() const { return FParts.back().size() == 4; }
    int Part() const { return FPart; } // where the next digit goes: 0 the day, 1 the month, 2 the year
    bool IsWithoutYear() const { return !FParts[0].isEmpty() && !FParts[1].isEmpty() && FParts[2].isEmpty(); }
    bool IsWithin() const { return !FParts[FPart].isEmpty(); }

    // The date that is meant: a day beyond the end of its month becomes the last one, and a mistyped date is
    // invalid. A year of two digits lies at most so many years ahead. A day and month alone that lie ten
    // months ahead are those just gone, such as "31.12" in January, unless the date looks ahead.
    QDate Over(QDate Before, int YearsAhead, bool LooksAhead) const;
    QStringList Texts(QDate Before) const;

private:
    std::array<QString, 3> FParts;
    int FPart = 0;
};
