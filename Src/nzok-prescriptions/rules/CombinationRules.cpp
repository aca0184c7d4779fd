// Medicines that a patient may not get together, on one blank or on two within a few weeks.

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

// The two sulfonylureas that can't be combined with any other.
bool IsExclusive(const QString& Code)
{
    return Code == "AF373" || Code == "AF374";
}

QList<TPrescriptionItem*> ExclusiveLines(const TCase& C)
{
    return C.Lines([](auto& Line) { return IsExclusive(Line.Article.NZOK_CODE()); });
}

QList<TPrescriptionItem*> OtherSulfonylureaLines(const TCase& C)
{
    return C.Lines([](auto& Line) {
        return !IsExclusive(Line.Article.NZOK_CODE()) && IsInNHIFSUGroup(Line.Article.NZOK_CODE());
    });
}

// Broken when the patient has had such a code in the days that
// this rule looks back. These lines are then to be corrected.
TBreach IfHadSulfonylurea(const QList<TPrescriptionItem*>& Lines, const TCase& C,
                          const std::function<bool(const QString& Code)>& IsSuch)
{
    if (Lines.isEmpty())
        return {};
    const int Days = C.Options.SulfanylUreaProductsCheckPeriod();
    QStringList Had;
    for (const TDispensed& Row : C.History.InLast(Days, [&](auto& Each) { return IsSuch(Each.NZOKCode); }))
        Had << "НЗОК код: " + Row.NZOKCode + '\t' + PrescriptionTexts({Row}).first();
    Had.removeDuplicates();
    return Had.isEmpty() ? TBreach() : IfAny(Lines, {EachOnALine(Had), Days});
}

TBreach ExclusiveWithAnother(const TCase& C)
{
    if (ExclusiveLines(C).size() != 1)
        return {};
    const auto Others = OtherSulfonylureaLines(C);
    return IfAny(Others, {EachOnALine(CodesOf(Others))});
}

TBreach ExclusiveAfterAnother(const TCase& C)
{
    const auto Exclusive = ExclusiveLines(C);
    if (Exclusive.size() != 1)
        return {};
    return IfHadSulfonylurea(Exclusive, C, [&](const QString& Code) {
        return Code != CodesOf(Exclusive).first() && (IsExclusive(Code) || IsInNHIFSUGroup(Code));
    });
}

// Finds a forbidden combination. The groups on its two sides are the first five characters of ATC codes.
TBreach COPDConflict(const TCase& C, const QString& GroupA, const QStringList& GroupsB)
{
    const QString COPD = "J44.8";
    bool HasA = false, HasB = false;
    const auto Counts = [&](const QString& ATC, const QString& Code) {
        const QString Group = ATC.left(5);
        const bool IsB =
            GroupsB.contains(Group) &&
            !(Group == "R03AC" &&
              QueryHasRows("SELECT ID FROM LABA_EXCEPTION WHERE NZOK_CODE = :CODE", {{"CODE", Code}}));
        HasA |= Group == GroupA;
        HasB |= IsB;
        return IsB || Group == GroupA;
    };

    QStringList Positions;
    for (const TPrescriptionItem* Line : C.Rp.Items())
        if (const TArticle& Given = Line->Article;
            Line->MKB() == COPD && Counts(Given.ATC_CODE(), Given.NZOK_CODE()))
            Positions << Format("%s / %s / %s - текуща рецепта",
                                {Given.NZOK_CODE(), Given.ATC_CODE(), Given.CYR_NAME()});

    if (HasA != HasB) {
        const QStringList Missing = HasA ? GroupsB : QStringList{GroupA};
        for (const TDispensed& Row : C.History.Lately(
                 [&](auto& Each) { return Each.MKB == COPD && Missing.contains(Each.ATCCode.left(5)); })) {
            Counts(Row.ATCCode, Row.NZOKCode);
            Positions << Format(
                "%s / %s / %s - Rp.No: %d / дата: %s ",
                {Row.NZOKCode, Row.ATCCode, Row.Name, Row.PrescriptionNo, DayText(Row.SaleDate.date())});
        }
    }
    Positions.removeDuplicates();
    return If(HasA && HasB, {EachOnALine(Positions)});
}

} // namespace

