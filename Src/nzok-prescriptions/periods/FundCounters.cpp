#include "Src/nzok-prescriptions/periods/FundCounters.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/settings/AppGeneralOptions.h"

static int CountInHalfMonth(QDate Day, const QString& What)
{
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    return GetQueryValue("SELECT COUNT(" + What + R"()
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.SALE_TYPE_ID + 0 = 2 AND S.SALE_DATE >= :FROM_DATE AND S.SALE_DATE < :TO_DATE)",
                         {{"FROM_DATE", First}, {"TO_DATE", Last.addDays(1)}})
        .toInt();
}

int CountNZOKPrescriptionsInHalfMonth(QDate Day)
{
    return CountInHalfMonth(Day, "*");
}

int CountReturnedPrescriptionsInHalfMonth(QDate Day)
{
    return CountInHalfMonth(Day, "NULLIF(N.IS_STORNED, 'F')");
}

QStringList ListNZOKQuantityPerPackProblems(QDate First, QDate Last)
{
    if (GeneralOptions->UseNZOKReportQntRecalc2020())
        return {};
    return FillStringsFromQuery(R"(
        SELECT NZOK_CODE || ' ' || AARTICLE_CYR_NAME LINE
        FROM SP_CHECK_ART_NZOK_QNT_PER_PACK(:FROM_DATE, :TO_DATE)
        ORDER BY AARTICLE_CYR_NAME)",
                                "LINE", {{"FROM_DATE", First}, {"TO_DATE", Last.addDays(1)}});
}
