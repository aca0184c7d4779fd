// Rules that limit what the patient may get by what he has had already.

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

constexpr int MostMedicinesForDiagnosis = 3;

TBreach TooManyMedicinesInHalfMonth(const TCase& C)
{
    QSet<int> Articles;
    for (const TDispensed& Row : C.History.InHalfMonth([&](auto& Each) { return Each.MKB == C.Line.MKB(); }))
        Articles << Row.ArticleID;
    for (const TPrescriptionItem* Line : C.Lines([&](auto& Each) { return Each.MKB() == C.Line.MKB(); }))
        Articles << Line->Article.ID();
    return If(Articles.size() > MostMedicinesForDiagnosis, {C.Line.MKB()});
}

// Broken when the patient has had too many medicines for a diagnosis. A medicine counts again on each
// prescription. For several lines with the same diagnosis only the first one is checked.
TBreach EnoughMedicinesLately(const TCase& C)
{
    const QString& MKB = C.Line.MKB();
    if (MKB.isEmpty() || C.Lines([&](auto& Line) { return SameCode(Line.MKB(), MKB); }).value(0) != &C.Line)
        return {};
    TDispensings Had = C.History.Lately([&](auto& Row) { return Row.MKB == MKB; });
    std::ranges::stable_sort(Had, {}, [](const TDispensed& Row) {
        return std::pair(Row.PrescriptionNo, Row.PrescriptionDate.toJulianDay());
    });
    QSet<std::pair<int, int>> Medicines;
    for (const TDispensed& Row : Had)
        Medicines.insert({Row.SaleID, Row.ArticleID});
    return If(Medicines.size() >= MostMedicinesForDiagnosis,
              {MKB, C.History.ChecksPeriod, EachOnALine(PrescriptionTexts(Had))});
}

TBreach SubstanceUnderSeveralDiagnoses(const TCase& C)
{
    for (const TPrescriptionItem* Line : C.Rp.Items()) {
        const QString& ATC = Line->Article.ATC_CODE();
        QStringList Diagnoses;
        for (const TDispensed& Row : C.History.InHalfMonth([&](auto& Each) { return Each.ATCCode == ATC; }))
            Diagnoses << Row.MKB;
        Diagnoses << DiagnosesOf(C.Lines([&](auto& Each) { return SameCode(Each.Article.ATC_CODE(), ATC); }));
        Diagnoses.removeDuplicates();
        if (!ATC.isEmpty() && Diagnoses.size() > 1)
            return If(true, {ATC, Diagnoses.join(',')});
    }
    return {};
}

TBreach BothKindsOfDiabetes(const TCase& C)
{
    const auto KindOf = [](const QString& MKB) { return MKB.left(3).toUpper(); };
    const auto Diabetes =
        C.Lines([&](auto& Line) { return KindOf(Line.MKB()) == "E10" || KindOf(Line.MKB()) == "E11"; });
    if (Diabetes.isEmpty())
        return {};
    const QString Other = KindOf(Diabetes.first()->MKB()) == "E10" ? "E11" : "E10";

    QStringList Found;
    const auto Add = [&](int No, const QDateTime& Sold, const QString& MKB, const QString& Code) {
        Found << Format("Рецепта N: %d\tДата: %s\tМКБ: %s\tНЗОК код: %s\t",
                        {No, DayText(Sold.date()), MKB, Code});
    };
    const QDate Last = C.History.HalfMonthEnd;
    if (C.AnyLine([&](auto& Line) { return KindOf(Line.MKB()) == Other; }))
        for (const TPrescriptionItem* Line : Diabetes)
            Add(C.Rp.PrescriptionNo(), C.Rp.SaleDate(), Line->MKB(), Line->Article.NZOK_CODE());
    else
        for (const TDispensed& Row : C.History.Between(Last.addDays(-C.History.ChecksPeriod), Last,
                                                       [&](auto& Each) { return KindOf(Each.MKB) == Other; }))
            Add(Row.PrescriptionNo, Row.SaleDate, Row.MKB, Row.NZOKCode);
    Found.removeDuplicates();
    return If(!Found.isEmpty(), {Other, EachOnALine(Found)});
}

