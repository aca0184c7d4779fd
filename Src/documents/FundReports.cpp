#include "Src/documents/FundReports.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/settings/AppGeneralOptions.h"

// False for a report that was made long before its period ended: that was a trial.
static bool IsInTime(const QDateTime& Made, QDate PeriodEnd)
{
    const int DaysEarly =
        std::max(GeneralOptions->NZOKReportIsDoneLessThanNumOfDaysBeforePeriodEnds() - 2, 0);
    return Made.date() >= PeriodEnd.addDays(-DaysEarly);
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
    const bool IsDone = !Report->IsEmpty() && IsInTime((*Report)["GEN_DATE"].AsDateTime(), PeriodEnd);
    InvoiceNo = IsDone ? (*Report)["INVOICE_NO"].Value() : QVariant();
    return IsDone;
}

bool IsNZOKHalfMonthReportDoneFor(QDate Day, QDate& PeriodStart, QDate& PeriodEnd)
{
    QVariant InvoiceNo;
    return IsNZOKHalfMonthReportDone(Day, PeriodStart, PeriodEnd, InvoiceNo);
}

bool IsInFundReport(int SaleID)
{
    return QueryHasRows("SELECT 1 FROM FUND_REPORT_LINE WHERE SALE_ID = :ID", {{"ID", SaleID}});
}

// Whether there is a report from the time before the lines of reports were kept.
static bool HasReportWithoutLines(QDate First, QDate Last)
{
    const QVariant Made = GetQueryValue(R"(
        SELECT MAX(GEN_DATE)
        FROM RZOK_REPORT_STAT R
        WHERE PERIOD_START = :FIRST_DAY AND PERIOD_END = :LAST_DAY
          AND NOT EXISTS (SELECT 1 FROM FUND_REPORT WHERE ID = R.ID))",
                                        {{"FIRST_DAY", First}, {"LAST_DAY", Last}});
    return IsInTime(Made.toDateTime(), Last);
}

bool IsReportedToFund(int SaleID)
{
    if (QueryHasRows("SELECT 1 FROM LINE_AT_FUND WHERE SALE_ID = :ID", {{"ID", SaleID}}))
        return true;
    const QDate Day =
        GetQueryValue("SELECT S.SALE_DATE FROM SALE S JOIN PRESCRIPTION P ON P.ID = S.ID WHERE S.ID = :ID",
                      {{"ID", SaleID}})
            .toDate();
    if (!Day.isValid() ||
        QueryHasRows(
            "SELECT 1 FROM FUND_REPORT WHERE :DAY BETWEEN FIRST_DAY AND LAST_DAY AND IS_AT_FUND = 'T'",
            {{"DAY", Day}}))
        return false;
    // The lines of the report that the fund has may not be known.
    // Then all prescriptions of its period count as reported.
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    return IsAnsweredByFund(First, Last) || HasReportWithoutLines(First, Last);
}

qint64 FundDocumentNoOf(int SaleID)
{
    return GetQueryValue(R"(
        SELECT MAX(I.INVOICE_NO)
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        JOIN RZOK_INVOICE I ON CAST(S.SALE_DATE AS DATE) BETWEEN CAST(I.PERIOD_START AS DATE) AND CAST(I.PERIOD_END AS DATE)
        WHERE S.ID = :ID)",
                         {{"ID", SaleID}})
        .toLongLong();
}

bool IsAnsweredByFund(QDate First, QDate Last)
{
    return QueryHasRows("SELECT 1 FROM NHIF_REPORT_MN_DATA WHERE DATE_FROM >= :SINCE AND DATE_TO < :UNTIL",
                        {{"SINCE", First}, {"UNTIL", Last.addDays(1)}});
}

static QString FirstNos(TQuery& Prescriptions)
{
    constexpr int Shown = 10;
    QStringList Nos;
    for (; !Prescriptions.IsEof() && Nos.size() < Shown; Prescriptions.Next())
        Nos << Prescriptions.Field(0).AsString();
    const int Others = Prescriptions.RowCount() - Nos.size();
    return Nos.join(", ") + (Others > 0 ? Format(" и още %d", {Others}) : QString());
}

QString UnreportedPrescriptionNos(QDate First, QDate Last)
{
    return FirstNos(*OpenQuery(R"(
        SELECT P.PRESCRIPTION_NO
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN PRESCRIPTION_ADD A ON A.ID = S.ID
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2 AND S.CUSTOMER_ID + 0 <> 0
          AND A.IS_CHECKED IS DISTINCT FROM 'F' AND N.IS_STORNED IS DISTINCT FROM 'T'
          AND EXISTS (SELECT 1 FROM SALE_ITEM WHERE SALE_ID = S.ID AND IS_STORNED IS DISTINCT FROM 'T')
          AND EXISTS (SELECT 1 FROM FUND_REPORT
                      WHERE IS_AT_FUND = 'T' AND CAST(S.SALE_DATE AS DATE) BETWEEN FIRST_DAY AND LAST_DAY)
          AND NOT EXISTS (SELECT 1 FROM LINE_AT_FUND WHERE SALE_ID = S.ID)
        ORDER BY P.PRESCRIPTION_NO)",
                               {{"SINCE", First}, {"UNTIL", Last.addDays(1)}}));
}

QString ReturnedAfterReport(QDate First, QDate Last)
{
    return FirstNos(*OpenQuery(R"(
        SELECT DISTINCT P.PRESCRIPTION_NO
        FROM LINE_AT_FUND L
        JOIN N18_SALE N ON N.ID = L.SALE_ID AND N.IS_STORNED = 'T'
        JOIN PRESCRIPTION P ON P.ID = L.SALE_ID
        WHERE L.FIRST_DAY <= :LAST_DAY AND L.LAST_DAY >= :FIRST_DAY
        ORDER BY P.PRESCRIPTION_NO)",
                               {{"FIRST_DAY", First}, {"LAST_DAY", Last}}));
}
