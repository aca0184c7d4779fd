// Rules for the blank as a whole: what may stand on it together, when its parts are due, and that it is
// served only once.

#include "Src/core/CutoverDates.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

bool IsAfterJune2009(const TCase& C)
{
    return C.Rp.SaleDate() > CutoverDate20090601.startOfDay();
}

bool Mixes(const TCase& C, const TCase::TLineTest& Test)
{
    const qsizetype Such = C.Lines(Test).size();
    return Such > 0 && Such < C.Rp.Items().size();
}

bool MixesProductGroups(const TCase& C)
{
    int Groups = 0;
    for (const TProductGroup Group : {pgMedicines, pgDevices, pgFoods})
        Groups += C.AnyLine([&](auto& Line) { return Line.Article.PRODUCT_GROUP_ID() == Group; });
    return Groups > 1;
}

TBreach DiagnosisOutsidePartA(const TCase& C)
{
    const QString No = C.Rp.AmbSheetPrescrNo().trimmed();
    if (C.Rp.PrescriptionTypeID() != fbChronic || C.Rp.PartID() <= 1 || No.isEmpty() || No == "0")
        return {};
    const auto PartA = OpenQuery(R"(
        SELECT DISTINCT PRI.MKB, P.PRESCRIPTION_NO
        FROM SALE S
        LEFT JOIN N18_SALE NS ON NS.ID = S.ID
        JOIN PRESCRIPTION P ON P.ID = S.ID
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN PRESCRIPTION_ITEM PRI ON PRI.ID = SI.ID
        WHERE S.CUSTOMER_ID = :PATIENT AND S.SALE_DATE >= CAST(:WRITTEN AS DATE) AND NS.IS_STORNED IS DISTINCT FROM 'T'
          AND P.PRESCRIPTION_TYPE_ID = 6 AND P.PART_ID = 1
          AND P.DOCTOR_ID = :DOCTOR AND P.PRESCRIPTION_DATE = :WRITTEN AND P.AMB_SHEET_PRESCR_NO = :SHEET_PRESCR_NO)",
                                 {{"PATIENT", C.Rp.Customer.ID()},
                                  {"DOCTOR", C.Rp.Doctor.ID()},
                                  {"WRITTEN", C.Rp.PrescriptionDate()},
                                  {"SHEET_PRESCR_NO", C.Rp.AmbSheetPrescrNo()}});
    if (PartA->IsEmpty())
        return {};
    const int PartANo = PartA->Field(1).AsInteger();
    QStringList Diagnoses;
    AddFieldLinesToStrings(*PartA, "MKB", Diagnoses, true);
    const auto IsNew = [&](auto& Line) {
        return !Line.MKB().isEmpty() && !Diagnoses.contains(Line.MKB(), Qt::CaseInsensitive);
    };
    return If(C.AnyLine(IsNew), {DayText(C.Rp.PrescriptionDate()), PartANo, Diagnoses.join(',')});
}

bool FollowsAnotherPart(const TPrescription& Rp)
{
    return Rp.PartID() > 1 && Rp.DispDatePrevPart().isValid();
}

// Broken before the first day on which the part may be given.
TBreach PartTooEarly(const TCase& C)
{
    const TAppGeneralOptions& Days = C.Options;
    const int Part = C.Rp.PartID();
    if (C.Rp.SIndex() > 0 || Part < 2 || IsPartDispenseDateValid(Part, 0, C.Rp.PrescriptionDate(), C.Day))
        return {};
    if (Part == 2)
        return If(true,
                  {"B", Days.NZOKPrescriptionPeriod5APartA() - Days.ChronicPrescrPartBStartPeriodDiff() + 15,
                   Days.NZOKPrescriptionPeriod5APartB()});
    return If(true,
              {"C", Days.NZOKPrescriptionPeriod5APartB() - Days.ChronicPrescrPartCStartPeriodDiff() + 15,
               Days.NZOKPrescriptionPeriod5APartC()});
}

