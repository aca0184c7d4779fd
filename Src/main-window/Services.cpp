#include "Src/main-window/Services.h"

#include "Src/add-ons/AddOns.h"
#include "Src/chain/loyalty/LoyaltyProgramme.h"
#include "Src/chain/orders/ChainOrders.h"
#include "Src/customers/Customers.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/maker/Maker.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-prescriptions/FundPrescriptions.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/orders/Orders.h"
#include "Src/partners/Partners.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/sale/Sale.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/special-sales/SpecialSales.h"
#include "Src/stock/Stock.h"
#include "Src/verification/Verification.h"
#include "Src/WS/chain/Chain.h"
#include "Src/WS/gateway/ServiceManager.h"

void ConnectServices()
{
    ConnectSettings();
    ConnectFiscal();
    ConnectGateway();
    ConnectChain();
    ConnectVerification();
    ConnectCustomers();
    ConnectPartners();
    ConnectEPrescriptions();
    ConnectStock();
    ConnectFundPrescriptions();
    ConnectSale();
    ConnectSpecialSales();
    ConnectNZOKDialogs();
    ConnectLoyalty();
    ConnectChainOrders();
    ConnectAddOns();
    ConnectFundLists();
    ConnectFundReporting();
    ConnectOrders();
    ConnectMaker();
    ConnectReportCatalogue();
}
