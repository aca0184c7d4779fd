// Rules for the diagnoses: which patients can have them,
// what the fund pays for them, and how they are written.

#include "Library/texts/PersonalNumber.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/patients/PatientChecks.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

enum ESex { Man, Woman };

// The ninth digit of a personal number is even for men.
bool IsPatientA(ESex Sex, const TCase& C)
{
    const QString& EGN = C.Rp.Customer.PatientEGN();
    return IsValidEGN(EGN) && EGN[8].digitValue() % 2 == Sex;
}

bool IsStrict(const TCase& C)
{
    return C.Options.UseStrictMKBArticleNZOKCheck();
}

// Broken when the fund doesn't pay the medicine for the
// diagnosis on Day. The message names the period of Named.
TBreach NotPaidOn(QDate Day, QDate Named, const TCase& C)
{
    if (C.Line.MKB().isEmpty() && !IsStrict(C)) // the pharmacist went on without a diagnosis
        return {};
    if (QueryHasRows(
            "SELECT MKB FROM SP_GET_NHIF_DRUG_DISEASE(:DAY, :CODE) WHERE MKB = :MKB AND NZOK_CODE = :CODE",
            {{"DAY", Day}, {"CODE", C.Code()}, {"MKB", C.Line.MKB()}}))
        return {};
    const QString MKB = C.Line.MKB().isEmpty() ? "(липсва)" : C.Line.MKB();
    return If(true, {C.Code(), MKB, FormatNHIFPeriod(GetNHIFPeriodIDForDate(Named))});
}

QStringList UncertifiedDiagnoses(const TCase& C)
{
    return DiagnosesOf(
        C.Lines([&](auto& Line) { return !PatientDiseaseExists(Line.MKB(), C.Rp.Customer.ID()); }));
}

void CertifyDiagnoses(const TCase& C)
{
    ChangeDatabase({}, [&] {
        for (const QString& MKB : UncertifiedDiagnoses(C))
            ExecSQL("INSERT INTO PATIENT_DISEASE (ID, PATIENT_ID, MKB) VALUES (:ID, :PATIENT, :MKB)",
                    {{"ID", NextID("PATIENT_DISEASE_ID")}, {"PATIENT", C.Rp.Customer.ID()}, {"MKB", MKB}});
    });
}

bool HasFinerDiagnoses(const QString& MKB, QDate Day)
{
    return QueryHasRows(
        "SELECT MKB FROM SP_GET_NHIF_DISEASE(:DAY) WHERE MKB STARTING WITH :MKB AND IS_ACTIVE = 'T'",
        {{"DAY", Day}, {"MKB", MKB + '.'}});
}

// Broken by diagnoses of three characters, if the question is due at all.
TBreach ShortDiagnosesIf(bool IsDue, const TCase& C)
{
    const auto Short = C.Lines([&](auto& Line) {
        return IsDue && !Line.MKB().isEmpty() && QString(Line.MKB()).remove('.').size() < 4 &&
               (!C.Options.Ignore3SignMKBWarningWhenNo4Sign() || HasFinerDiagnoses(Line.MKB(), C.Day));
    });
    QStringList Entries;
    for (const TPrescriptionItem* Line : Short)
        Entries << Line->MKB() + " \t" + Line->Article.NZOK_CODE();
    return IfAny(Short, {EachOnALine(Entries)});
}

// The notes in the appendix on a diagnosis. Empty when there are none.
QStringList Appendix6Notes(const QString& MKB)
{
    QStringList Restrictions;
    int Rubric = 0;
    const auto Rows = OpenQuery("SELECT * FROM NHIF_MKB_RESTRICTION WHERE MKB = :MKB", {{"MKB", MKB}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        for (const char* Column : {"RUBRIC_RESTRICTION1", "RUBRIC_RESTRICTION2"})
            if (!Row[Column].AsString().trimmed().isEmpty())
                Restrictions << Row[Column].AsString();
        Rubric = Row["RUBRIC_GROUP_ID"].AsInteger();
    }
    if (Restrictions.isEmpty())
        return {};

    QString Name;
    QStringList Members;
    const auto Group = OpenQuery(
        "SELECT MKB, RUBRIC_NAME FROM NHIF_MKB_RESTRICTION WHERE RUBRIC_GROUP_ID = :ID", {{"ID", Rubric}});
    for (; !Group->IsEof(); Group->Next()) {
        Members << Group->Field(0).AsString();
        if (Name.isEmpty())
            Name = Group->Field(1).AsString();
    }
    const QString Rule = "===============================";
    return QStringList{"МКБ код: " + MKB, Rule, "Рубрика: " + Name,
                       "МКБ кодове в рубриката: " + Members.join(", ") + LineBreak}
           << Restrictions << Rule + LineBreak;
}

TBreach RestrictedByAppendix6(const TCase& C)
{
    QStringList Report;
    QList<TPrescriptionItem*> Restricted;
    for (const QString& MKB : DiagnosesOf(C.Rp.Items()))
        if (const QStringList Notes = Appendix6Notes(MKB); !Notes.isEmpty()) {
            Report << Notes;
            Restricted << C.Lines([&](auto& Line) { return Line.MKB() == MKB; });
        }
    return IfAny(Restricted, {EachOnALine(Report)});
}

} // namespace

