#include "Src/stock/consignment/ConsignReport.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/reports/NamedReports.h"

void TConsignReport::SuggestPeriod()
{
    const TParams Supplier{{"ID", SupplierID}};
    const QDate Today = N18Date();
    // What was sold on the day of a report, but after it, is still to be reported. No line counts twice.
    const QDate Reported =
        GetQueryValue(R"(SELECT MAX(MINVALUE(CAST(END_DATE AS DATE) + 1, CAST(REPORT_DATE AS DATE)))
                         FROM CONSIGN_REPORT
                         WHERE SUPPLIER_ID = :ID)",
                      Supplier)
            .toDate();
    const QDate FirstDelivery =
        GetQueryValue("SELECT MIN(DEL_DATE) FROM DELIVERY WHERE DEL_TYPE_ID = 3 AND SUPPLIER_ID = :ID",
                      Supplier)
            .toDate();
    BeginDate = Reported.isValid()        ? std::min(Reported, Today)
                : FirstDelivery.isValid() ? FirstDelivery
                                          : Today.addDays(1 - Today.day());
    EndDate = std::max(Today, BeginDate);
}

void TConsignReport::Load(int ReportID)
{
    const QVariantList Period =
        GetQueryValue("SELECT BEGIN_DATE, END_DATE FROM CONSIGN_REPORT WHERE ID = :ID", {{"ID", ReportID}})
            .toList();
    ID = ReportID;
    BeginDate = Period.value(0).toDate();
    EndDate = Period.value(1).toDate();
}

bool TConsignReport::Save()
{
    if (EndDate < BeginDate)
        throw EError("Крайната дата е по-ранна от началната!");
    int NewID = -1;
    ChangeDatabase({lkSales, lkSaleCorrections, lkConsignmentReports}, [&] {
        NewID =
            GetQueryValue(
                "SELECT REPORT_ID FROM SP_SAVE_CONSIGN_REPORT(:FIRST_DAY, :LAST_DAY, :SUPPLIER, :MADE_AT)",
                {{"FIRST_DAY", BeginDate},
                 {"LAST_DAY", EndDate},
                 {"SUPPLIER", SupplierID},
                 {"MADE_AT", N18Now()}})
                .toInt();
    });
    ID = NewID;
    return ID > 0;
}

void TConsignReport::Print()
{
    PrintNamedDocument("Отчет по консигнация", *this);
}