TBreach SameSubstanceHere(const TCase& C)
{
    const QString& ATC = C.Article.ATC_CODE();
    const auto Others =
        C.Lines([&](auto& Line) { return &Line != &C.Line && SameCode(Line.Article.ATC_CODE(), ATC); });
    return If(!Others.isEmpty(), {C.Code(), EachOnALine(CodesOf(Others)), ATC});
}

TBreach SameSubstanceLately(const TCase& C)
{
    const QDateTime Sold = C.Rp.SaleDate(), From = Sold.addDays(-C.History.ChecksPeriod);
    const auto IsItsLike = [&](const TDispensed& Row) {
        return Row.ATCCode == C.Article.ATC_CODE() && Row.NZOKCode != C.Code() && Row.SaleDate >= From &&
               Row.SaleDate <= Sold;
    };
    QStringList Found;
    for (const TDispensed& Row : C.History.Lately(IsItsLike))
        Found << Format("Рецепта N: %d\tДата: %s\tНЗОК код: %s\t",
                        {Row.PrescriptionNo, DayText(Row.SaleDate.date()), Row.NZOKCode});
    Found.removeDuplicates();
    return If(!Found.isEmpty(), {EachOnALine(Found), C.Article.ATC_CODE(), C.Code()});
}

// Names for each medicine the latest prescription whose days of treatment aren't over.
TBreach UnexpiredItemPeriods(const TCase& C)
{
    QStringList Table;
    for (const TPrescriptionItem* Line : C.Rp.Items()) {
        const QVariantList Row = GetQueryValue(R"(
            SELECT FIRST 1 P.PRESCRIPTION_NO, S.SALE_DATE, T.NAME, PRI.PERIOD
            FROM SALE S
            LEFT JOIN N18_SALE NS ON NS.ID = S.ID
            JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID AND SI.ARTICLE_ID + 0 = :ARTICLE
            JOIN PRESCRIPTION_ITEM PRI ON PRI.ID = SI.ID
            JOIN PRESCRIPTION P ON P.ID = S.ID
            JOIN N_PRESCRIPTION_TYPE T ON T.ID = P.PRESCRIPTION_TYPE_ID
            WHERE S.CUSTOMER_ID = :PATIENT AND S.SALE_DATE < :SOLD AND S.ID <> :SALE
              AND NS.IS_STORNED IS DISTINCT FROM 'T' AND CAST(S.SALE_DATE AS DATE) + PRI.PERIOD > :DAY
            ORDER BY S.SALE_DATE DESC)",
                                               {{"ARTICLE", Line->Article.ID()},
                                                {"PATIENT", C.Rp.Customer.ID()},
                                                {"SOLD", C.Rp.SaleDate()},
                                                {"SALE", C.Rp.ID()},
                                                {"DAY", C.Day}})
                                     .toList();
        if (!Row.isEmpty())
            Table << Format("%-12d/ %-13s/ %-12s/ %-12s/ %-12d/ %s",
                            {Row[0], DayText(Row[1].toDate()), Row[2], Line->Article.NZOK_CODE(), Row[3],
                             DayText(Row[1].toDate().addDays(Row[3].toInt()))});
    }
    const QString Rule(130, '-');
    const QString Titles = "Rp.No   /  Дата отп.   /        Тип        / НЗОК код / Период / Предписано до";
    return If(!Table.isEmpty(), {EachOnALine(QStringList{Titles, Rule} << Table << Rule)});
}

} // namespace

TFundChapter MedicinesInHalfMonth()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Three different medicines for a diagnosis in a half-month",
            .When = TooManyMedicinesInHalfMonth,
            .Then = Stay("NZOK_CODE",
                         "Броят на различните лекарства, които сте продали на този пациент за МКБ %s през "
                         "настоящият период надхвърли 3. Това не се позволява от НЗОК. За повече информация "
                         "ползвайте справката с бутон F2.\r\n\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Scope = TFundChapter::EachLine, .Rules = Rules};
}

