// Rules for each line by itself: its quantities and prices,
// its place on this blank, and whether it suits the patient.

#include "Library/values/Rounding.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/nzok-prescriptions/model/PriceLimits.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

const Currency PriceTolerance = Currency::FromUnits(10);
const QDate AgeByDiagnosisFrom(2014, 4, 16);

bool IsWholePacks(const TCase& C)
{
    const int Pack = C.Article.QUANTITY_PER_PACK();
    return C.Line.PrescribedQuantity() % Pack == 0 && C.Line.GivenQuantity() % Pack == 0;
}

TBreach PriceAboveMaximum(const TCase& C)
{
    const bool HadMaximum = C.Day < CutoverDate20090601 || C.Day >= CutoverDate20121116;
    return If(HadMaximum && C.Article.HasFundMaxPrice() &&
                  C.Line.UnitSalePrice() - C.Article.MAX_PRICE() > PriceTolerance,
              {C.No, C.Article.MAX_PRICE()});
}

TBreach PatientPaysTooMuch(const TCase& C)
{
    const double Discount = C.Rp.Discount() / 100;
    const Currency Exact = C.Rp.DiscountMethod() == dmMathematical ? C.Line.PatientPrice() * (1 - Discount)
                                                                   : C.Line.PatientPrice() / (1 + Discount);
    const Currency Paid = RoundCurrencyTo2(rmHalfUp, RoundCurrencyTo3(rmHalfUp, Exact));
    const Currency Most = RoundCurrencyTo2(rmHalfUp, C.Article.MAX_PATIENT_PRICE() * C.Line.GivenQuantity() /
                                                         C.Line.AtomicFactor());
    return If(C.Day >= CutoverDate20121116 && C.Article.HasFundMaxPrice() && Paid - Most > PriceTolerance,
              {C.No});
}

bool AnyLineAbove(const TCase& C, const std::function<bool(const TArticle& Article)>& Test)
{
    return C.AnyLine([&](auto& Other) { return Other.Index() < C.Line.Index() && Test(Other.Article); });
}

TBreach SameTherapeuticGroupAbove(const TCase& C)
{
    const QString Group = C.Article.ATC_CODE().left(5);
    return If(!C.Options.SkipTherapeutistGroupCheck() && !Group.isEmpty() &&
                  AnyLineAbove(C, [&](auto& Other) { return Other.ATC_CODE().left(5) == Group; }),
              {C.No});
}

bool FitsTheBlank(const TCase& C)
{
    const TFundBlank Blank = C.Rp.PrescriptionTypeID();
    const TFundBlank Wanted{C.Article.PRESCRIPTION_TYPE_ID()};
    const int Group = C.Article.NZOK_GROUP();
    const bool FitsTheProtocol = Group == C.Rp.ProtocolTypeID();
    const bool IsForChronic = Wanted == fbChronic || Wanted == fbWhiteOrChronic;
    const bool IsForWhite = Wanted == fbWhite || IsForChronic;

    if (C.Article.IS_DRUG())
        return FitsTheProtocol && ((Blank == fbGreen && C.Article.DRUG_TYPE_ID() == GreenForm) ||
                                   (Blank == fbYellow && C.Article.DRUG_TYPE_ID() == YellowForm));
    if (!IsFromJune2009(C))
        return (Blank == fbOldProtocolA && (Wanted == Blank || Group == 4)) ||
               (Blank == fbOldProtocolB && (Wanted == Blank || Group == 2 || Group == 3)) ||
               (Blank == fbWhite && IsForWhite);
    if ((Wanted == fbYellow || Wanted == fbGreen) && Wanted != Blank)
        return false;
    return FitsTheProtocol && (Blank != fbWhite || IsForWhite) && (Blank != fbChronic || IsForChronic);
}

TDispensings SameArticleInLast(int Days, const TCase& C)
{
    return C.History.InLast(Days, [&](auto& Row) { return Row.ArticleID == C.Article.ID(); });
}

TBreach BoughtLately(const TCase& C)
{
    TDispensings Bought = SameArticleInLast(C.History.ChecksPeriod, C);
    std::ranges::stable_sort(Bought, {}, &TDispensed::PrescriptionDate);
    const int Days =
        C.Article.PRESCRIPTION_PERIOD() > 0 ? C.Article.PRESCRIPTION_PERIOD() : C.History.ChecksPeriod;
    return If(TotalQuantity(Bought) > 0,
              {TotalQuantity(Bought), C.No, Days, EachOnALine(PrescriptionTexts(Bought))});
}

