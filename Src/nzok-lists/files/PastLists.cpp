#include "Src/nzok-lists/files/PastLists.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"

#include <array>

namespace {

struct TPastList {
    const char* Kind; // as FN_HAS_FUND_LIST calls it
    QStringList Keep;
};

// Copies the names of the medicines from the last list: reports of the half-month need them.
constexpr char KeepNames[] = R"(
    INSERT INTO NHIF_ART_NZOK_NAME_HIST (
        ID, NHIF_PERIOD_ID, NZOK_CODE, TRADE_NAME, ACTIVE_QUANTITY, PACKING, DRUG_FORM, FULL_NAME)
    SELECT NEXT VALUE FOR NHIF_ART_NZOK_NAME_HIST_ID, CAST(:PERIOD AS INTEGER),
           NZOK_CODE, TRADE_NAME, ACTIVE_QUANTITY, PACKING, DRUG_FORM, FULL_NAME
    FROM NHIF_ART_NZOK_NAME_HIST
    WHERE NHIF_PERIOD_ID = (SELECT FIRST 1 P.ID
                            FROM NHIF_PERIOD P
                            WHERE P.START_DATE <= (SELECT START_DATE FROM NHIF_PERIOD WHERE ID = :PERIOD)
                              AND EXISTS (SELECT 1 FROM NHIF_ART_NZOK_NAME_HIST N WHERE N.NHIF_PERIOD_ID = P.ID)
                            ORDER BY P.START_DATE DESC)
      AND NHIF_PERIOD_ID <> :PERIOD)";

const std::array<TPastList, 5> PastLists{{
    {"MEDICINES", {"EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(:PERIOD)", KeepNames}},
    {"LINKS", {R"(
        INSERT INTO NHIF_DRUG_DIS_HIST (ID, NHIF_PERIOD_ID, MKB, NZOK_CODE)
        SELECT NEXT VALUE FOR NHIF_DRUG_DIS_HIST_ID, CAST(:PERIOD AS INTEGER), MKB, NZOK_CODE FROM DRUG_DISEASE)"}},
    {"AGES", {R"(
        INSERT INTO NHIF_DRUG_DIS_AGE_HIST (ID, NHIF_PERIOD_ID, MKB, NZOK_CODE, MIN_AGE, MAX_AGE)
        SELECT NEXT VALUE FOR NHIF_DRUG_DIS_AGE_HIST_ID, CAST(:PERIOD AS INTEGER), MKB, NZOK_CODE, MIN_AGE, MAX_AGE
        FROM DRUG_DISEASE_AGE)"}},
    {"DISEASES", {R"(
        INSERT INTO NHIF_DIS_HIST (ID, NHIF_PERIOD_ID, MKB, NAME, IS_ACTIVE, IS_CHRONIC)
        SELECT NEXT VALUE FOR NHIF_DIS_HIST_ID, CAST(:PERIOD AS INTEGER), MKB, NAME, IS_ACTIVE, IS_CHRONIC FROM DISEASE)"}},
    {"SUPPLIERS", {R"(
        INSERT INTO NHIF_SUPPLIER_HIST (ID, NHIF_PERIOD_ID, STICKER)
        SELECT NEXT VALUE FOR NHIF_SUPPLIER_HIST_ID, CAST(:PERIOD AS INTEGER), STICKER
        FROM SUPPLIER
        WHERE IS_NZOK_SUPPLIER = 'T')"}},
}};

} // namespace

void KeepPresentList(EPastList List, QDate Next)
{
    const TPastList& Past = PastLists.at(static_cast<size_t>(List));
    QDate First, Last, Before, BeforeEnd;
    GetHalfMonthPeriod(std::min(N18Date(), Next.addDays(-1)), First, Last);
    GetHalfMonthPeriod(First.addDays(-1), Before, BeforeEnd);
    for (const auto& [Start, End] : {std::pair(Before, BeforeEnd), {First, Last}}) {
        if (QueryHasRows("SELECT 1 FROM NHIF_PERIOD WHERE START_DATE >= :FIRST_DAY AND FN_HAS_FUND_LIST(:KIND, ID)",
                         {{"KIND", Past.Kind}, {"FIRST_DAY", Start}}))
            continue; // the present list is for that half-month, or for a later one
        int Period = FindNHIFPeriod(Start, End);
        if (Period < 0) {
            Period = GenerateNHIFPeriod(Start, End);
            ExecSQL("UPDATE NHIF_PERIOD SET IS_KEPT = 'T' WHERE ID = :PERIOD", {{"PERIOD", Period}});
        }
        for (const QString& Sql : Past.Keep)
            ExecSQL(Sql, {{"PERIOD", Period}});
    }
}
