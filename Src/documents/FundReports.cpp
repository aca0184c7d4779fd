#include "Src/documents/FundReports.h"

#include "Platform/values/Format.h"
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
    const QDate Day =
        GetQueryValue("SELECT S.SALE_DATE FROM SALE S JOIN PRESCRIPTION P ON P.ID = S.ID WHERE S.ID = :ID",
                      {{"ID", SaleID}})
            .toDate();
    if (!Day.isValid())
        return false;
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    if (!IsNZOKHalfMonthReportDoneFor(Last.addDays(1), First, Last))
        return false;
    const QVariantList Reports = GetQueryValue(R"(
        SELECT COUNT(*), COUNT(COALESCE(PIS_FILE_ID, CAST(SENDING_SINCE AS VARCHAR(30))))
        FROM NHIF_REPORT_XML_DATA
        WHERE CAST(FROM_DATE AS DATE) = :FIRST_DAY AND CAST(TO_DATE AS DATE) = :LAST_DAY)",
                                               {{"FIRST_DAY", First}, {"LAST_DAY", Last}})
                                     .toList();
    if (Reports[0].toInt() > 0)
        return Reports[1].toInt() > 0 &&
               !QueryHasRows("SELECT 1 FROM UNREPORTED_PRESCRIPTION WHERE ID = :ID", {{"ID", SaleID}});
    // A report that is only written to a folder counts as handed in.
    return !QueryHasRows(R"(
        SELECT 1
        FROM REPORTABLE_PRESCRIPTION
        WHERE ID = :ID AND COMPLETED_AT > (SELECT MAX(GEN_DATE)
                                           FROM RZOK_REPORT_STAT
                                           WHERE PERIOD_START = :FIRST_DAY AND PERIOD_END = :LAST_DAY))",
                         {{"ID", SaleID}, {"FIRST_DAY", First}, {"LAST_DAY", Last}});
}

QString UnreportedPrescriptionNos(QDate First, QDate Last)
{
    constexpr int Shown = 10;
    const auto Missing = OpenQuery(R"(
        SELECT PRESCRIPTION_NO
        FROM UNREPORTED_PRESCRIPTION
        WHERE SALE_DATE >= :SINCE AND SALE_DATE < :UNTIL AND IS_COMPLETE = 'T'
        ORDER BY PRESCRIPTION_NO)",
                                   {{"SINCE", First}, {"UNTIL", Last.addDays(1)}});
    QStringList Nos;
    for (; !Missing->IsEof() && Nos.size() < Shown; Missing->Next())
        Nos << Missing->Field(0).AsString();
    const int Others = Missing->RowCount() - Nos.size();
    return Nos.join(", ") + (Others > 0 ? Format(" и още %d", {Others}) : QString());
}
