// Rules for the head of a prescription: its people, its numbers and its dates.

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/people/DoctorPractice.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

bool IsForControlledDrugs(const TPrescription& Rp)
{
    return Rp.PrescriptionTypeID() == fbYellow || Rp.PrescriptionTypeID() == fbGreen;
}

// A credit note takes the prescription's number away.
bool HasLostItsNumber(const TPrescription& Rp)
{
    return !Rp.IsNew() && N18Mode && GetSaleCorrectionCount(Rp.ID()) != 0;
}

TBreach UnknownKindOfPractice(const TCase& C)
{
    const QString Kind = KindOfPractice(C.Rp.Doctor);
    return If(!IsListedKindOfPractice(Kind), {Kind});
}

// The day on which the prescription was written counts as the first one.
TBreach OlderThan(int Days, const TCase& C)
{
    return If(C.Rp.PrescriptionDate().daysTo(C.Day) >= Days, {Days});
}

bool IsChronicDiagnosis(const QString& MKB, QDate Day)
{
    return QueryHasRows("SELECT MKB FROM SP_GET_NHIF_DISEASE(:DAY) WHERE MKB = :MKB AND IS_CHRONIC = 'T'",
                        {{"DAY", Day}, {"MKB", MKB}});
}

TBreach MissingFields(const TCase& C)
{
    QStringList Missing;
    if (C.Rp.AmbSheetNo().isEmpty())
        Missing << " - Номер на амбулаторен лист";
    if (C.Rp.AmbSheetPrescrNo().isEmpty())
        Missing << " - Номер на рецепта, генериран от софтуера на лекаря";
    if (C.Rp.Doctor.SpecialtyVis().isEmpty())
        Missing << " - Специалност на лекаря";
    const QString& Booklet = C.Rp.Customer.BookLetNo();
    const bool LacksBooklet = (Booklet.isEmpty() || Booklet == "0000000") &&
                              C.AnyLine([&](auto& Line) { return IsChronicDiagnosis(Line.MKB(), C.Day); });
    if (LacksBooklet)
        Missing << " - Номер на рецептурна книжка на пациента";
    const QList<TPrescriptionItem*> Undiagnosed = C.Lines([](auto& Line) { return Line.MKB().isEmpty(); });
    for (const TPrescriptionItem* Line : Undiagnosed)
        Missing << Format("- Лекарство %d : диагноза (МКБ)", {Line->Index() + 1});
    for (const TPrescriptionItem* Line : C.Rp.Items())
        if (C.Options.NZOKIgnoreZeroItemPeriod() && Line->ItemPeriod() == 0)
            Missing << Format("- Лекарство %d : бр. дни, за които се предписва", {Line->Index() + 1});
    return {.IsBroken = !Missing.isEmpty(),
            .Values = {EachOnALine(Missing)},
            .Line = Undiagnosed.isEmpty() ? -1 : Undiagnosed.first()->Index(),
            .Field = LacksBooklet             ? "PatientBookletNoVisual"
                     : !Undiagnosed.isEmpty() ? "MKB"
                                              : nullptr};
}

} // namespace