TFundChapter Sulfonylureas()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "AF373 and AF374 do not stand together",
            .When =
                [](const TCase& C) {
                    return ExclusiveLines(C).size() > 1 ? IfAny(ExclusiveLines(C)) : TBreach();
                },
            .Then = Stay("NZOK_CODE",
                         "Не се позволява едновременното изписване на AF373 и AF374 на една рецепта!\r\n"
                         "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "Neither stands with another sulfonylurea",
            .When = ExclusiveWithAnother,
            .Then =
                Stay("NZOK_CODE",
                     "Следните позиции: \r\n\r\n"
                     "%s\r\n"
                     "са сулфанилурейни продукти.\r\n\r\n"
                     "Продукти с кодове AF373 и AF374 не се комбинират с други сулфанилурейни продукти.\r\n"
                     "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                     "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "Neither follows another sulfonylurea",
            .When = ExclusiveAfterAnother,
            .Then =
                Stay("NZOK_CODE",
                     "Следните сулфанилурейни продукти: \r\n\r\n"
                     "%sса изписани на пациента за последните %d дни.\r\n"
                     "Продукти с кодове AF373 и AF374 не се комбинират с други сулфанилурейни продукти.\r\n"
                     "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                     "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "No other sulfonylurea follows them",
            .When =
                [](const TCase& C) {
                    return ExclusiveLines(C).isEmpty()
                               ? IfHadSulfonylurea(OtherSulfonylureaLines(C), C, IsExclusive)
                               : TBreach();
                },
            .Then =
                Stay("NZOK_CODE",
                     "Открити са следните рецепти с продукти AF373 и/или AF374: \r\n"
                     "%sизписани на пациента за последните %d дни.\r\n"
                     "Продукти с кодове AF373 и AF374 не се комбинират с други сулфанилурейни продукти.\r\n"
                     "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                     "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Applies = [](const TCase& C) { return C.Options.CheckSulfanylUreaProductsNZOKPrescr(); },
            .Rules = Rules};
}

TFundChapter COPDCombinations()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "For COPD, R03AK goes with none of R03AC, R03BA and R03AL",
            .When =
                [](const TCase& C) {
                    return COPDConflict(C, "R03AK", {"R03AC", "R03BA", "R03AL"});
                },
            .Then = Stay(
                "NZOK_CODE",
                "Пациенти с ХОББ (МКБ код - J44.8), получаващи лекарствени продукти от химико терапевтична "
                "подгрупа \r\n"
                "R03AK не могат да получават едновременно лекарствени продукти от химико терапевтични "
                "подгрупи \r\n"
                "R03AC, R03BA или R03AL.\r\n"
                "Следните позиции при този пациент са проблемни: \r\n\r\n"
                "%s\r\n"
                "Рецептата може да бъде СТОРНИРАНА от вашия РЗОК.\r\n"
                "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
        {
            .Name = "For COPD, LAMA + LABA goes with no LAMA",
            .When = [](const TCase& C) { return COPDConflict(C, "R03AL", {"R03BB"}); },
            .Then = Stay(
                "NZOK_CODE",
                "Не се допуска ЗОЛ с ХОББ (МКБ код - J44.8) да получават в комбинация следната лекарствена "
                "терапия: \r\n"
                "Група \"LAMA + LABA\" и Група \"LAMA\" \r\n\r\n"
                "\"LAMA + LABA\" - дългодействащи мускаринови антагонисти /бета 2 агонист с продължително "
                "действие (R03AL) \r\n"
                "\"LAMA\" - дългодействащи мускаринови антагонисти (R03BB) \r\n\r\n"
                "Следните позиции при този пациент са проблемни: \r\n\r\n"
                "%s\r\n"
                "Рецептата може да бъде СТОРНИРАНА от вашия РЗОК.\r\n"
                "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
        {
            .Name = "For COPD, LAMA + LABA goes with no LABA",
            .When = [](const TCase& C) { return COPDConflict(C, "R03AL", {"R03AC"}); },
            .Then = Stay(
                "NZOK_CODE",
                "Не се допуска ЗОЛ с ХОББ (МКБ код - J44.8) да получават в комбинация следната лекарствена "
                "терапия: \r\n"
                "Група \"LAMA + LABA\" и Група \"LABA\" \r\n\r\n"
                "\"LAMA + LABA\" - дългодействащи мускаринови антагонисти /бета 2 агонист с продължително "
                "действие (R03AL) \r\n"
                "\"LABA\" - бета 2 агонист с продължително действие (R03AC) \r\n\r\n"
                "Следните позиции при този пациент са проблемни: \r\n\r\n"
                "%s\r\n"
                "Рецептата може да бъде СТОРНИРАНА от вашия РЗОК.\r\n"
                "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
    };
    return {.Rules = Rules};
}
