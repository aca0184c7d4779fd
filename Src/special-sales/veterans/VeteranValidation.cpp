#include "Src/special-sales/veterans/VeteranValidation.h"

#include "Library/texts/PersonalNumber.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/counter/people/DoctorPractice.h"
#include "Src/sale/editor/VeteranChecks.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/special-sales/veterans/Entitlement.h"

namespace {

// These ask the user about a doubt. True when he stays.

bool StaysToCorrect(const QString& Doubt)
{
    return ConfirmStaying(Doubt + "\r\nЖелаете ли да останете в рецептата и да коригирате данните?");
}

bool StaysForLines(const TSale& Sale, const QString& Heading,
                   const std::function<bool(const TSaleItem&)>& IsFaulty)
{
    QStringList Rows;
    for (const TSaleItem& Line : Sale.Items)
        if (IsFaulty(Line))
            Rows << Line.Article.NZOK_CODE() + " - " + Line.Article.CYR_NAME();
    return !Rows.isEmpty() && StaysToCorrect(Heading + "\r\n" + Rows.join("\r\n"));
}

bool LacksDoctor(const TSale& Sale)
{
    if (Sale.Doctor.ID() < 0)
        ShowError("Не е въведен/избран лекар. В рецептата е задължително въведеждането на лекар.\r\n"
                  "Можете да изберете от съществуващите (F1).");
    return Sale.Doctor.ID() < 0;
}

bool DoubtsTherapy(const TSale& Sale)
{
    const auto HasNoPeriod = [](const TSaleItem& Line) { return Line.Period() < 1; };
    const auto HasNoDiagnosis = [](const TSaleItem& Line) { return Line.MKB().trimmed().isEmpty(); };
    const auto HasUnknownDiagnosis = [&](const TSaleItem& Line) {
        return !QueryHasRows(
            "SELECT 1 FROM SP_GET_NHIF_DISEASE(:ON_DAY) WHERE IS_ACTIVE = 'T' AND MKB = :MKB",
            {{"ON_DAY", Sale.SaleDate().date()}, {"MKB", Line.MKB().trimmed().toUpper()}});
    };
    return StaysForLines(
               Sale, "Не е въведен период на отпускане на лекарството за следните артикули:", HasNoPeriod) ||
           StaysForLines(Sale, "Не е въведен МКБ код за следните артикули:", HasNoDiagnosis) ||
           StaysForLines(Sale, "МКБ кодът на следните артикули е невалиден!", HasUnknownDiagnosis);
}

bool DoubtsPersonalNumber(const TSale& Sale)
{
    return !IsValidEGN(Sale.Customer.PatientEGN()) &&
           ConfirmStaying("Невалидно ЕГН! Желаете ли да коригирате въведеното ЕГН?");
}

bool DoubtsPractice(const TSale& Sale)
{
    const QString Kind = KindOfPractice(Sale.Doctor);
    return !IsListedKindOfPractice(Kind) && ConfirmStaying(Format(UnlistedPracticeQuestion, {Kind}));
}

bool DoubtsCountOfLines(const TSale& Sale)
{
    return Sale.Items.Count() > 3 &&
           StaysBecause(
               "Предписаните лекарствени продукти на една рецепта трябва да са до 3 броя съгласно \r\n"
               "\"Списък на лекарствените продукти и дентална помощ на ветераните от войните\", \r\n"
               "публикуван на интернет страницата на НЗОК. ");
}

bool DoubtsMissingNumbers(const TSale& Sale)
{
    QString Missing;
    if (Sale.AmbSheetNo().trimmed().isEmpty())
        Missing += "номер на амб.лист\r\n";
    if (Sale.AmbSheetPrescrNo().trimmed().isEmpty())
        Missing += "номер на рецепта на лекар\r\n";
    return !Missing.isEmpty() &&
           StaysBecause("Не са въведени следните задължителни атрибути за рецептата:\r\n" + Missing);
}

// Looks for another sale on the same prescription. A cancelled sale keeps its header, but has served none.
// Doctors begin their numbers anew each year, and a prescription of December may be served in January.
bool DoubtsSecondDispensing(const TSale& Sale)
{
    if (Sale.AmbSheetNo().isEmpty() && Sale.AmbSheetPrescrNo().isEmpty())
        return false;
    const auto Same = OpenQuery(R"(SELECT P.PRESCRIPTION_NO, S.SALE_DATE
                                   FROM SALE S
                                   JOIN PRESCRIPTION_SALE P ON P.ID = S.ID
                                   JOIN VETERAN_SALE V ON V.ID = S.ID
                                   WHERE S.CUSTOMER_ID = :CUSTOMER_ID AND P.DOCTOR_ID = :DOCTOR_ID AND S.ID <> :ID
                                     AND COALESCE(V.AMB_SHEET_NO, '') = :SHEET_NO
                                     AND COALESCE(V.AMB_SHEET_PRESCR_NO, '') = :PRESCR_NO
                                     AND EXTRACT(YEAR FROM P.PRESCRIPTION_DATE) = :IN_YEAR
                                     AND EXISTS (SELECT 1 FROM SALE_ITEM I WHERE I.SALE_ID = S.ID)
                                   ORDER BY S.SALE_DATE)",
                                {{"CUSTOMER_ID", Sale.Customer.ID()},
                                 {"DOCTOR_ID", Sale.Doctor.ID()},
                                 {"ID", Sale.ID()},
                                 {"SHEET_NO", Sale.AmbSheetNo()},
                                 {"PRESCR_NO", Sale.AmbSheetPrescrNo()},
                                 {"IN_YEAR", Sale.PrescriptionDate().year()}});
    QString Rows;
    for (TDataSet& Row = *Same; !Row.IsEof(); Row.Next())
        Rows += Format("%d\t%s\r\n", {Row["PRESCRIPTION_NO"].AsInteger(),
                                      FormatDateTime("dd.mm.yyyy", Row["SALE_DATE"].AsDateTime())});
    return !Rows.isEmpty() &&
           ConfirmStaying(
               "Съществуват данни за следните рецепти\r\nс същия номер на рецепта на лекаря и номер на амбулаторен лист \r\n"
               "Рец.номер\tДата на отп.\r\n" +
               Rows +
               "\r\nРецептата може да бъде сторнирата.\r\nЖелаете ли да останете и да коригирате данните?");
}

