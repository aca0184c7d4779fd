#include "Src/main-window/Services.h"

#include "Src/add-ons/EPrescriptionAddOn.h"
#include "Src/add-ons/PacksAddOn.h"
#include "Src/customers/Customers.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-prescriptions/periods/NZOKRecipesRestrictFormulaForm.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportsMenu.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/Sale.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/special-sales/SpecialSales.h"
#include "Src/stock/Stock.h"
#include "Src/verification/Verification.h"
#include "Src/WS/gateway/ServiceManager.h"

TServices Services;

void ConnectServices()
{
    Services.EnsureAuditorUser = EnsureN18AuditorUser;
    Services.AuditLogin = SetN18AuditorFlag;
    Services.CheckPersonalData = CheckGDPRData;
    SettingsWindows.Promotions = EditPromotionSettings;
    SettingsWindows.NZOKBlanksTemplates = [](TSettingsPages& Pages) { EditBlankTemplates(Pages.window()); };
    SettingsWindows.RecipesFormula = [](TSettingsPages& Pages) {
        TNZOKRecipesRestrictFormulaForm(Pages.window()).ShowModal();
    };
    ConnectVerification();
    Services.InitVerification = InitTVNConnectEMVSOptions;
    Services.CountDeferredVerifications = CountDeferredVerifications;
    Services.RunGateway = RunTVNConnectServiceEvent;
    ConnectEPrescriptions();
    ConnectEPrescriptionSales();
    SaleAddOns = {MakePacksAddOn, MakeEPrescriptionAddOn};
    ConnectSpecialSales();
    CreditNoteHooks.LoadPrescription = LoadPrescription;
    ConnectNZOKDialogs();
    FundListHooks.ShowFreePrescriptionCount = ShowFreePrescriptionCount;
    IssueHooks = {TransferIssueDocumentToSale, PrintIssuePackingList};
    OpenInactiveArticles = ShowInactiveArticles;
    RegisterReportCatalogue();
    Services.FillReportMenu = FillReportsMenu;
}