TFundChapter PeopleAndNumbers()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A doctor is named",
            .When = [](const TCase& C) { return If(C.Rp.Doctor.ID() == -1); },
            .Then = Stop("EGN",
                         "Не е въведен/избран лекар. В рецептата е задължително въведеждането на лекар.\r\n"
                         "Можете да изберете от съществуващите (F1)."),
        },
        {
            .Name = "A patient is named",
            .When = [](const TCase& C) { return If(C.Rp.Customer.ID() == -1); },
            .Then = Stop("PatientEGN",
                         "Не е въведен/избран пациент. В рецептата е задължително въвеждането на пациент.\r\n"
                         "Можете да изберете от съществуващите (F1)."),
        },
        {
            .Name = "The patient has a personal number",
            .When = [](const TCase& C) { return If(!C.Rp.Customer.IsPatient()); },
            .Then =
                Stop("PatientEGN",
                     "Избраният от вас пациент няма въведено ЕГН! Това се допуска само за свободна продажба. "
                     "Използвайте F6 за редакция на данните на въведеният от вас пациент."),
        },
        {
            .Name = "A doctor does not prescribe for himself",
            .When =
                [](const TCase& C) {
                    return If(!C.Rp.Doctor.EGN().isEmpty() &&
                              C.Rp.Doctor.EGN() == C.Rp.Customer.PatientEGN());
                },
            .Then = Stop(
                "PatientEGN",
                "Изписващият лекар съвпада по ЕГН с пациента. НЗОК не допуска лекар да изписва рецепти на "
                "себе си."),
        },
        {
            .Name = "The fund knows the kind of practice",
            .When = UnknownKindOfPractice,
            .Then = Stay("EGN", UnlistedPracticeQuestion),
        },
        {
            .Name = "The prescription has a number",
            .When = [](const TCase& C) { return If(C.Rp.PrescriptionNo() < 1 && !HasLostItsNumber(C.Rp)); },
            .Then =
                Stop("PrescriptionNo", "Номерът на рецептата трябва да е положително число по-голямо от 0!"),
        },
        {
            .Name = "A yellow or green blank has a number",
            .When = [](const TCase& C) { return If(IsForControlledDrugs(C.Rp) && C.Rp.FormNo().isEmpty()); },
            .Then = Stay("FormNo",
                         "Не е въведен номер на рецептурната бланка!\r\n"
                         "Трябва да въведете номер на рецептурната бланка за да ви бъде отпечатан в справка "
                         "\"Специален Регистър\".\r\n\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Rules = Rules};
}

TFundChapter PrescriptionDates()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "It is written before it is served",
            .When = [](const TCase& C) { return If(C.Rp.PrescriptionDate() > C.Day); },
            .Then = Stop("PrescriptionDate",
                         "Датата на рецептата не трябва да е по-късна от датата на продажбата!"),
        },
        {
            .Name = "A yellow or green blank is served within its few days",
            .When =
                [](const TCase& C) {
                    return IsForControlledDrugs(C.Rp) ? OlderThan(C.Options.DrugPrescriptionPeriod(), C)
                                                      : TBreach();
                },
            .Then =
                StayGrave("PrescriptionDate",
                          "РЦЗ забранява обслужването на рецепти след изтичане на %u дневен срок от тяхното "
                          "изписване!\r\n\r\n"
                          "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "Any other says how long it is valid",
            .When =
                [](const TCase& C) {
                    return If(!IsForControlledDrugs(C.Rp) && C.Rp.PrescriptionPeriod() <= 0);
                },
            .Then = Stop("PrescriptionPeriod",
                         "Давността на рецептата не може да е бъде по-малка или равна на 0!"),
        },
        {
            .Name = "It is still valid",
            .When =
                [](const TCase& C) {
                    return IsForControlledDrugs(C.Rp) || C.Rp.SIndex() > 0
                               ? TBreach()
                               : OlderThan(C.Rp.PrescriptionPeriod(), C);
                },
            .Then = Stop("PrescriptionDate",
                         "Валидността на рецептата е изтекла, поради това, че давността й е %d дни!"),
        },
        {
            .Name = "With an S index it is valid thirty days longer",
            .When =
                [](const TCase& C) {
                    return IsForControlledDrugs(C.Rp) || C.Rp.SIndex() <= 0
                               ? TBreach()
                               : OlderThan(C.Rp.PrescriptionPeriod() + 30 * C.Rp.SIndex(), C);
                },
            .Then = Stay("PrescriptionDate",
                         "Валидността на рецептата е изтекла, поради това, че давността й е %d дни!\r\n"
                         "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
        {
            .Name = "The pharmacy has the fund's lists of that time",
            .When = [](const TCase& C) { return If(IsBeforeAllNHIFPeriods(C.Day), {DayText(C.Day)}); },
            .Then = Stay(
                "SALE_DATE",
                "Датата на продажбата %s е преди всички периоди, за които има данни от НЗОК. Рецептата ще "
                "бъде проверена по сегашните цени и списъци.\r\n"
                "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
    };
    return {.Rules = Rules};
}

TFundChapter RequiredData()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "All that the report to the fund needs is entered",
            .When = MissingFields,
            .Then = Stay("NZOK_CODE", "Няма въведени данни в следните полета: \r\n"
                                      "%s\r\n"
                                      "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
    };
    return {.Applies = IsFromJune2009, .Rules = Rules};
}