TFundChapter MedicinesLately()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "He has not had three medicines for the diagnosis lately",
            .When = EnoughMedicinesLately,
            .Then =
                GoOn("NZOK_CODE",
                     "Този пациент вече има 3 изписани лекарства с МКБ %s в рамките на последните %u дни!\r\n"
                     "Възможно е рецептата Ви да бъде сторнирана!\r\n"
                     "Желаете ли да продължите?\r\n"
                     "%s"),
        },
    };
    return {.Scope = TFundChapter::EachLine,
            .Applies = [](const TCase& C) { return C.Rp.IsNew(); },
            .Rules = Rules};
}

TFundChapter ProtocolLately()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "He has had no prescription of the old protocol type lately",
            .When =
                [](const TCase& C) {
                    const auto IsSuch = [](auto& Row) { return Row.PrescriptionTypeID == fbOldProtocolB; };
                    return If(!C.History.Lately(IsSuch).isEmpty(), {C.History.ChecksPeriod});
                },
            .Then = GoOn(
                "NZOK_CODE",
                "Този пациент вече има изписани лекарства по протокол НЗОК/РЗОК в рамките на последните %u "
                "дни!\r\n"
                "Възможно е рецептата Ви да бъде сторнирана!\r\n"
                "Желаете ли да продължите?"),
        },
    };
    return {.Applies = [](const TCase& C) { return C.Rp.IsNew(); }, .Rules = Rules};
}

TFundChapter SubstanceUnderOneDiagnosis()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A substance is given for one diagnosis in a half-month",
            .When = SubstanceUnderSeveralDiagnoses,
            .Then = Stay(
                "NZOK_CODE",
                "Забранено е отпускането на лекарства с един ATC-код по различни МКБ-та за един период на "
                "пациент!\r\n"
                "Възможно е рецептата да бъде сторнирана. Желаете ли да останете в рецептата и да "
                "коригирате данните?\r\n"
                "АТЦ код: %s, МКБ-та: %s!"),
        },
    };
    return {.Rules = Rules};
}

TFundChapter KindOfDiabetes()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A patient has one kind of diabetes",
            .When = BothKindsOfDiabetes,
            .Then = Stay(
                "NZOK_CODE",
                "На един пациент не могат да бъдат отпускани лекарствени продукти и медицински изделия "
                "едновременно \r\n"
                "по МКБ Е10 и Е11.\r\n"
                "В програмата съществува информация за отпуснати продукти по МКБ %s в следните рецепти: \r\n"
                "%s\r\n"
                "Желаете ли да останете и да коригирате данните?"),
        },
    };
    return {.Rules = Rules};
}

TFundChapter SameSubstance()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A substance stands once on the blank",
            .When = SameSubstanceHere,
            .Then = Stay("NZOK_CODE",
                         "Продуктите: \r\n"
                         "%s\r\n"
                         "%s\r\n"
                         "имат един и същи АТЦ код: %s .Рецептата може да бъде сторнирана от вашия РЗОК!\r\n"
                         "Желаете ли да останете в нея и да коригирате данните?"),
        },
        {
            .Name = "He has not had the substance lately as another product",
            .When = SameSubstanceLately,
            .Then = Stay("NZOK_CODE", "В следните рецепти: \r\n"
                                      "%s\r\n"
                                      "са открити продукти със АТЦ код %s като този на %s.\r\n"
                                      "Рецептата може да бъде сторнирана от вашия РЗОК!\r\n"
                                      "Желаете ли да останете в нея и да коригирате данните?"),
        },
    };
    return {.Scope = TFundChapter::EachLine,
            .Applies =
                [](const TCase& C) {
                    return C.Options.CheckNZOKSameATCForPatient() && !C.Article.ATC_CODE().isEmpty();
                },
            .Rules = Rules};
}

TFundChapter UnexpiredPeriods()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "What he got last time is used up",
            .When = UnexpiredItemPeriods,
            .Then = Stay("NZOK_CODE",
                         "ВНИМАНИЕ!!!\r\n"
                         "В базата данни съществува информация за отпуснати позиции по предишни рецепти \r\n"
                         "на пациента, за които периодът на предписване още не е изтекъл: \r\n\r\n"
                         "%s\r\n"
                         "Рецептата може да бъде СТОРНИРАНА от вашия РЗОК.\r\n"
                         "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
    };
    return {.Applies =
                [](const TCase&) { return AppOptions->AdvancedOptions()->ExtPrescriptionItemPeriodCheck(); },
            .Rules = Rules};
}