// Broken when the part before was given after its last day.
TBreach PreviousPartTooLate(const TCase& C)
{
    if (C.Rp.SIndex() > 0 || !FollowsAnotherPart(C.Rp))
        return {};
    const int EndOfA = C.Options.NZOKPrescriptionPeriod5APartA();
    const int EndOfB = C.Options.NZOKPrescriptionPeriod5APartB();
    const qint64 ServedOnDay = C.Rp.PrescriptionDate().daysTo(C.Rp.DispDatePrevPart()) + 1;
    return C.Rp.PartID() == 2 ? If(ServedOnDay > EndOfA, {"A", 1, EndOfA})
                              : If(ServedOnDay > EndOfB, {"B", EndOfA + 15, EndOfB});
}

// Broken when another prescription has the same numbers. The parts of a chronic one share them. Numbers with
// more than seven characters are national, and unique anyway.
TBreach AmbSheetDuplicates(const TCase& C)
{
    const QString Sheet = C.Rp.AmbSheetNo().trimmed(), No = C.Rp.AmbSheetPrescrNo().trimmed();
    if (C.Rp.SIndex() != 0 || Sheet.isEmpty() || No.isEmpty() || C.Rp.AmbSheetPrescrNo().size() > 7)
        return {};
    const auto Others = OpenQuery(R"(
        SELECT P.PRESCRIPTION_NO, P.PRESCRIPTION_DATE, S.SALE_DATE, P.PRESCRIPTION_TYPE_ID, P.PART_ID
        FROM PRESCRIPTION P
        LEFT JOIN N18_SALE NS ON NS.ID = P.ID
        JOIN SALE S ON S.ID = P.ID
        WHERE P.DOCTOR_ID = :DOCTOR AND P.PRESCRIPTION_DATE BETWEEN :FIRST_DAY AND :LAST_DAY
          AND TRIM(P.AMB_SHEET_NO) = :SHEET AND TRIM(P.AMB_SHEET_PRESCR_NO) = :SHEET_PRESCR_NO
          AND P.ID <> :SALE AND NS.IS_STORNED IS DISTINCT FROM 'T'
        ORDER BY S.SALE_DATE)",
                                  {{"DOCTOR", C.Rp.Doctor.ID()},
                                   {"FIRST_DAY", QDate(C.Rp.PrescriptionDate().year(), 1, 1)},
                                   {"LAST_DAY", QDate(C.Rp.PrescriptionDate().year(), 12, 31)},
                                   {"SHEET", Sheet},
                                   {"SHEET_PRESCR_NO", No},
                                   {"SALE", C.Rp.ID()}});
    QStringList Used;
    for (TDataSet& Row = *Others; !Row.IsEof(); Row.Next()) {
        const bool IsOtherPart = C.Rp.PrescriptionTypeID() == fbChronic &&
                                 TFundBlank(Row.Field(3).AsInteger()) == fbChronic &&
                                 Row.Field(4).AsInteger() != C.Rp.PartID();
        if (!IsOtherPart)
            Used << PrescriptionText(Row.Field(0).AsInteger(), Row.Field(1).Value().toDate(),
                                     Row.Field(2).Value().toDate());
    }
    return If(!Used.isEmpty(), {EachOnALine(Used)});
}

} // namespace

