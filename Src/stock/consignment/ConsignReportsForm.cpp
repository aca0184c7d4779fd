#include "Src/stock/consignment/ConsignReportsForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/stock/consignment/ConsignReport.h"
#include "Src/stock/Stock.h"

#include <QLabel>

TConsignReportsForm::TConsignReportsForm(int SupplierID, QWidget* Owner)
    : TGridForm("Отчети по консигнация - " + GetSupplierName(SupplierID), Owner),
      FSupplierID(SupplierID),
      FReports(CreateQuery(R"(SELECT ID, REPORT_DATE, BEGIN_DATE, END_DATE, TOTAL_BUY_PRICE
                              FROM CONSIGN_REPORT
                              WHERE SUPPLIER_ID = :SUPPLIER AND REPORT_DATE >= :START_DATE AND REPORT_DATE < :END_DATE
                              ORDER BY REPORT_DATE)",
                           {{"SUPPLIER", SupplierID}}))
{
    acAdd->Right = acRefresh->Right = raSalesList;
    dtpFrom->setDateTime(N18Date().addDays(1 - N18Date().day()).startOfDay());
    dtpTo->setDateTime({N18Date(), QTime(23, 59)});
    FReports->KeyFields = "ID";
    dgrReports->SetDataSet(FReports.get());
    dgrReports->setTabKeyNavigation(false);
    ServeGrid(dgrReports);

    auto* Refusal = new QLabel("Отнето право за преглед на списъка");
    Lay({{"От:", dtpFrom, "до:", dtpTo, acRefresh}, {dgrReports}, {Refusal}, {acAdd, acPrint, acClose}});
    (HasRight(raSalesList) ? static_cast<QWidget*>(Refusal) : dgrReports)->hide();
    FitToColumns();
    FormStore.RestorePlacement();
    acRefresh->Execute();
}

void TConsignReportsForm::acRefreshExecute()
{
    dgrReports->setFocus();
    FReports->SetParam("START_DATE", dtpFrom->dateTime());
    FReports->SetParam("END_DATE", dtpTo->dateTime().addSecs(60)); // includes the last minute
    FReports->IsOpen() ? FReports->Refresh() : FReports->Open();
}

void TConsignReportsForm::acAddExecute()
{
    TConsignReport Report(FSupplierID);
    Report.SuggestPeriod();
    if (!SelectDatePeriod(Report.BeginDate, Report.EndDate, "Избор на период"))
        return;
    if (!Report.Save()) {
        ShowInfo("В избрания период няма неотчетени продажби на стоки от този доставчик.");
        return;
    }
    acRefreshExecute();
    FReports->Locate("ID", Report.ID);
    Report.Print();
}

void TConsignReportsForm::PrintRows()
{
    TConsignReport Report(FSupplierID);
    Report.Load((*FReports)["ID"].AsInteger());
    Report.Print();
}

void ShowConsignmentReports()
{
    int SupplierID = -1;
    if (MainWindow->ShowMDIChildByName("ConsignReportsForm") || !SelectSupplier(SupplierID))
        return;
    auto* Reports = new TConsignReportsForm(SupplierID);
    Reports->setObjectName("ConsignReportsForm");
    MainWindow->ShowMDIChild(Reports);
}