TFundChapter DiagnosesOfOneSex()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A man has no woman's disease",
            .When =
                [](const TCase& C) {
                    return If((C.Line.MKB() == "E89.4" || C.Line.MKB() == "N80") && IsPatientA(Man, C));
                },
            .Then =
                Stay("NZOK_CODE",
                     "На МКБ кодове E89.4 и N80 не могат да бъдат отпускани лекарствени продукти на лица от "
                     "мъжки пол.\r\n"
                     "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                     "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "A woman has no man's disease",
            .When = [](const TCase& C) { return If(C.Line.MKB() == "N40" && IsPatientA(Woman, C)); },
            .Then = Stay(
                "NZOK_CODE",
                "На МКБ код N40 не могат да бъдат отпускани лекарствени продукти на лица от женски пол.\r\n"
                "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Scope = TFundChapter::EachLine, .Rules = Rules};
}

TFundChapter PaidOnPrescriptionDate()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Strictly: the fund paid it for this diagnosis when it was prescribed",
            .When =
                [](const TCase& C) {
                    return IsStrict(C) ? NotPaidOn(C.Rp.PrescriptionDate(), C.Rp.PrescriptionDate(), C)
                                       : TBreach();
                },
            .Then =
                Stop("NZOK_CODE",
                     "Изписването на лекарство с код '%s' по МКБ '%s' не е позволено за периода - %s, \r\n"
                     "в който е издадена рецептата. Възможно е тя да бъде сторнирана. \r\n"
                     "Данните трябва да бъдат коригирани."),
        },
        {
            .Name = "The fund paid it for this diagnosis when it was prescribed",
            .When =
                [](const TCase& C) {
                    return IsStrict(C) ? TBreach()
                                       : NotPaidOn(C.Rp.PrescriptionDate(), C.Rp.PrescriptionDate(), C);
                },
            .Then =
                Stay("NZOK_CODE",
                     "Изписването на лекарство с код '%s' по МКБ '%s' не е позволено за периода - %s, \r\n"
                     "в който е издадена рецептата. Възможно е тя да бъде сторнирана. \r\n"
                     "Желаете ли да останете и да коригирате данните?"),
        },
    };
    return {.Scope = TFundChapter::EachLine, .Rules = Rules};
}

TFundChapter PaidOnSaleDate()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Strictly: the fund pays it for this diagnosis when it is given",
            .When =
                [](const TCase& C) {
                    return IsStrict(C) ? NotPaidOn(C.Day, C.Rp.PrescriptionDate(), C) : TBreach();
                },
            .Then =
                Stop("NZOK_CODE",
                     "Изписването на лекарство с код '%s' по МКБ '%s' не е позволено за периода - %s, \r\n"
                     "в който е издадена рецептата. Възможно е тя да бъде сторнирана. \r\n"
                     "Данните трябва да бъдат коригирани."),
        },
        {
            .Name = "The fund pays it for this diagnosis when it is given",
            .When = [](const TCase& C) { return IsStrict(C) ? TBreach() : NotPaidOn(C.Day, C.Day, C); },
            .Then =
                Stay("NZOK_CODE",
                     "Изписването на лекарство с код '%s' по МКБ '%s' не е позволено за периода - %s, \r\n"
                     "в който обслужвате рецептата. Тя ще бъде сторнирана от НЗОК!\r\n"
                     "Желаете ли да останете и да коригирате данните?"),
        },
    };
    return {.Scope = TFundChapter::EachLine, .Rules = Rules};
}

TFundChapter CertifiedDiagnoses()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "The diagnoses are certified in the patient's booklet",
            .When =
                [](const TCase& C) {
                    const QStringList Missing = UncertifiedDiagnoses(C);
                    return If(!Missing.isEmpty(), {EachOnALine(Missing)});
                },
            .Then = Stay("NZOK_CODE", "Следните МКБ кодове: \r\n"
                                      "%s\r\n"
                                      "не са открити в списъка със заверените диагнози на пациента!\r\n"
                                      "Рецептата може да бъде сторнирана от вашия РЗОК!\r\n"
                                      "Желаете ли да останете в рецептата или ще продължите и кодовете \r\n"
                                      "ще бъдат добавени в списъка с диагнози?"),
            .OnGoingOn = CertifyDiagnoses,
        },
    };
    return {.Applies = [](const TCase& C) { return C.Options.CheckPatientDiseasesListInPrescr(); },
            .Rules = Rules};
}