// Broken when the patient gets more on one day than he may take in thirty.
TBreach DailyDoseExceeded(const TCase& C)
{
    const double Dose = C.Article.DAY_DOSE_ALLOWED();
    const int Taken = TotalQuantity(SameArticleInLast(0, C)) + C.Line.GivenQuantity();
    return If(C.Options.CHECK_DAILY_DOSE() && Dose > 0 && Taken > RoundByMode(rmHalfUp, Dose * 30, 100),
              {Taken, C.No, Dose});
}

// Ages are in years. An age of 0 is unknown, and a limit of 0 means no limit.
bool IsAgeOutside(const TCase& C, double Youngest, double Oldest)
{
    const double Age = C.Rp.Customer.GetPatientAge();
    return Age > 0 && (Age < Youngest || (Oldest > 0 && Age > Oldest));
}

TBreach AgeOutsideForDiagnosis(const TCase& C)
{
    if (C.Day < AgeByDiagnosisFrom)
        return {};
    const auto Limits = OpenQuery("SELECT MKB, MIN_AGE, MAX_AGE FROM SP_GET_DRUG_DIS_AGE_HIST(:DAY, :CODE)",
                                  {{"DAY", C.Day}, {"CODE", C.Code()}});
    const auto Years = [&](int Field) {
        return RoundByMode(rmHalfUp, Limits->Field(Field).AsInteger() / 12.0, 100);
    };
    for (; !Limits->IsEof(); Limits->Next())
        if (SameCode(Limits->Field(0).AsString(), C.Line.MKB()) && IsAgeOutside(C, Years(1), Years(2)))
            return If(true, {C.Code(), C.Line.MKB(), Years(1), Years(2)});
    return {};
}

} // namespace

