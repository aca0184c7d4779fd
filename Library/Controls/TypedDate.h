#pragma once

#include <QDate>
#include <QString>

#include <array>

// The field in which a date is typed, and what it tells of a year that isn't.
struct TDateField {
    QDate Today;
    QDate Before;            // what stands there; another year than those around today is there on purpose
    bool LooksAhead = false; // to a day until which something holds; all others ask for days gone by
    QDate PeriodStart;       // where the field ends a period
    QDate Earliest;          // the field takes none before
    int YearsAhead = 20;     // a year of two digits lies at most so far ahead
};

// A date while it is being typed over another one: "31122026", "31.12.2026" or "5.1.26". What isn't typed
// stays as it was, but a new day isn't checked against the old month, which may be typed next.
class TTypedDate {
public:
    TTypedDate() = default;
    explicit TTypedDate(int Part) : FPart(Part), FIsFromDay(Part == 0) {}

    void Type(QChar Char); // a digit, or what stands between two parts
    void Erase();          // the last digit
    void End();            // no key follows: only now it may show that the day was typed, too

    // For a date that doesn't exist: what is typed next takes the place of this part, and the others stay.
    TTypedDate Corrected(int Part) const;

    bool IsEmpty() const { return FParts == decltype(FParts)() && FParts == FWrong; }
    bool HasYear() const { return FParts.back().size() == 4; }
    bool IsWhole() const { return HasYear() && FIsFromDay; } // behind a click "2011" may go on as "20112025"
    int Part() const { return FPart; } // where the next digit goes: 0 the day, 1 the month, 2 the year
    bool IsWithoutYear() const { return !Text(0).isEmpty() && !Text(1).isEmpty() && YearText().isEmpty(); }
    bool IsWithin() const { return !FParts[FPart].isEmpty(); }

    // The date that is meant: a day beyond the end of its month becomes the last one, and a mistyped date is
    // invalid. A day and month alone get the year in which the field's user means them: in January "31.12" is
    // last year's, but where something expires it is still to come.
    QDate Over(const TDateField& Field) const;
    QStringList Texts(QDate Before) const;

private:
    TTypedDate FromDay() const; // what FKeys are when they began with the day
    QString Text(int Part) const { return FParts[Part].isEmpty() ? FWrong[Part] : FParts[Part]; }
    QString YearText() const;

    std::array<QString, 3> FParts, FWrong; // as typed now, and before a correction
    int FPart = 0;
    bool FIsFromDay = true;
    QString FKeys; // since a click led into the month or the year
};
