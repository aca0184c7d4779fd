#include "Src/stock/consignment/ConsignReport.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/reports/NamedReports.h"

void TConsignReport::SuggestPeriod()
{
    const QDate Today = N18Date();
    const QDate Oldest = GetQueryValue(R"(SELECT MIN(COALESCE(I.SOLD_AT, S.SALE_DATE))
                                          FROM SP_CONSIGN_LINES(DATE '1900-01-01', :TODAY, :SUPPLIER, -1) L
                                          LEFT JOIN SALE_ITEM I ON I.ID = L.SALE_ITEM_ID
                                          LEFT JOIN SALE S ON S.ID = I.SALE_ID
                                          WHERE L.QUANTITY <> 0)",
                                       {{"TODAY", Today}, {"SUPPLIER", SupplierID}})
                             .toDate();
    BeginDate = Oldest.isValid() ? Oldest : Today;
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
