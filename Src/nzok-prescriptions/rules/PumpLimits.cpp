// Limits for consumables of an insulin pump: the fund pays them up to a sum for each patient in thirty days.

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"
#include "Src/nzok-prescriptions/rules/NZOKReimbursationLimitForm.h"

namespace {

enum EPumpProduct { SetsAndReservoirs = 5, Sensors = 8 }; // values of MEDICAL_ARTICLE_TYPE_ID

const char ConsumablesExplanation[] =
    "Ограничения в нивото на заплащане на медицински изделия, \r\n"
    "прилагани с инсулинови помпи: \r\n"
    "Въведен е месечен стойностен лимит за ЗЗОЛ в размер на %.2f лв. за 10 броя \r\n"
    "от всеки вид медицинско изделие (инфузионен сет и резервоар за инсулин).\r\n"
    "В случаите на отпускане на тези медицински изделия програмата разрешава \r\n"
    "ръчна корекция на стойността, заплащана от НЗОК. Всяка стойност, \r\n"
    "надвишаваща %.2f лв. се доплаща от ЗОЛ.\r\n"
    "Трябва да бъдат спазени следните условия: \r\n"
    "  - продуктите се отпускат по протокол - не следва да се променя броя на \r\n"
    "    продуктите, вписан в протокола; \r\n"
    "  - продуктите трябва да са предписани на една рецептурна бланка; \r\n"
    "  - да се запазва крайната продажна цена на отпуснатото медицинско изделие (цена "
    "аптека);\r\n"
    "Стойността на заплащане от НЗОК на медицинските изделия се намалява в \r\n"
    "съответствие със зададените стойностни лимити. ";

const char SensorsExplanation[] =
    "Ограничения в нивото на заплащане на медицинско изделие сензор за инсулинова помпа, \r\n"
    "прилагано с инсулинови помпи: \r\n"
    "Въведен е стойностен лимит за ЗЗОЛ за 30 дни в размер до %.2f лв. за до 5 броя МИ "
    "(сензор).\r\n"
    "Трябва да бъдат спазени следните условия: \r\n"
    "  - продуктите се отпускат по протокол - не следва да се променя броя на \r\n"
    "    продуктите, вписан в протокола; \r\n"
    "  - да се запазва броя на отпуснатото количество бройки/опаковки;\r\n"
    "Забележка :\r\n"
    "В случай на издаден протокол, съдържащ и трите, заплащани от НЗОК, медицински изделия, \r\n"
    "прилагани с инсулинови помпи (инсулинови сетове, инсулинови резервоари и сензори), \r\n"
    "може да бъде издадена една рецепурна бланка, като при отпускането им следва да се следят "
    "\r\n"
    "поотделно определените месечни стойностни лимити (%.2f лв. за 10 броя от всеки вид "
    "инфузионен сет \r\n"
    "и резервоар за инсулин и до %.2f лв. за до 5 броя сензора).";

Currency PumpLimit(EPumpProduct Kind)
{
    return Kind == Sensors ? GeneralOptions->ReimbursationLimitInsulinPumpSensors()
                           : GeneralOptions->ReimbursationLimitInsulinSetsAndTanks();
}

QList<TPrescriptionItem*> PumpLines(EPumpProduct Kind, const TCase& C)
{
    return C.Lines([&](auto& Line) {
        return Kind == Sensors ? Line.Article.PRODUCT_GROUP_ID() == pgDevices &&
                                     Line.Article.MEDICAL_ARTICLE_TYPE_ID() == Sensors
                               : Line.IsPumpConsumable();
    });
}

// What the fund has paid for the patient's consumables before. Sets and reservoirs can also be told by the
// name of their measure.
Currency PaidForPumpBefore(EPumpProduct Kind, const TCase& C)
{
    const QDate Last = C.Rp.IsNew() ? N18Date() : C.Day;
    return GetQueryValue(R"(
        SELECT SUM(CAST(SI.GIVEN_QUANTITY * PRI.UNIT_REIMBURSATION_PRICE AS NUMERIC(15, 2)) / CAST(M.FACTOR AS NUMERIC(15, 2)))
        FROM SALE S
        LEFT JOIN N18_SALE NS ON NS.ID = S.ID
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN PRESCRIPTION_ITEM PRI ON PRI.ID = SI.ID
        JOIN ARTICLE_NZOK AN ON AN.ID = SI.ARTICLE_ID
        JOIN MEASURE M ON M.ARTICLE_ID = AN.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN SP_GET_ART_NZOK_HIST(S.SALE_DATE, AN.NZOK_CODE) H ON TRUE
        WHERE S.CUSTOMER_ID = :PATIENT AND S.SALE_DATE >= :FROM_DATE AND S.SALE_DATE < :TO_DATE AND S.ID <> :SALE
          AND NS.IS_STORNED IS DISTINCT FROM 'T'
          AND (H.MEDICAL_ARTICLE_TYPE_ID = :KIND OR :KIND = 5 AND EXISTS (
                   SELECT 1
                   FROM MEASURE OWN
                   JOIN MEASURE_NAME MN ON MN.ID = OWN.MEASURE_NAME_ID
                   WHERE OWN.ARTICLE_ID = AN.ID
                     AND (MN.NAME CONTAINING 'инфузионен сет' OR MN.NAME CONTAINING 'инсулинов резервоар'))))",
                         {{"PATIENT", C.Rp.Customer.ID()},
                          {"FROM_DATE", Last.addDays(-29)},
                          {"TO_DATE", Last.addDays(1)},
                          {"SALE", C.Rp.ID()},
                          {"KIND", int(Kind)}})
        .value<Currency>();
}

