#include "Src/nzok-prescriptions/periods/FundCounters.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/settings/AppGeneralOptions.h"

int CountNZOKPrescriptionsInHalfMonth(QDate Day)
{
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    return GetQueryValue(R"(
        SELECT COUNT(*)
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        WHERE S.SALE_TYPE_ID + 0 = 2 AND S.SALE_DATE >= :FROM_DATE AND S.SALE_DATE < :TO_DATE)",
                         {{"FROM_DATE", First}, {"TO_DATE", Last.addDays(1)}})
        .toInt();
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

bool IsNZOKHalfMonthReportDone(QDate Day, QDate& PeriodStart, QDate& PeriodEnd, QVariant& InvoiceNo)
{
    PeriodEnd = Day.addDays(-1);
    PeriodStart = QDate(PeriodEnd.year(), PeriodEnd.month(), Day.day() == 1 ? 16 : 1);
    const auto Report = OpenQuery(R"(
        SELECT FIRST 1 INVOICE_NO, GEN_DATE
        FROM RZOK_REPORT_STAT
        WHERE PERIOD_START = :PERIOD_START AND PERIOD_END = :PERIOD_END
        ORDER BY ID DESC)",
                                  {{"PERIOD_START", PeriodStart}, {"PERIOD_END", PeriodEnd}});
    const int DaysEarly =
        std::max(GeneralOptions->NZOKReportIsDoneLessThanNumOfDaysBeforePeriodEnds() - 2, 0);
    const bool IsDone =
        !Report->IsEmpty() && (*Report)["GEN_DATE"].Value().toDate() >= PeriodEnd.addDays(-DaysEarly);
    InvoiceNo = IsDone ? (*Report)["INVOICE_NO"].Value() : QVariant();
    return IsDone;
}

bool IsNZOKHalfMonthReportDoneFor(QDate Day, QDate& PeriodStart, QDate& PeriodEnd)
{
    QVariant InvoiceNo;
    return IsNZOKHalfMonthReportDone(Day, PeriodStart, PeriodEnd, InvoiceNo);
}
