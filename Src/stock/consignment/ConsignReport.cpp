#include "Src/stock/consignment/ConsignReport.h"

#include "Platform/values/Currency.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/reports/NamedReports.h"

void TConsignReport::SuggestPeriod()
{
    const TParams Supplier{{"ID", SupplierID}};
    const QDate Today = N18Date();
    const QDate LastEnd =
        GetQueryValue("SELECT MAX(END_DATE) FROM CONSIGN_REPORT WHERE SUPPLIER_ID = :ID", Supplier).toDate();
    const QDate FirstDelivery =
        GetQueryValue("SELECT MIN(DEL_DATE) FROM DELIVERY WHERE DEL_TYPE_ID = 3 AND SUPPLIER_ID = :ID",
                      Supplier)
            .toDate();
    BeginDate = LastEnd.isValid()         ? std::min(LastEnd, Today).addDays(1)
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
    int NewID = -1;
    ChangeDatabase({lkSales, lkSaleCorrections, lkConsignmentReports}, [&] {
        TParams Report{{"SUPPLIER", SupplierID},
                       {"BEGIN_DATE", BeginDate.startOfDay()},
                       {"END_DATE", QDateTime(EndDate, QTime(23, 59, 59))}};
        const auto Total = GetQueryValue(R"(SELECT SUM(TOTAL_BUY_PRICE)
                                            FROM SP_SPR_CONSIGN_REPORT(:BEGIN_DATE, :END_DATE, :SUPPLIER, -1))",
                                         Report)
                               .value<Currency>();
        if (Total.IsZero())
            return;
        NewID = NextID("CONSIGN_REPORT_ID");
        Report += {"ID", NewID};
        ExecSQL(
            R"(INSERT INTO CONSIGN_REPORT (ID, SUPPLIER_ID, REPORT_DATE, BEGIN_DATE, END_DATE, TOTAL_BUY_PRICE)
                   VALUES (:ID, :SUPPLIER, :REPORT_DATE, :BEGIN_DATE, :END_DATE, :TOTAL))",
            Report + TParams{{"REPORT_DATE", N18Now()}, {"TOTAL", Total}});
        ExecSQL(R"(MERGE INTO SALE_ITEM T
                   USING (SELECT I.ID
                          FROM DELIVERY D
                          JOIN DELIVERY_ITEM L ON L.DELIVERY_ID = D.ID
                          JOIN SALE_ITEM I ON I.DELIVERY_ITEM_ID = L.ID
                          LEFT JOIN SALE S ON S.ID = I.SALE_ID
                          WHERE D.DEL_TYPE_ID = 3 AND D.SUPPLIER_ID = :SUPPLIER AND I.CONSIGN_REPORT_ID IS NULL
                            AND CAST(S.SALE_DATE AS DATE) BETWEEN CAST(:BEGIN_DATE AS DATE) AND CAST(:END_DATE AS DATE)) SOLD
                   ON T.ID = SOLD.ID
                   WHEN MATCHED THEN UPDATE SET CONSIGN_REPORT_ID = :ID)",
                Report);
    });
    ID = NewID;
    return ID > 0;
}

void TConsignReport::Print()
{
    PrintNamedDocument("Отчет по консигнация", *this);
}
