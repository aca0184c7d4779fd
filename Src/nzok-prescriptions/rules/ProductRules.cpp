// Rules for particular products: medical devices, and goods that the fund no longer pays, or only for a time.

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

namespace {

constexpr int Glucometer = 1; // a value of MEDICAL_ARTICLE_TYPE_ID
const QStringList OstomyDiagnoses = {"Z43.2", "Z43.3", "Z43.5", "Z43.6"};

TBreach WithdrawnPosition(const TCase& C)
{
    const QDate From = C.Options.NZOKInactiveAfterPrescriptionDate();
    const auto Lines = C.Lines([&](auto& Line) {
        return C.Rp.PrescriptionDate() >= From && Line.Article.IsNZOKInactiveAfterDate();
    });
    return IfAny(Lines, {CodesOf(Lines).value(0), DayText(From)});
}

TBreach WithdrawnForDiagnosis(const TCase& C)
{
    const QDate From = C.Options.NZOKInactiveDrugDiseaseAfterPrescrDate();
    const auto Lines = C.Lines([&](auto& Line) {
        return C.Rp.PrescriptionDate() >= From && !Line.MKB().isEmpty() &&
               IsInactiveDrugDisease(Line.Article.NZOK_CODE(), Line.MKB());
    });
    return IfAny(Lines, {CodesOf(Lines).value(0), DiagnosesOf(Lines).value(0), DayText(From)});
}

bool HasSeveralProductsForOneOstomy(const TCase& C)
{
    return std::ranges::any_of(OstomyDiagnoses, [&](const QString& MKB) {
        QStringList Codes = CodesOf(C.Lines([&](auto& Line) { return Line.MKB() == MKB; }));
        Codes.removeDuplicates();
        return Codes.size() > 1;
    });
}

TBreach DevicesOfSeveralTypes(const TCase& C)
{
    QSet<int> Types;
    QStringList Entries;
    for (const TPrescriptionItem* Line : C.Rp.Items())
        if (const int Type = Line->Article.MEDICAL_ARTICLE_TYPE_ID()) {
            Types << Type;
            Entries << Line->Article.NZOK_CODE() + '\t' +
                           GetQueryValue("SELECT NAME FROM N_MEDICAL_ARTICLE_TYPE WHERE ID = :ID",
                                         {{"ID", Type}})
                               .toString();
        }
    return If(Types.size() > 1, {EachOnALine(Entries)});
}

TBreach LimitedTreatment(const TCase& C)
{
    const auto Limited = C.Lines([&](auto& Line) {
        return C.Options.CheckPrescrTreatDurationFromXLS() && Line.TreatmentDuration() > 0;
    });
    QStringList Entries;
    for (const TPrescriptionItem* Line : Limited)
        Entries << Format("%s до %d мес.", {Line->Article.NZOK_CODE(), Line->TreatmentDuration() / 30});
    return IfAny(Limited, {EachOnALine(Entries)});
}

} // namespace

TFundChapter Glucometers()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "One glucometer is given",
            .When =
                [](const TCase& C) {
                    return If(C.Article.MEDICAL_ARTICLE_TYPE_ID() == Glucometer && C.Line.GivenQuantity() > 1,
                              {C.Code()});
                },
            .Then = Stay("NZOK_CODE", "Количеството на отпуснат \"глюкомер\" може да бъде само \"1\"!\r\n"
                                      "Желаете ли да останете в рецептата и да го коригирате (позиция %s)?"),
        },
    };
    return {.Scope = TFundChapter::EachLine, .Applies = IsFromJune2009, .Rules = Rules};
}

TFundChapter WithdrawnPositions()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "The fund has not withdrawn the product",
            .When = WithdrawnPosition,
            .Then = Stay("NZOK_CODE", "Позицията %s е неактивна за рецепти с дата на издаване след %s!\r\n"
                                      "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
        {
            .Name = "The fund has not withdrawn it for this diagnosis",
            .When = WithdrawnForDiagnosis,
            .Then = Stay(
                "NZOK_CODE",
                "Позицията %s не може да бъде изписвана по МКБ %s за рецепти с дата на издаване след %s!\r\n"
                "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
    };
    return {.Applies = IsFromJune2009, .Rules = Rules};
}

TFundChapter Ostomy()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Several products for one ostomy diagnosis need as many stomas",
            .When = [](const TCase& C) { return If(HasSeveralProductsForOneOstomy(C)); },
            .Then = GoOn(
                "NZOK_CODE",
                "Един ЗЗОЛ може да получава за един МКБ-код продукти медицински изделия за повече от една "
                "стома. \r\n"
                "На рецептурната бланка, лекарят следва да е отбелязал броя на стомите, за които ще се "
                "отпускат \r\n"
                "медицинските изделия.\r\n"
                "Съответства ли броят на стомите с отбелязания върху рецептата?"),
        },
        {
            .Name = "Each ostomy diagnosis has a blank of its own",
            .When =
                [](const TCase& C) {
                    return If(DiagnosesOf(C.Lines([](auto& Line) {
                                  return OstomyDiagnoses.contains(Line.MKB());
                              })).size() > 1);
                },
            .Then = Stay("NZOK_CODE",
                         "Един ЗЗОЛ може да получава медицински изделия за стомирано болни за повече от един "
                         "МКБ-код, \r\n"
                         "като за всеки МКБ код се издава отделна рецептурна бланка. \r\n"
                         "Въвели сте повече от един такъв МКБ-код. Рецептата може да бъде сторнирана.\r\n"
                         "Желаете ли да останете и да коригирате данните?"),
        },
    };
    return {.Rules = Rules};
}

TFundChapter OstomyAllowance()
{
    const auto Excess = [](const TCase& C) {
        return OstomyDiagnoses.contains(C.Line.MKB(), Qt::CaseInsensitive) ? C.Line.AboveOstomyAllowance()
                                                                           : std::nullopt;
    };
    const std::vector<TFundRule> Rules = {{
        .Name = "The fund pays so much for a stoma in thirty days",
        .When =
            [Excess](const TCase& C) {
                const std::optional<TOstomyExcess> Above = Excess(C);
                return If(Above.has_value(), Above ? Above->Values() : QVariantList());
            },
        .Then = Stay("NZOK_CODE", OstomyQuestion),
        .OnStaying = [Excess](const TCase& C) { C.Line.LowerTo(*Excess(C)); },
        .LowersFundShare = true,
    }};
    return {.Scope = TFundChapter::EachLine, .Rules = Rules};
}

TFundChapter DevicesAndDuration()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Medical devices on a blank are of one type",
            .When = DevicesOfSeveralTypes,
            .Then =
                Stay("NZOK_CODE", "Следните позиции от рецептата са медицински изделия от различен тип: \r\n"
                                  "%s\r\n"
                                  "Възможно е рецептата да бъде сторнирана. \r\n"
                                  "Желаете ли да останете в рецептата и да коригирате данните?"),
        },
        {
            .Name = "Some treatments are paid for a limited time",
            .When = LimitedTreatment,
            .Then = Stay("NZOK_CODE",
                         "Според позитивния списък от НЗОК - ексел следните позиции имат \r\n"
                         "ограничена продължителност на лечение: \r\n\r\n"
                         "%s \r\n"
                         "Проверете в рецептурната книжка на пациента за обслужени рецепти, надвишаващи тези "
                         "срокове и \r\n"
                         "преценете дали имате право да изпълните текущата. \r\n\r\n"
                         "Желаете ли да останете в рецептата?"),
        },
    };
    return {.Rules = Rules};
}
