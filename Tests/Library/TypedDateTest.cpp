#include "Library/Controls/TypedDate.h"

#include <gtest/gtest.h>

namespace {

QDate Day(const char* Text)
{
    return QDate::fromString(Text, "dd.MM.yyyy");
}

struct TCase {
    const char* Today;
    const char* Before;
    const char* Typed;
    const char* Meant;
    const char* PeriodStart = "";
    const char* Earliest = "";
};

void Check(bool LooksAhead, std::initializer_list<TCase> Cases)
{
    for (const TCase& Case : Cases) {
        TTypedDate Typed;
        for (const QChar Char : QString(Case.Typed))
            Typed.Type(Char);
        EXPECT_EQ(Typed.Over({.Today = Day(Case.Today),
                              .Before = Day(Case.Before),
                              .LooksAhead = LooksAhead,
                              .PeriodStart = Day(Case.PeriodStart),
                              .Earliest = Day(Case.Earliest)}),
                  Day(Case.Meant))
            << Case.Typed << " over " << Case.Before << " on " << Case.Today << " since " << Case.PeriodStart;
    }
}

} // namespace

TEST(TypedDate, IsOfTheYearInWhichADayGoneByIsMeant)
{
    Check(false, {
                     {"04.01.2027", "04.01.2027", "31.12", "31.12.2026"},
                     {"04.01.2027", "04.01.2027", "01.10", "01.10.2026"},
                     {"15.06.2027", "15.06.2027", "31.12", "31.12.2026"}, // an invoice that comes late
                     {"15.06.2027", "15.06.2027", "30.09", "30.09.2027"}, // when debts fall due
                     {"28.12.2026", "28.12.2026", "31.01", "31.01.2026"},
                     {"28.12.2026", "28.12.2026", "30.2", "28.02.2026"},
                     // The year that stands there is another one on purpose.
                     {"28.12.2026", "05.03.2024", "31.12", "31.12.2024"},
                     {"28.12.2026", "10.01.2027", "15.11", "15.11.2027"},
                     {"20.01.2027", "05.03.2026", "10.01", "10.01.2026"},
                     // What was asked for last time isn't.
                     {"20.01.2027", "28.12.2026", "01.01", "01.01.2027"},
                     {"20.01.2027", "28.12.2026", "01.12", "01.12.2026"},
                     {"20.01.2027", "01.12.2026", "01.07", "01.07.2026"},
                     {"10.04.2027", "01.10.2026", "01.01", "01.01.2027"},
                     {"20.01.2027", "31.12.2026", "31.01", "31.01.2027", "01.01.2027"},
                     {"20.01.2027", "31.12.2026", "20.01", "20.01.2027", "28.12.2026"},
                     {"10.04.2027", "31.12.2026", "31.03", "31.03.2026", "01.01.2026"},
                     // A period ends after its start, but not when that is far ahead.
                     {"15.06.2027", "15.06.2027", "31.12", "31.12.2027", "01.01.2027"},
                     {"15.06.2027", "15.06.2027", "31.12", "31.12.2026", "01.10.2026"},
                     {"04.01.2027", "04.01.2027", "31.12", "31.12.2026", "01.12.2026"},
                     {"04.01.2027", "04.01.2027", "31.12", "31.12.2026", "01.01.2027"},
                 });
}

TEST(TypedDate, IsOfTheYearInWhichADayToComeIsMeant)
{
    Check(true, {
                    {"28.12.2026", "28.12.2026", "31.03", "31.03.2027"},
                    {"28.12.2026", "28.12.2026", "30.06", "30.06.2027"},
                    {"28.12.2026", "28.12.2026", "30.11", "30.11.2026"}, // what has just expired
                    {"02.01.2027", "02.01.2027", "31.12", "31.12.2027"},
                    {"15.06.2026", "15.06.2026", "31.12", "31.12.2026"},
                    {"15.06.2026", "31.12.2026", "31.01", "31.01.2027"},
                    {"28.12.2026", "01.12.2026", "15.01", "15.01.2027"}, // what began this month is put off
                    {"28.12.2026", "10.01.2027", "30.12", "30.12.2026"},
                    {"28.12.2026", "10.01.2027", "28.02", "28.02.2027"},
                    {"28.12.2026", "10.12.2027", "15.11", "15.11.2027"},
                    {"28.12.2026", "02.12.2027", "02.01", "02.01.2027"},
                    // The year that stands there is another one on purpose.
                    {"28.12.2026", "31.12.2029", "31.01", "31.01.2029"},
                    {"28.12.2026", "25.03.2026", "30.03", "30.03.2026"},
                    // What falls due in a period, and what is paid after a document's day.
                    {"28.12.2026", "01.12.2027", "31.12", "31.12.2026", "01.12.2026"},
                    {"28.12.2026", "01.12.2027", "15.01", "15.01.2027", "01.12.2026"},
                    {"28.12.2026", "01.10.2026", "15.01", "15.01.2027", "", "01.10.2026"},
                });
}

TEST(TypedDate, IsWholeAlsoBehindAClickIntoItsMonthOrYear)
{
    struct {
        int ClickedPart;
        const char* Typed;
        const char* Meant;
    } const Cases[] = {
        {1, "11", "29.11.2026"},
        {1, "11.25", "29.11.2025"},
        {1, "20.11", "20.11.2026"},
        {1, "20.11.2025", "20.11.2025"},
        {2, "2025", "29.12.2025"},
        {2, "20.11", "20.11.2026"},
        {2, "20.11.2025", "20.11.2025"},
        {1, "22122025", "22.12.2025"},
        {1, "281225", "28.12.2025"},
        {1, "2812", "28.12.2026"},
        {2, "20112025", "20.11.2025"},
        {2, "2206", ""},
        {2, "202", ""},
        {1, "11.202", ""},
        {1, "11.<2.12", "12.12.2026"}, // < erases
    };
    for (const auto& Case : Cases) {
        TTypedDate Typed(Case.ClickedPart);
        for (const QChar Char : QString(Case.Typed))
            Char == '<' ? Typed.Erase() : Typed.Type(Char);
        TDateField Field;
        Field.Today = Field.Before = Day("29.12.2026");
        Typed.End();
        EXPECT_EQ(Typed.Over(Field), Day(Case.Meant))
            << Case.Typed << " behind a click into part " << Case.ClickedPart;
    }
}

TEST(TypedDate, GetsItsYearAlsoWhereAPartOfItIsCorrected)
{
    for (const auto& [Mistyped, Part, Typed, Meant] : {std::tuple{"31.13", 1, "12", "31.12.2026"},
                                                       {"32.12", 0, "31", "31.12.2026"},
                                                       {"32.12.2027", 0, "31", "31.12.2027"},
                                                       {"31.12.2207", 0, "31.12", "31.12.2026"}}) {
        TDateField Field;
        Field.Today = Field.Before = Day("04.01.2027");
        TTypedDate Date;
        for (const QChar Char : QString(Mistyped))
            Date.Type(Char);
        Date = Date.Corrected(Part);
        for (const QChar Char : QString(Typed))
            Date.Type(Char);
        EXPECT_EQ(Date.Over(Field), Day(Meant)) << Mistyped;
    }
}