TFundChapter LineByLine()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A quantity is prescribed",
            .When = [](const TCase& C) { return If(C.Line.PrescribedQuantity() == 0, {C.No}); },
            .Then =
                Stop("PrescribedQuantity",
                     "Не е въведено предписано количество за лекарство %u.\r\n"
                     "Ако желаете да откажете продажбата на това лекарство можете да го изтриете, в противен "
                     "случай въведете количество."),
        },
        {
            .Name = "A quantity is given",
            .When = [](const TCase& C) { return If(C.Line.GivenQuantity() == 0, {C.No}); },
            .Then =
                Stop("GivenQuantity",
                     "Не е отпуснато количество за лекарство %u.\r\n"
                     "Ако желаете да откажете продажбата на това лекарство можете да го изтриете, в противен "
                     "случай отпуснете количество."),
        },
        {
            .Name = "The days of treatment are named",
            .When =
                [](const TCase& C) {
                    return If(IsFromJune2009(C) && C.Line.ItemPeriod() <= 0 &&
                                  !C.Options.NZOKIgnoreZeroItemPeriod(),
                              {C.No});
                },
            .Then = Stop("ItemPeriod", "Не въведохте брой дни, за които е изписано лекарство %u!"),
            .OnStaying = [](const TCase& C) { C.Line.SetItemPeriod(0); },
        },
        {
            .Name = "The fund says how much a pack holds",
            .When =
                [](const TCase& C) {
                    return If(!C.Article.IS_DIVISIBLE() && C.Article.QUANTITY_PER_PACK() == 0, {C.Code()});
                },
            .Then =
                Stop("PrescribedQuantity", "Данните за количество в опаковка за стоката %s са невалидни!\r\n"
                                           "Проверете актуализационните данни!"),
        },
        {
            .Name = "Packs are given whole",
            .When =
                [](const TCase& C) {
                    return If(!C.Article.IS_DIVISIBLE() && !IsWholePacks(C),
                              {C.No, C.Article.CYR_NAME(), C.Article.QUANTITY_PER_PACK()});
                },
            .Then = Stay("PrescribedQuantity",
                         "Въведеното предписано или отпуснато количество за лекарство %u: %s\r\n"
                         "не е кратно на количеството в опаковка %u спуснато от НЗОК.\r\n"
                         "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "The price is within the fund's maximum",
            .When = PriceAboveMaximum,
            .Then = Stay("UnitSalePrice",
                         "Цената за лекарство %u надхвърля максималната цена по НЗОК. Рецептата може да бъде "
                         "сторнирана от вашия РЗОК.\r\n"
                         "Макс. цена: %.2f\r\n\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "The patient's share is within the fund's maximum",
            .When = PatientPaysTooMuch,
            .Then = Stay(
                "UnitSalePrice",
                "Доплащането от ЗЗОЛ за лекарство %u надхвърля максималната стойност за доплащане според "
                "НЗОК. Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "A medicine stands once",
            .When =
                [](const TCase& C) {
                    return If(AnyLineAbove(C, [&](auto& Other) { return Other.ID() == C.Article.ID(); }),
                              {C.No});
                },
            .Then = Stop("NZOK_CODE",
                         "Лекарство %u е вече изписано. В една и съща рецепта не може да се изписват еднакви "
                         "лекарства."),
        },
        {
            .Name = "A therapeutic group stands once",
            .When = SameTherapeuticGroupAbove,
            .Then = Stay(
                "NZOK_CODE",
                "В рецептата вече е въведено друго лекарство от същата химико-терапевтична група като "
                "лекарство %u.\r\n"
                "Това не се позволява от НЗОК. Има изключения от това правило (напр. глюкомери и тестленти "
                "могат да се изписват в една рецепта). За повече информация се обърнете към вашия "
                "РЗОК.\r\n\r\n"
                "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "Some medicines stand alone",
            .When =
                [](const TCase& C) {
                    return If(C.Article.IS_STANDALONE() && C.Rp.Items().size() > 1,
                              {C.No, C.Article.ANAME()});
                },
            .Then =
                Stay("NZOK_CODE",
                     "Лекарство %u: %s\r\n"
                     "трябва да се изписва на самостоятелна рецепта съгласно изискванията на НЗОК.\r\n\r\n"
                     "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "Of some only a limited dose is paid",
            .When =
                [](const TCase& C) {
                    return If(C.Article.IS_CONTROLLED_DOSE(), {C.No, C.Article.ANAME()});
                },
            .Then = Stay("NZOK_CODE",
                         "Внимание: НЗОК заплаща при специални условия ограничена доза за лекаство: %u\r\n"
                         "%s\r\n"
                         "За повече информация погледнете Izmenenie_PLS-NZOK_ 01_07_2012-1.xls.\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "The medicine belongs on this kind of blank",
            .When = [](const TCase& C) { return If(!FitsTheBlank(C), {C.No}); },
            .Then =
                Stop("NZOK_CODE",
                     "Лекарство %u не може да бъде изписвано на такъв тип рецепта. Подобно изписване ще бъде "
                     "сторнирано от РЗОК.\r\n\r\nПроверете типа на рецептата и вида на протокола."),
        },
        {
            .Name = "The patient has not had it lately",
            .When = BoughtLately,
            .Then = Stay(
                "NZOK_CODE",
                "Този пациент вече има закупени %u табл./амп. от лекарство %u през последните %u дни.\r\n\r\n"
                "Желаете ли да останете в рецептата (и евентуално да изтриете този продукт)?\r\n\r\n"
                "%s"),
        },
        {
            .Name = "The daily dose is kept",
            .When = DailyDoseExceeded,
            .Then = Stay(
                "PrescribedQuantity",
                "Този пациент вече има закупени %u табл./амп. от лекарство %u за деня. С тази рецепта се "
                "надхвърля допустимата дневна доза от %f табл./амп., което е позволено само ако срещу "
                "превишената дози има подпис на лекаря.\r\n"
                "ПРОВЕРЕТЕ ДАЛИ ИМА ПОДПИС НА ЛЕКАРЯ!\r\n\r\n"
                "Желаете ли да останете в рецептата (и евентуално да изтриете това лекарство)?"),
        },
        {
            .Name = "Medicines against infections are given within ten days",
            .When =
                [](const TCase& C) {
                    return If(C.Code().startsWith("JF") &&
                                  TFundBlank(C.Article.PRESCRIPTION_TYPE_ID()) == fbWhite &&
                                  C.Rp.PrescriptionDate().daysTo(C.Day) > 10,
                              {C.Code()});
                },
            .Then =
                GoOn("NZOK_CODE",
                     "Изписването на %s след повече от 10 дни от дата на издаване на рецептата ще доведе до "
                     "нейното сторниране!\r\n"
                     "Желаете ли да продължите?"),
        },
        {
            .Name = "Until April 2014: the patient's age suits the medicine",
            .When =
                [](const TCase& C) {
                    return If(C.Day < AgeByDiagnosisFrom &&
                                  IsAgeOutside(C, C.Article.MIN_AGE(), C.Article.MAX_AGE()),
                              {C.Code()});
                },
            .Then = Warn(
                "NZOK_CODE",
                "Възрастта на пациента е извън рамките на позволения от НЗОК интервал за лекарство %s!\r\n"
                "Желаете ли да продължите?"),
        },
        {
            .Name = "The patient's age suits the medicine for this diagnosis",
            .When = AgeOutsideForDiagnosis,
            .Then = Warn(
                "NZOK_CODE",
                "Възрастта на пациента е извън рамките на позволения от НЗОК интервал за лекарство %s по "
                "МКБ %s \r\n"
                "(%.2f - %.2f години)!\r\n"
                "Желаете ли да продължите?"),
        },
    };
    return {.Scope = TFundChapter::EachLine, .Rules = Rules};
}