TBreach AbovePumpLimit(EPumpProduct Kind, const TCase& C)
{
    const auto Lines = PumpLines(Kind, C);
    if (Lines.isEmpty())
        return {};
    Currency Now;
    for (const TPrescriptionItem* Line : Lines)
        Now += Line->ReimbursationPrice();
    const Currency Before = PaidForPumpBefore(Kind, C), Excess = Before + Now - PumpLimit(Kind);
    return If(Excess >= Currency::FromUnits(100), {PumpLimit(Kind), Excess, Before, Now});
}

void LowerFundShare(EPumpProduct Kind, const TCase& C)
{
    const Currency Limit = PumpLimit(Kind);
    const QString Explanation = Kind == Sensors
                                    ? Format(SensorsExplanation, {Limit, PumpLimit(SetsAndReservoirs), Limit})
                                    : Format(ConsumablesExplanation, {Limit, Limit});
    TNZOKReimbursationLimitForm(C.Rp, PumpLines(Kind, C), Explanation, Limit, PaidForPumpBefore(Kind, C))
        .Execute();
}

} // namespace

TFundChapter PumpLimits()
{
    const std::vector<TFundRule> Rules = {
        {
            .Name = "Infusion sets and reservoirs stay within their limit",
            .When = [](const TCase& C) { return AbovePumpLimit(SetsAndReservoirs, C); },
            .Then = Stay(
                "NZOK_CODE",
                "Според изискванията на НЗОК, касаещи медицинските изделия, прилагани с инсулинови "
                "помпи:\r\n\r\n"
                "Въведен е месечен стойностен лимит за ЗЗОЛ в размер на %.2f лв. за 10 броя от всеки вид \r\n"
                "медицинско изделие (инфузионен сет и резервоар за инсулин).\r\n\r\n"
                "Лимитът за пациента е надвишен с %.2f лв. (%.2f лв. - от предишни рецепти, %.2f лв. - от "
                "текущата)\r\n\r\n"
                "РЕЦЕПТАТА ЩЕ БЪДЕ СТОРНИРАНА!\r\n"
                "Желаете ли да промените реимбурсните нива в съответствие с изискванията?"),
            .OnStaying = [](const TCase& C) { LowerFundShare(SetsAndReservoirs, C); },
            .LowersFundShare = true,
        },
        {
            .Name = "Sensors stay within their limit",
            .When = [](const TCase& C) { return AbovePumpLimit(Sensors, C); },
            .Then = Stay(
                "NZOK_CODE",
                "Според изискванията на НЗОК, касаещи медицинските изделия - сензори за инсулинова "
                "помпа:\r\n\r\n"
                "Въведен е месечен стойностен лимит за ЗЗОЛ в размер на %.2f лв. за 5 броя МИ (сензор). "
                "\r\n\r\n"
                "Лимитът за пациента е надвишен с %.2f лв. (%.2f лв. - от предишни рецепти, %.2f лв. - от "
                "текущата)\r\n\r\n"
                "РЕЦЕПТАТА ЩЕ БЪДЕ СТОРНИРАНА!\r\n"
                "Желаете ли да промените реимбурсните нива в съответствие с изискванията?"),
            .OnStaying = [](const TCase& C) { LowerFundShare(Sensors, C); },
            .LowersFundShare = true,
        },
    };
    return {.Rules = Rules};
}
