#include "Src/report-catalogue/ReportCatalogue.h"

#include "Src/core/Services.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/report-catalogue/deliveries/DeliveryReports.h"
#include "Src/report-catalogue/drugs/DrugReports.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/report-catalogue/inventories/InventoryReports.h"
#include "Src/report-catalogue/invoices/Invoices.h"
#include "Src/report-catalogue/issues/IssuePrintout.h"
#include "Src/report-catalogue/purchases/PurchaseReports.h"
#include "Src/report-catalogue/sales/SalesReports.h"
#include "Src/report-catalogue/stock/StockReports.h"
#include "Src/reports/catalogue/ReportsMenu.h"

#include <utility>

void RegisterReportCatalogue()
{
    if (static bool Done = false; std::exchange(Done, true))
        return;
    RegisterDeliveryReports();
    RegisterDrugReports();
    RegisterDispensedMedicines();
    RegisterFundBlank();
    RegisterFundMoves();
    RegisterFundPriceLists();
    RegisterFundProducts();
    RegisterFundSales();
    RegisterInsuranceStatusReport();
    RegisterInventoryReports();
    RegisterInvoices();
    RegisterIssuePrintout();
    RegisterPurchaseReports();
    RegisterSalesReports();
    RegisterSpecifications();
    RegisterStockReports();
    RegisterVeteranReports();
}

void ConnectReportCatalogue()
{
    RegisterReportCatalogue();
    Services.FillReportMenu = FillReportsMenu;
    SpecificationHooks.EnsureNZOKArticleUpdateForPeriod = EnsureNZOKArticleUpdateForPeriod;
    FundListHooks.ShowFreePrescriptionCount = ShowFreePrescriptionCount;
    ConnectNZOKSpecifications();
}
