#include "Tests/Shots/Tour.h"

#include "Src/back-office/DBClearOptionsForm.h"
#include "Src/back-office/sql-editor/SQLEditorDetailForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/users/LoginForm.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/customers/Customers.h"
#include "Src/customers/discounts/ClientsPromotionsForm.h"
#include "Src/customers/discounts/CustomerGroupsNomForm.h"
#include "Src/customers/discounts/TierDiscounts.h"
#include "Src/customers/patients/PatientDiseaseForm.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/customers/patients/PatientProtocolEditForm.h"
#include "Src/customers/patients/PatientProtocolsForm.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/editor/PriceCheckForm.h"
#include "Src/deliveries/price-changes/ChangeSalePricesEditDlg.h"
#include "Src/deliveries/price-lists/SupplierPriceListFormatEditDlg.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryResultsDlg.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"
#include "Src/e-prescriptions/windows/SubstitutionDialog.h"
#include "Src/fiscal/windows/PaymentMappingForm.h"
#include "Src/nzok-calculators/PatientEGNPrescrCalcCheckForm.h"
#include "Src/nzok-calculators/PrescriptionCalcForm.h"
#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"
#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"
#include "Src/nzok-prescriptions/blanks/BlankChoiceForm.h"
#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-prescriptions/periods/NZOKRecipesRestrictFormulaForm.h"
#include "Src/nzok-prescriptions/rules/NZOKReimbursationLimitForm.h"
#include "Src/report-catalogue/parameters/MultipleInvDocsLookupForm.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/sale/editor/SalePaymentTypeForm.h"
#include "Src/sale/list/CustomerSalesSelectForm.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/model/SaleQntDistributeDlgForm.h"
#include "Src/sale/Sale.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"
#include "Src/sale/text-mode/DOSSalePrintDlgForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/special-sales/drugs/SaleDrugQntDistributeDlgForm.h"
#include "Src/special-sales/veterans/VeteranGenericaNomForm.h"
#include "Src/stock/inactive/TransferArticleCodesForm.h"
#include "Src/stock/old-protocols/OldProtocolForms.h"
#include "Src/stock/Stock.h"
#include "Src/verification/bulk/BulkOperation.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/verification/windows/TestForm.h"

TEST_F(Shots, Menu)
{
    const QStringList Leaving = {"acExitApplication", "acLogin"};
    const QStringList OtherPrograms = {"acChangeStockPrices", "acDoNZOKUpdateFilesCompare",
                                       "acExportMicroinvest", "acExportBN",
                                       "acExportWorkFlow",    "acExportAJUR",
                                       "acStartBrandel"};
    for (TAction* Action : Main->findChildren<TAction*>(Qt::FindDirectChildrenOnly))
        if (!(Leaving + OtherPrograms).contains(Action->objectName()))
            Run(Action->objectName());
}

// What only a sale in a certain state leads to.
TEST_F(Shots, Counter)
{
    TSale Invoiced;
    Invoiced.Load(GetQueryValue("SELECT MAX(ID) FROM SALE WHERE INVOICE_NO > 0").toInt());
    SalesListHooks.EditWholesale(Invoiced.ID());
    SalesListHooks.FinishWholesale(Invoiced);
    LoadPrescription(GetQueryValue("SELECT MAX(ID) FROM PRESCRIPTION").toInt())->ShowBuyPriceTotals();
    TSaleNZOKEditDlgForm Fund;
    Fund.LoadSale(GetMaxValue("ID", "PRESCRIPTION"));
    Fund.Execute();
    Fund.Prescription().GetItem(0).ExecuteQuantityDistribution();
    ExecutePatientPrescriptionsInfo(Fund.Prescription().Customer.ID(), EEarlierSales::OfFund);
    TNZOKReimbursationLimitForm(Fund.Prescription(), Fund.Prescription().Items(), "Указания", 259, 250)
        .Execute();
    TNZOKRecipesRestrictFormulaForm().ShowModal();
    TPrescriptionBlankTypeParamForm(Fund.Prescription()).ShowModal();
    EditBlankTemplates(nullptr);
    const TDrugSale Drugs(GetMaxValue("ID", "DRUG_SALE"));
    QList<TLot> Lots = LoadLots({.ArticleID = Drugs.Item(0).Article.ID()});
    SalesListHooks.EditDrugSale(Drugs.ID());
    SalesListHooks.RenumberDrugSales();
    TSaleDrugQntDistributeDlgForm::Execute(Drugs.Item(0).Article, Lots, 12);
    WillEnter({"CF110", "28"});
    TPrescriptionCalcForm().ShowModal();
    WillEnter({"CF110", "28"});
    TPrescriptionPriceCalcDlgForm().ShowModal();
    TPatientEGNPrescrCalcCheckForm().ShowModal();
    const TNHISPrescription Prescribed =
        SearchNHISPrescriptions(SearchByNRN, THealthSystem::WhiteNRN, "1").front();
    std::optional<TNHISSubstitution> Substitution;
    ShowNHISPrescriptionPreview(Prescribed);
    ExecuteNHISSubstitutionDialog(Prescribed, 1, {}, Substitution);
    ShowNHISBookletDiagnoses(1, THealthSystem::SampleEGN, Prescribed.Subject.Name);
    TNhifServicesFileStatusDialogForm("Файлът е обработен без грешки.").ShowModal();
    TSaleRestoDialog(Currency(12.4)).ShowModal();
    TSaleNZOKNoForm().ShowNumber(17);
    WillEnter({"1", "2"});
    TDOSSaleEditDlgForm().Execute();
    TDOSSalePrintDlgForm(Invoiced, nullptr).Execute();
    TSalePaymentTypeForm::Execute(Invoiced, false);
    TMultipleSalesByCustomerForm(Invoiced.Customer.ID(), Invoiced.SaleDate().date(),
                                 Invoiced.SaleDate().addDays(-30), Invoiced.SaleDate())
        .ShowModal();
    TCustomerSalesSelectForm(Invoiced.Customer.ID(), Invoiced.SaleDate().addDays(-30), Invoiced.SaleDate())
        .Execute();
    TSale Open;
    Open.EditItem().SetArticle(1);
    Open.EditItem().SetQuantityVisual("2");
    TSaleQntDistributeDlgForm(Open.EditItem()).Execute();
    GeneralOptions->SetGIFT_PROMOTION_SALE_COUNT(1);
    GeneralOptions->Save();
    EXPECT_TRUE(CheckPromotionGift(1));
}

