#include "Src/back-office/BackOffice.h"
#include "Src/core/DeliveryFiles.h"
#include "Src/core/Services.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/fiscal/older-registers/DatecsFP3530.h"
#include "Src/main-window/Services.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"
#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/Sale.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/stock/Stock.h"

// A hook by which a lower floor starts something above itself does nothing until it is filled. When you fill
// one, take it out of this list. The hook for the printer's server is filled by the device.
TEST(Hooks, AreFilledByTheFloorsAbove)
{
    ConnectServices();
    QStringList Empty;
#define HOOK(NAME)                                                                                           \
    if (!NAME)                                                                                               \
    Empty += #NAME
    HOOK(CheckDeliveryFiles);
    HOOK(CheckUnsentSespaData);
    HOOK(ConnectFP3530Server);
    HOOK(CreditNoteHooks.LoadDrugSale);
    HOOK(CreditNoteHooks.LoadPrescription);
    HOOK(DownloadDistributorCatalogue);
    HOOK(EditSupplierOrderSettings);
    HOOK(FundListHooks.DownloadFundDrugList);
    HOOK(FundListHooks.RenewRequestedPeriods);
    HOOK(FundListHooks.ShowFreePrescriptionCount);
    HOOK(IssueHooks.PrintPackingList);
    HOOK(IssueHooks.TransferToSale);
    HOOK(OfferDeliveryFiles);
    HOOK(OpenInactiveArticles);
    HOOK(OpenSupplierCatalogue);
    HOOK(SalesListHooks.AnnulDispense);
    HOOK(SalesListHooks.NewDrugSale);
    HOOK(SalesListHooks.NewVeteranSale);
    HOOK(SalesListHooks.NewWholesale);
    HOOK(SalesListHooks.RegisterLoyaltySale);
    HOOK(SalesListHooks.SelectPartnerOrder);
    HOOK(SearchSespaRecipient);
    HOOK(SearchSespaWholesaler);
    HOOK(Services.AuditLogin);
    HOOK(Services.ChangeFundPacks);
    HOOK(Services.CheckForUpdates);
    HOOK(Services.CheckFundUpdates);
    HOOK(Services.CheckNews);
    HOOK(Services.CheckPersonalData);
    HOOK(Services.CountDeferredVerifications);
    HOOK(Services.EnsureAuditorUser);
    HOOK(Services.FillReportMenu);
    HOOK(Services.InitVerification);
    HOOK(Services.RunGateway);
    HOOK(Services.UpdateCardProducts);
    HOOK(Services.UpdateFundNotes);
    HOOK(SettingsWindows.EMVSSettings);
    HOOK(SettingsWindows.EMVSTest);
    HOOK(SettingsWindows.NZOKBlanksTemplates);
    HOOK(SettingsWindows.NZOKSpecData);
    HOOK(SettingsWindows.Promotions);
    HOOK(SettingsWindows.RecipesFormula);
    HOOK(SettingsWindows.TestPrescriberCheck);
    HOOK(SettingsWindows.WorkingMode);
    HOOK(SpecificationHooks.EnsureNZOKArticleUpdateForPeriod);
    HOOK(SpecificationHooks.ExecuteNZOKSpecDataDialog);
    HOOK(SpecificationHooks.ReadStoredFundEInvoice);
#undef HOOK
    EXPECT_EQ(Empty.join('\n'), R"(ConnectFP3530Server)");
}