bool DoubtsCertificate(const TSale& Sale)
{
    return (Sale.Customer.VetCertificateNo().isEmpty() || !Sale.Customer.VetCertificateDate().isValid()) &&
           StaysToCorrect("Не са въведени номер и/или дата на издаване на удост. документ на ветерана!");
}

bool DoubtsPatientsList(const TSale& Sale)
{
    const TEntitlement Granted(Sale.Customer);
    return DoubtsArticles(Sale, Granted.MeantFor(),
                          [&](const TArticle& Article) { return Granted.Covers(Article); });
}

bool DoubtsEndOfCertificate(const TSale& Sale)
{
    const QDate End = Sale.Customer.VetCertificateDate();
    return End.isValid() && End <= Sale.SaleDate().date() &&
           TEntitlement(Sale.Customer).HasCertificateThatExpires() &&
           ConfirmStaying(
               "Валидността на удостоверителния документ на пациента е изтекла. Желаете ли да останете в рецептата?");
}

} // namespace

QString ValidateVeteranPrescription(const TSale& Sale)
{
    static constexpr std::pair<bool (*)(const TSale&), const char*> Doubts[] = {
        {LacksDoctor, "Doctor"},
        {DoubtsTherapy, "Items"},
        {DoubtsPersonalNumber, "Customer"},
        {DoubtsPractice, "Doctor"},
        {DoubtsCountOfLines, "Items"},
        {DoubtsMissingNumbers, "AmbSheetNo"},
        {DoubtsSecondDispensing, "AmbSheetNo"},
        {DoubtsBooklet, "Customer"},
        {DoubtsCertificate, "VetCertificateNo"},
        {DoubtsValidity, "PrescriptionDate"},
        {DoubtsGenerics, "Items"},
        {DoubtsCountOfMonth, "Customer"},
        {DoubtsPatientsList, "Items"},
        {DoubtsEndOfCertificate, "VetCertificateDate"},
    };
    for (const auto& [Stays, Property] : Doubts)
        if (Stays(Sale))
            return Property;
    return {};
}
