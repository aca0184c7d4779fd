#include "Src/core/documents/FundReports.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/settings/AppGeneralOptions.h"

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

bool IsReportedToFund(int SaleID)
{
    const QVariantList Sale = GetQueryValue(R"(
        SELECT S.SALE_DATE, N.REGISTER_DATE
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.ID = :ID)",
                                            {{"ID", SaleID}})
                                  .toList();
    const QDate Day = Sale.value(0).toDate();
    if (!Day.isValid())
        return false;
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    if (!IsNZOKHalfMonthReportDoneFor(Last.addDays(1), First, Last))
        return false;
    const QVariantList Reports = GetQueryValue(R"(
        SELECT COUNT(*), MAX(IIF(PIS_FILE_ID IS NULL AND SENDING_SINCE IS NULL, NULL, XML_GENERATE_DATE))
        FROM NHIF_REPORT_XML_DATA
        WHERE CAST(FROM_DATE AS DATE) = :FIRST_DAY AND CAST(TO_DATE AS DATE) = :LAST_DAY)",
                                               {{"FIRST_DAY", First}, {"LAST_DAY", Last}})
                                     .toList();
    if (Reports[0].toInt() == 0)
        return true; // on paper
    const bool IsEnteredLater = Sale[1].toDateTime() > Reports[1].toDateTime();
    return !Reports[1].isNull() && !IsEnteredLater;
}