TEST_F(Shots, Goods)
{
    TDelivery Delivery(dkNZOK);
    Delivery.LoadByDocumentNo(1);
    TArticleDeliveriesPriceCheckFrm(Delivery.Items, true).ShowModal();
    TChangeSalePricesEditDlgForm(Delivery.Items[0].ID).Execute();
    ShowImportResults({{itShortExpiry, {}, Delivery.Items[0]}, {itAboveNZOKPrice, {}, Delivery.Items[1]}});
    TSupplierPriceListFormatEditDlg(3, SourcePath("Database/sample/supplier-files/price-list.csv"))
        .ShowModal();
    FileToChoose = SourcePath("Tests/Shots/despatch-advice.xml");
    ShowDespatchAdvice();
    WillEnter({"CF110"});
    GeneratePseudoSaleLot("I10", QDate::currentDate());

    int ArticleID = GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = 'CF110'").toInt();
    ExecuteNZOKToFreeSaleTransfer(ArticleID, 28);
    ExecuteArticlesFreeSaleTransfer(ArticleID, "V");
    ExecuteArticlesNZOKCodesTransfer(ArticleID, "I10");
    ChangeDatabase({}, [] { ExecSQL("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID < 4"); });
    ShowInactiveArticles();
    QList<TArticleSuccession> Pairs{{.Source = {ArticleID, "Еналвиста 10 мг табл. х 28", "CF110"}}};
    TTransferArticleCodesForm(Pairs).ShowModal();

    TInvOldProtTypeSelectForm(nullptr).ShowModal();
    TMultipleInvDocsLookupForm({}, nullptr).ShowModal();
    AlsoConfirms = "TInventorizationImediateStartForm";
    StartQuickInventory();
    CountQuickInventory();
    EndQuickInventory();
}

TEST_F(Shots, People)
{
    constexpr int WithProtocol = 26;
    TPatientProtocolsDetailsForm(WithProtocol, {}, nullptr).ShowModal();
    TPatientProtocol Protocol;
    Protocol.LoadByID(GetMaxValue("ID", "PATIENT_PROTOCOL"));
    TPatientProtocolEditForm(Protocol, nullptr).ShowModal();
    TPatientDiseaseForm(WithProtocol, nullptr).ShowModal();
    TCustomerGroupsNomForm().ShowModal();
    TTierPromotion Promotion{
        .StartDate = QDate::currentDate().addMonths(-3), .EndDate = QDate::currentDate(), .Tiers = {}};
    Promotion.Tiers.SetThreshold(0, 2);
    Promotion.Tiers.Discounts[0] = 3;
    TClientsPromotionsForm(Promotion, nullptr).ShowModal();
    TVeteranGenericaNomForm().ShowModal();
}

TEST_F(Shots, Upkeep)
{
    TLoginForm().ShowModal();
    TDBClearOptionsForm().ShowModal();
    TSQLEditorDetailForm([] { return true; }).ShowModal();
    TPaymentMappingForm(AppOptions->N18FDDeviceType()).ShowModal();
    AlsoConfirms = "TDVDialogFrm Ценоразпис";
    ReportController->DesignReport(true, "Ценоразпис", "Ценоразпис", "Ценоразпис");
    TBgMVOTestForm().ShowModal();
    TBgMVOBulkInfoForm::Run(TBulkOperation::Register(ctVerify, psUnknown,
                                                     {{SampleProductCode, "GOOD1", "L7", "291231"},
                                                      {SampleProductCode, "RECALL1", "L7", "291231"}}),
                            true);
    TNZOKUpdateProcessForm Process("Информация за процеса по прехвърляне");
    Process.AddLine("Еналвиста 10 мг табл. х 28: прехвърлени 3 партиди");
    Process.AddError("Тервадол 500 мг табл. х 20: стоката се инвентаризира");
    Process.ShowModal();
}
