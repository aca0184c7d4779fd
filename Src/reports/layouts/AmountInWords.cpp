#include "Src/reports/layouts/AmountInWords.h"

#include "Platform/values/Errors.h"

#include <limits>

namespace {

struct TGroupWord {
    qint64 Divisor;
    const char *One, *Few, *Many;
    bool Masculine;
};
constexpr TGroupWord Groups[] = {
    {1'000'000'000, "МИЛИАРД", "МИЛИАРДА", "МИЛИАРДА", true},
    {1'000'000, "МИЛИОН", "МИЛИОНА", "МИЛИОНА", true},
    {1'000, "ХИЛЯДА", "ХИЛЯДИ", "ХИЛЯДИ", false},
    {100, "СТО", "СТА", "СТОТИН", false},
};
constexpr int LastDigits = 4, Hundreds = 3;

QString Unit(qint64 Unit, bool Masculine)
{
    static const char* const Units[] = {"НУЛА", "ЕДИН", "ДВА",   "ТРИ",  "ЧЕТИРИ",
                                        "ПЕТ",  "ШЕСТ", "СЕДЕМ", "ОСЕМ", "ДЕВЕТ"};
    return !Masculine && Unit == 1 ? "ЕДНА" : !Masculine && Unit == 2 ? "ДВЕ" : Units[Unit];
}

QString TwoDigits(qint64 Number, int StartLevel, bool Masculine)
{
    const qint64 Tens = Number / 10, Units = Number % 10;
    if (Tens == 0)
        return Unit(Units, Masculine || (Units == 1 && StartLevel == LastDigits));
    if (Tens == 1)
        return Units == 0 ? "ДЕСЕТ" : Units == 1 ? "ЕДИНАДЕСЕТ" : Unit(Units, true) + "НАДЕСЕТ";
    return Unit(Tens, true) + "ДЕСЕТ" + (Units > 0 ? " И " + Unit(Units, Masculine) : QString());
}

} // namespace

QString NumberToWords(qint64 Number, int StartLevel, bool Masculine)
{
    if (Number == 0)
        return {};
    int Level = StartLevel;
    while (Level < LastDigits && Number < Groups[Level].Divisor)
        ++Level;
    if (Level == LastDigits)
        return TwoDigits(Number, StartLevel, Masculine);

    const TGroupWord& Group = Groups[Level];
    const qint64 Count = Number / Group.Divisor, Rest = Number % Group.Divisor;
    QString Words;
    if (Count > 1)
        Words = NumberToWords(Count, Level, Group.Masculine) + (Level < Hundreds ? " " : "");
    else if (Group.Masculine)
        Words = "ЕДИН ";
    Words += Count == 1 ? Group.One : Count <= 3 ? Group.Few : Group.Many;
    if (Rest > 0)
        Words += (Rest < 20 || Rest % 10 == 0 ? " И " : " ") + NumberToWords(Rest, Level + 1, Masculine);
    return Words;
}

QString AmountInWords(Currency Amount)
{
    constexpr qint64 Hundredth = 100; // units of Currency in a stotinka
    const qint64 Units = qAbs(Amount.Units());
    qint64 Stotinki = Units / Hundredth;
    const qint64 Rest = Units % Hundredth;
    Stotinki += Rest > Hundredth / 2 || (Rest == Hundredth / 2 && Stotinki % 2 != 0);
    const qint64 Leva = Stotinki / 100;
    Stotinki %= 100;
    if (Leva > std::numeric_limits<qint32>::max())
        throw EError("Сумата е твърде голяма, за да се изпише с думи.");

    QString Words = Amount < Currency() ? "МИНУС " : "";
    Words += Leva == 0 ? "НУЛА" : NumberToWords(Leva, 0, true);
    Words += Leva == 1 ? " ЛЕВ" : " ЛЕВА";
    if (Stotinki > 0)
        Words += " И " + NumberToWords(Stotinki, 0, false) + (Stotinki == 1 ? " СТОТИНКА" : " СТОТИНКИ");
    return Words;
}