TFundChapter BlankComposition()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A protocol is for one diagnosis",
            .When =
                [](const TCase& C) {
                    return If(C.Rp.ProtocolTypeID() > NoProtocol && C.Line.HasArticle() &&
                              !C.Line.MKB().isEmpty() &&
                              C.AnyLine([&](auto& Other) { return Other.MKB() != C.Line.MKB(); }));
                },
            .Then = Stop(
                "NZOK_CODE",
                "Рецепта по протокол може да съдържа само едно МКБ и може да бъде сторнирана от вашия РЗОК."),
        },
        {
            .Name = "Parts B and C have the diagnoses of part A",
            .When = DiagnosisOutsidePartA,
            .Then = Stay(
                "NZOK_CODE",
                "Отрязък \"А\" на рецептата е обслужен на дата %s по рецепта No. %d и съдържа МКБ-та %s.\r\n"
                "Не се допуска включване в отрязъци \"В\" и \"С\" на допълнителни МКБ-кодове, различни от "
                "тези, вписани в отрязък \"А\"!\r\n"
                "Желаете ли да останете в рецептата и да промените данните?"),
        },
        {
            .Name = "Fully and partly paid products have blanks of their own",
            .When =
                [](const TCase& C) {
                    return If(Mixes(C, [](auto& Line) { return Line.Article.IS_FULLY_PAID(); }));
                },
            .Then = Stop(
                "NZOK_CODE",
                "На една рецептурна бланка не може да има напълно платени и частично платени лекарствени "
                "продукти!"),
        },
        {
            .Name = "What is paid to the supplier has a blank of its own",
            .When =
                [](const TCase& C) {
                    return If(Mixes(C, [](auto& Line) { return Line.Article.IS_FREE(); }));
                },
            .Then = Stop(
                "NZOK_CODE",
                "На една рецепта не може да има лекaрства, заплащани на аптеки и лекарства, заплащани на "
                "доставчик!"),
        },
        {
            .Name = "Medicines, devices and foods have blanks of their own",
            .When = [](const TCase& C) { return If(MixesProductGroups(C)); },
            .Then = Stay(
                "NZOK_CODE",
                "На една рецептурна бланка не могат да бъдат предписвани едновременно лекарствени "
                "продукти, \r\n"
                "медицински изделия и диетични храни за специални медицински цели. За всеки вид продукт \r\n"
                "(лекарство, медицински изделия или диетична храна за специални медицински цели) се издава "
                "\r\n"
                "отделна рецепта, независимо от образеца 5 или 5А!\rЖелаете ли да останете в рецептата и "
                "да коригирате данните?"),
        },
    };
    return {.Applies = IsAfterJune2009, .Rules = Rules};
}

TFundChapter ChronicParts()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "The previous part was served on an earlier day",
            .When =
                [](const TCase& C) {
                    return If(FollowsAnotherPart(C.Rp) && C.Rp.DispDatePrevPart() >= C.Day);
                },
            .Then = Stop(
                "DispDatePrevPart",
                "Датата на обслужване на предишен отрязък трябва да бъде по-ранна от дата на облужване на "
                "текущата рецепта!"),
        },
        {
            .Name = "The previous part was served after it was written",
            .When =
                [](const TCase& C) {
                    return If(FollowsAnotherPart(C.Rp) && C.Rp.DispDatePrevPart() < C.Rp.PrescriptionDate());
                },
            .Then = Stop(
                "DispDatePrevPart",
                "Датата на обслужване на предишен отрязък трябва да бъде не по-ранна от дата на изписване "
                "на рецептата!"),
        },
        {
            .Name = "This part is due",
            .When = PartTooEarly,
            .Then = Stay("SALE_DATE", "Отрязък \"%s\" на хронична рецепта се изпълнява от %d до %d дни, \r\n"
                                      "считано от датата на издаването й!\r\n"
                                      "Желаете ли да останете и да коригирате данните?"),
        },
        {
            .Name = "The previous part was served in time",
            .When = PreviousPartTooLate,
            .Then = Stay("DispDatePrevPart",
                         "Невалидна дата на предишен отрязък!\r\n"
                         "Отрязък \"%s\" на хронична рецепта се изпълнява от %d до %d дни, \r\n"
                         "считано от датата на издаването й!\r\n"
                         "Желаете ли да останете и да коригирате данните?"),
        },
    };
    return {.Applies =
                [](const TCase& C) {
                    return IsAfterJune2009(C) &&
                           (C.Rp.PrescriptionTypeID() == fbChronic || C.Rp.SIndex() > 0);
                },
            .Rules = Rules};
}

TFundChapter AmbulatorySheet()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "The doctor's sheet and number are used once in a year",
            .When = AmbSheetDuplicates,
            .Then =
                Stay("AmbSheetNo",
                     "Този амб. лист и номер на рецепта на лекаря вече се използват в следните рецепти \r\n"
                     "от този лекар : \r\n"
                     "%s\r\n"
                     "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
    };
    return {.Applies = IsAfterJune2009, .Rules = Rules};
}