TFundChapter ShortDiagnoses()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Without a protocol a diagnosis has four characters",
            .When = [](const TCase& C) { return ShortDiagnosesIf(!C.Rp.HasProtocol(), C); },
            .Then = Stay("MKB",
                         "Въведени са следните МКБ-кодове, които не са четиризначни: \r\n"
                         "%s\r\n"
                         "По рецепти без протокол, издадени след 01.12.2013, задължително се използват само "
                         "четиризначни МКБ.\r\n"
                         "Рецептата може да бъде сторнирана от Вашия РЗОК!\r\n"
                         "Желаете ли да останете и да коригирате данните?"),
        },
        {
            .Name = "So it has under a protocol issued after 2013",
            .When =
                [](const TCase& C) {
                    return ShortDiagnosesIf(C.Rp.HasProtocol() && C.Rp.ProtocolDate() > QDate(2013, 12, 31),
                                            C);
                },
            .Then = Stay(
                "MKB", "Въведени са следните МКБ-кодове, които не са четиризначни: \r\n"
                       "%s\r\n"
                       "Издадените след 31.12.2013 протоколи могат да съдържат само четиризначни кодове.\r\n"
                       "Рецептата може да бъде сторнирана от Вашия РЗОК!\r\n"
                       "Желаете ли да останете и да коригирате данните?"),
        },
        {
            .Name = "So it has under any protocol when prescribed after August 2014",
            .When =
                [](const TCase& C) {
                    return ShortDiagnosesIf(
                        C.Rp.HasProtocol() && C.Rp.PrescriptionDate() > QDate(2014, 8, 31), C);
                },
            .Then = Stay(
                "MKB",
                "Въведени са следните МКБ-кодове, които не са четиризначни: \r\n"
                "%s\r\n"
                "Използването на тризначни МКБ-та по рецепти по протокол, издадени след 31.08.2014 не се "
                "позволява от НЗОК.\r\n"
                "Рецептата може да бъде сторнирана от Вашия РЗОК!\r\n"
                "Желаете ли да останете и да коригирате данните?"),
        },
        {
            .Name = "So it has under any protocol when given after September 2014",
            .When =
                [](const TCase& C) {
                    return ShortDiagnosesIf(C.Rp.HasProtocol() && C.Day >= QDate(2014, 9, 30), C);
                },
            .Then =
                Stay("MKB",
                     "Въведени са следните МКБ-кодове, които не са четиризначни: \r\n"
                     "%s\r\n"
                     "Отпускането на продукти по тризначни МКБ в рецепти с протокол не се позволява от НЗОК "
                     "след 30.09.2014.\r\n"
                     "Рецептата може да бъде сторнирана от Вашия РЗОК!\r\n"
                     "Желаете ли да останете и да коригирате данните?"),
        },
        {
            .Name = "A short diagnosis is at least that of the protocol",
            .When = [](const TCase& C) { return ShortDiagnosesIf(C.Rp.HasProtocol(), C); },
            .Then = Stay("MKB", "Въведени са следните МКБ-кодове, които не са четиризначни: \r\n"
                                "%s\r\n"
                                "Проверете в протокола дали тризначните МКБ-кодове съвпадат!\r\n"
                                "При несъвпадение рецептата може да бъде сторнирана от Вашия РЗОК!\r\n"
                                "Желаете ли да останете и да коригирате данните?"),
        },
    };
    return {.Applies = [](const TCase& C) { return C.Rp.PrescriptionDate() > QDate(2013, 11, 30); },
            .Rules = Rules};
}

TFundChapter Appendix6()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "The booklet follows the notes of Appendix 6",
            .When = RestrictedByAppendix6,
            .Then = Stay(
                "MKB",
                "Съгласно Приложение № 6 - Списък на заболяванията, за които се издава \"Рецептурна книжка "
                "на хронично болния\" \r\n"
                "за следните МКБ кодове в рецептата са посочени \r\n"
                "допълнителни уточнения по вписване на МКБ-кодове в рецептурната книжка: \r\n"
                "%s \r\n"
                "Проверете в рецептурната книжка на пациента дали са спазени указанията, \r\n"
                "в противен случай рецептата може да бъде сторнирана! \r\n"
                "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Applies =
                [](const TCase& C) {
                    return C.Options.CheckMKBRestrictionsFromPril6() &&
                           C.Rp.PrescriptionTypeID() == fbChronic;
                },
            .Rules = Rules};
}
