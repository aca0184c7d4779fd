#include "Src/nzok-reporting/documents/ReportAtFund.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/documents/FundReports.h"
#include "Src/WS/gateway/FundCalls.h"

namespace {

// The half-month of a report. Invalid days for another program's report.
struct THalfMonth {
    explicit THalfMonth(int ReportID)
    {
        const QDate Day =
            GetQueryValue("SELECT FIRST_DAY FROM FUND_REPORT WHERE ID = :ID", {{"ID", ReportID}}).toDate();
        if (Day.isValid())
            GetHalfMonthPeriod(Day, First, Last);
    }

    bool IsKnown() const { return First.isValid(); }
    bool IsAnswered() const { return IsAnsweredByFund(First, Last); }
    TParams Days() const { return {{"SINCE", First}, {"UNTIL", Last.addDays(1)}}; }

    QDate First, Last;
};

// What came back goes back to the fund, too, where its report has it.
void SettleReturned(const THalfMonth& Of)
{
    if (Of.IsAnswered())
        return;
    ExecSQL(R"(
        MERGE INTO SALE_ITEM I
        USING (SELECT S.ID, IIF(EXISTS (SELECT 1 FROM LINE_AT_FUND WHERE SALE_ID = S.ID), 'T', 'F') GOES_BACK
               FROM SALE S
               JOIN PRESCRIPTION P ON P.ID = S.ID
               JOIN N18_SALE N ON N.ID = S.ID AND N.IS_STORNED = 'T'
               WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL) R
        ON I.SALE_ID = R.ID
        WHEN MATCHED THEN UPDATE SET IS_STORNED = R.GOES_BACK)",
            Of.Days());
}

} // namespace

void NoteReportSending(int ReportID, bool IsUnderWay)
{
    // No report is marked when the fund has answered one whose lines aren't known: a later one wouldn't tell
    // all that the fund has.
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE FUND_REPORT R
                   SET IS_AT_FUND = :IS
                   WHERE ID = :ID
                     AND (EXISTS (SELECT 1 FROM FUND_REPORT WHERE FIRST_DAY = R.FIRST_DAY AND IS_AT_FUND = 'T')
                          OR NOT EXISTS (SELECT 1 FROM NHIF_REPORT_MN_DATA
                                         WHERE DATE_FROM >= R.FIRST_DAY AND DATE_TO < R.LAST_DAY + 1)))",
                {{"IS", IsUnderWay}, {"ID", ReportID}});
    });
}

void NoteReportAtFund(int ReportID)
{
    const THalfMonth Of(ReportID);
    if (!Of.IsKnown())
        return;
    ChangeDatabase({lkSales}, [&] {
        if (!Of.IsAnswered())
            ExecSQL("UPDATE FUND_REPORT SET IS_AT_FUND = 'F' WHERE FIRST_DAY >= :SINCE AND FIRST_DAY < :UNTIL",
                    Of.Days());
        NoteReportSending(ReportID, true);
        SettleReturned(Of);
    });
}

int ReportBesides(int ReportID)
{
    return GetQueryValue(R"(SELECT MAX(X.FUND_REPORT_ID)
                            FROM FUND_REPORT R
                            JOIN NHIF_REPORT_XML_DATA X ON CAST(X.FROM_DATE AS DATE) = R.FIRST_DAY
                            WHERE R.ID = :ID AND X.FUND_REPORT_ID <> R.ID AND X.PIS_FILE_ID IS NOT NULL
                              AND X.PIS_RESULTS_STATUS_CODE IS DISTINCT FROM :REFUSED)",
                         {{"ID", ReportID}, {"REFUSED", RefusedByFund}})
        .toInt();
}

QVariant EInvoiceAtFund(QDate First, QDate Last)
{
    return GetQueryValue(R"(SELECT MAX(E_INV_NUMBER)
                            FROM NHIF_REPORT_MN_DATA
                            WHERE DATE_FROM >= :SINCE AND DATE_TO < :UNTIL AND MONTHNOTIF_PIS_FILE_ID IS NOT NULL
                              AND E_INV_PIS_RESULTS_STATUS_CODE IS DISTINCT FROM :REFUSED)",
                         {{"SINCE", First}, {"UNTIL", Last.addDays(1)}, {"REFUSED", RefusedByFund}});
}

QString HowMissingOnesArePaid(QDate First, QDate Last)
{
    return EInvoiceAtFund(First, Last).isNull()
               ? "За да бъдат платени, генерирайте и изпратете отчета отново."
               : "Фактурата за периода вече е изпратена. Попитайте РЗОК как да бъдат платени, и не изпращайте "
                 "нов отчет без нейно указание.";
}

void NoteReportRefused(int ReportID)
{
    const THalfMonth Of(ReportID);
    if (!Of.IsKnown())
        return;
    ChangeDatabase({lkSales}, [&] {
        NoteReportAtFund(ReportBesides(ReportID));
        NoteReportSending(ReportID, false);
        SettleReturned(Of);
    });
}

void NoteAnsweredReport(QDate First)
{
    if (QueryHasRows("SELECT 1 FROM FUND_REPORT WHERE FIRST_DAY = :FIRST AND IS_AT_FUND = 'T'",
                     {{"FIRST", First}}))
        return;
    // Where the fund has refused the last one that was sent, it may have another from before or by hand. If
    // there is no other, it has taken that one after all.
    const QVariant Taken =
        GetQueryValue(R"(SELECT FIRST 1 R.ID
                         FROM FUND_REPORT R
                         LEFT JOIN NHIF_REPORT_XML_DATA X ON X.FUND_REPORT_ID = R.ID
                         WHERE R.FIRST_DAY = :FIRST AND (R.IS_SAVED = 'T' OR X.PIS_FILE_ID IS NOT NULL)
                         ORDER BY IIF(X.PIS_RESULTS_STATUS_CODE = :REFUSED, 1, 0), R.ID DESC)",
                      {{"FIRST", First}, {"REFUSED", RefusedByFund}});
    ExecSQL("UPDATE NHIF_REPORT_XML_DATA SET PIS_RESULTS_STATUS_CODE = NULL WHERE FUND_REPORT_ID = :ID",
            {{"ID", Taken}});
    NoteReportAtFund(Taken.toInt());
}
