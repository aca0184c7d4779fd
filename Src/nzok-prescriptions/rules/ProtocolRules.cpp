// Rules for prescriptions under a protocol, with which the fund has approved a therapy.

#include "Library/values/Dates.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

constexpr int ProtocolIA = 2; // a kind of protocol, and also the group of medicines that need it

bool IsUnderProtocol(const TCase& C)
{
    const TFundBlank Type = C.Rp.PrescriptionTypeID();
    return IsFromJune2009(C) ? C.Rp.HasProtocol() : Type == fbOldProtocolA || Type == fbOldProtocolB;
}

// Whether the protocol still covers the quantities, with what the patient's other prescriptions under it have
// given. These hold the protocol's ID, since its number and first day may have been corrected. When it was
// deleted and entered again, they are found by number and first day.
bool IsProtocolQuantityAllowed(const TCase& C)
{
    const TPatientProtocol& Protocol = C.Rp.PatientProtocol;
    if (Protocol.AllowedQuantity() == 0)
        return true;
    const bool InUnits = C.Options.UseAtomicQuantityInPatientProtocol();
    double Given = 0;
    for (const TPrescriptionItem* Line : C.Rp.Items())
        Given += double(Line->GivenQuantity()) / (InUnits ? 1 : Line->AtomicFactor());
    if (!Protocol.IsNew())
        Given += GetQueryValue(R"(
            SELECT SUM(SI.GIVEN_QUANTITY * 1E0), SUM(SI.GIVEN_QUANTITY * 1E0 / M.FACTOR)
            FROM SALE S
            JOIN PRESCRIPTION P ON P.ID = S.ID
            LEFT JOIN PRESCRIPTION_PROTOCOL L ON L.PRESCRIPTION_ID = S.ID
            LEFT JOIN N18_SALE NS ON NS.ID = S.ID
            JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
            JOIN MEASURE M ON M.ARTICLE_ID = SI.ARTICLE_ID AND M.IS_ATOMIC = 'T'
            WHERE S.CUSTOMER_ID = :PATIENT
              AND (L.PATIENT_PROTOCOL_ID = :PROTOCOL
                   OR P.PROTOCOL_NO = :PROTOCOL_NO AND P.PROTOCOL_DATE = :BEGIN_DATE
                      AND NOT EXISTS (SELECT 1 FROM PATIENT_PROTOCOL WHERE ID = L.PATIENT_PROTOCOL_ID))
              AND S.ID <> :SALE AND NS.IS_STORNED IS DISTINCT FROM 'T')",
                               {{"PATIENT", C.Rp.Customer.ID()},
                                {"PROTOCOL", Protocol.ID()},
                                {"PROTOCOL_NO", Protocol.ProtocolNo()},
                                {"BEGIN_DATE", Protocol.BeginDate()},
                                {"SALE", C.Rp.ID()}})
                     .toList()
                     .value(InUnits ? 0 : 1)
                     .toDouble();
    return Given < Protocol.AllowedQuantity() + 1e-6; // thirds of a pack don't add up exactly
}

// Whether a line outside the group has a diagnosis for which the patient got another medicine, under a
// protocol that is valid on the day of this prescription.
bool HasOtherProtocolIADrugs(const TCase& C)
{
    const auto Given = OpenQuery(R"(
        SELECT DISTINCT PRI.MKB, SI.ARTICLE_ID
        FROM PATIENT_PROTOCOL PP
        JOIN SALE S ON S.CUSTOMER_ID = PP.PATIENT_ID
        LEFT JOIN N18_SALE NS ON NS.ID = S.ID
        LEFT JOIN PRESCRIPTION_PROTOCOL L ON L.PRESCRIPTION_ID = S.ID
        JOIN PRESCRIPTION P ON P.ID = S.ID AND P.PROTOCOL_TYPE_ID = :KIND
            AND (L.PATIENT_PROTOCOL_ID = PP.ID
                 OR P.PROTOCOL_DATE = PP.BEGIN_DATE
                    AND NOT EXISTS (SELECT 1 FROM PATIENT_PROTOCOL WHERE ID = L.PATIENT_PROTOCOL_ID))
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN PRESCRIPTION_ITEM PRI ON PRI.ID = SI.ID
        WHERE PP.PATIENT_ID = :PATIENT AND :DAY BETWEEN PP.BEGIN_DATE AND PP.END_DATE
          AND S.ID <> :SALE AND NS.IS_STORNED IS DISTINCT FROM 'T')",
                                 {{"KIND", ProtocolIA},
                                  {"PATIENT", C.Rp.Customer.ID()},
                                  {"DAY", C.Rp.PrescriptionDate()},
                                  {"SALE", C.Rp.ID()}});
    for (; !Given->IsEof(); Given->Next()) {
        const auto Beside = C.Lines([&](auto& Line) {
            return Line.Article.NZOK_GROUP() != ProtocolIA &&
                   SameCode(Line.MKB(), Given->Field(0).AsString());
        });
        if (!Beside.isEmpty() && !Beside.contains(C.Rp.FindItemByArticle(Given->Field(1).AsInteger())))
            return true;
    }
    return false;
}

} // namespace

TFundChapter ProtocolHead()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "The protocol has a number",
            .When = [](const TCase& C) { return If(C.Rp.ProtocolNo().trimmed().isEmpty()); },
            .Then = Stop("ProtocolNo", "Номерът на протокола трябва да е попълнен..."),
        },
        {
            .Name = "The protocol comes before the prescription",
            .When = [](const TCase& C) { return If(C.Rp.ProtocolDate() > C.Rp.PrescriptionDate()); },
            .Then =
                Stop("ProtocolDate", "Датата на протокола не трябва да е по-късна от датата на рецептата!"),
        },
        {
            .Name = "The protocol is less than six months old",
            .When =
                [](const TCase& C) {
                    return If(MonthsBetweenDates(C.Rp.ProtocolDate(), C.Rp.PrescriptionDate()) >
                              C.Rp.SIndex() + 5);
                },
            .Then =
                StayGrave("ProtocolDate", "Протоколът на пациента е с превишена давност от 6 месеца!\r\n\r\n"
                                          "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "The prescription is written while the protocol runs",
            .When = [](const TCase& C) { return If(!C.Rp.IsPrescriptionDateBetweenPatientProtocolDates()); },
            .Then = StayGrave("ProtocolDate",
                              "Датата на рецептата не е между началната и крайната дата на протокола!\r\n\r\n"
                              "Желаете ли да останете в рецептата?"),
        },
        {
            .Name = "No more is given than the protocol allows",
            .When = [](const TCase& C) { return If(!IsProtocolQuantityAllowed(C)); },
            .Then =
                StayGrave("ProtocolNo",
                          "Отпуснатото количество надхвърля максималното въведено за този протокол!\r\n\r\n"
                          "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Applies = IsUnderProtocol, .Rules = Rules};
}

TFundChapter ProgrammeMedicines()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "A disease treated under protocol IA gets no other medicines",
            .When = [](const TCase& C) { return If(HasOtherProtocolIADrugs(C)); },
            .Then = Stay("NZOK_CODE", "Този пациент е получил други лекарства по Протокол IA по това МКБ!\r\n"
                                      "На ЗЗОЛ, получаващи лекарства по програми /Протокол ІА/ \r\n"
                                      "не могат да им бъдат предписвани други лекарства \r\n"
                                      "за същото заболяване от лекарствения списък на НЗОК. \r\n"
                                      "Рецептата може да бъде сторнирана!\r\n"
                                      "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Rules = Rules};
}
