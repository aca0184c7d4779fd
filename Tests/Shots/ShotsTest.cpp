#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Shots/Tour.h"

#include "Library/Controls/ValueControls.h"
#include "Src/back-office/DBClearOptionsForm.h"
#include "Src/back-office/sql-editor/SQLEditorDetailForm.h"
#include "Src/core/SalesTotalInfo.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/customers/Customers.h"
#include "Src/customers/discounts/ClientsPromotionsForm.h"
#include "Src/customers/discounts/CustomerGroupArticlesForm.h"
#include "Src/customers/discounts/CustomerGroupsNomForm.h"
#include "Src/customers/discounts/TierDiscounts.h"
#include "Src/customers/documents/CustomerFilesForm.h"
#include "Src/customers/patients/PatientDiseaseForm.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/customers/patients/PatientProtocolEditForm.h"
#include "Src/customers/patients/PatientProtocolsForm.h"
#include "Src/deliveries/central-data/ImportCentralDataForm.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/editor/PriceCheckForm.h"
#include "Src/deliveries/price-changes/ChangeSalePricesEditDlg.h"
#include "Src/deliveries/price-lists/PriceList.h"
#include "Src/deliveries/price-lists/SupplierPriceListFormatEditDlg.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryResultsDlg.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"
#include "Src/e-prescriptions/windows/SubstitutionDialog.h"
#include "Src/fiscal/receipts/ReceiptNote.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/fiscal/windows/PaymentMappingForm.h"
#include "Src/nomenclatures/labels/ArticleLabel.h"
#include "Src/nomenclatures/labels/LabelTool.h"
#include "Src/nomenclatures/Nomenclatures.h"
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
#include "Src/shared-ui/login/LoginForm.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/special-sales/drugs/SaleDrugQntDistributeDlgForm.h"
#include "Src/special-sales/veterans/VeteranGenericaNomForm.h"
#include "Src/stock/inactive/TransferArticleCodesForm.h"
#include "Src/stock/issue-windows/IzpisvanePaymentDlgForm.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/old-protocols/OldProtocolForms.h"
#include "Src/stock/Stock.h"
#include "Src/verification/bulk/BulkOperation.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/verification/windows/TestForm.h"

#include <QCheckBox>
#include <QDateTimeEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QScopeGuard>

namespace {

constexpr int WithPriceList = 3, Consignor = 5, WithEverything = 17, WithProtocol = 26;

TBulkOperation TwoPacksToVerify()
{
    return TBulkOperation::Register(
        ctVerify, psUnknown,
        {{SampleProductCode, "GOOD1", "L7", "291231"}, {SampleProductCode, "RECALL1", "L7", "291231"}});
}

auto Typing(const QString& Field, const QString& Text)
{
    return [=](TForm& Window) {
        auto* Edit = Find<QLineEdit>(Window, Field);
        Edit->setFocus();
        QTest::keyClicks(Edit, Text + '\r');
    };
}

// Chooses two articles, so that the goods of one can move to the other.
void PairArticles(TForm& Transfer)
{
    Find<QCheckBox>(Transfer, "cbUseNameFilter")->setChecked(false);
    GridRows(Transfer, "dgrSrcArticle").Locate("ARTICLE_NZOK_CODE", "CF101");
    RunAction(Transfer, "acFindLink");
    for (const char* OfThirty : {"CF102", "BV101"})
        GridRows(Transfer, "dgrDestArticle").Locate("NZOK_CODE", OfThirty);
    RunAction(Transfer, "acRegister");
}

// Opens the dialog for labels. It needs the program that prints them, so a script takes its place.
void ShowLabelOf(int ArticleID)
{
    QDir Folder(LabelToolFolder("CustomReport"));
    const auto Uninstall = qScopeGuard([&] { Folder.removeRecursively(); });
    ASSERT_TRUE(Folder.mkpath(".") && QFile::link("/bin/true", Folder.filePath("CustomReport")));
    TArticle Article;
    Article.Load(ArticleID);
    PrintArticleLabel(Article);
}

void ChooseDebtor(TForm& Parameters)
{
    const QString Debtor = GetQueryValue(R"(SELECT S.CUSTOMER_ID
                                            FROM SALE S
                                            JOIN SALE_PAYMENT P ON P.SALE_ID = S.ID)")
                               .toString();
    Find<TDVEdit>(Parameters, "edCustomer")->OnValueChanged({}, Debtor);
    Find<QDateTimeEdit>(Parameters, "dtpStartDate")->setDate(QDate::currentDate().addMonths(-6));
}

} // namespace

TEST_F(Shots, Menu)
{
    ImportPriceList(WithPriceList, SourcePath("Database/sample/supplier-files/price-list.csv"), [](int) {});
    SearchNHISPrescriptions(SearchByNRN, THealthSystem::WhiteNRN, "1");
    TwoPacksToVerify().Defer();
    Choices["acConsignReport"] = Choices["acConsignReversion"] = Choices["acConsignPayments"] = Consignor;
    Steps["ArticleAvailabilityForm"] = [](TForm& Stock) { RunAction(Stock, "acChoose"); };
    Steps["ChangeSalePricesForm"] = Steps["TChangeSalePricesForm"] = [](TForm& Prices) {
        Find<TDVEdit>(Prices, "edArticle")->OnValueChanged({}, "1");
    };
    Steps["AutomaticDeliveryForm"] = [this](TForm& Files) {
        FileToChoose = SourcePath("Database/sample/supplier-files");
        RunAction(Files, "acFromHard");
    };
    Steps["EMVSMethodsForm"] = [this](TForm& Window) { ListTwoPacks(Window); };
    SalesTotalInfo->AddSaleAmount(WithProtocol, false, false, Currency(12.4));
    SalesTotalInfo->AddSaleAmount(WithProtocol, true, false, Currency(4.85));
    Steps["TSalePaymentParamsForm"] = ChooseDebtor;
    Steps["SupplierPriceListsForm"] = [](TForm& Lists) {
        Find<TDVCombo>(Lists, "cbSupplier")->SetKeyValue(WithPriceList);
    };

    Keep(*Main);
    EditArticleCard(WithEverything);
    const QStringList Leaving = {"acExitApplication", "acLogin"};
    const QStringList OtherPrograms = {"acChangeStockPrices", "acDoNZOKUpdateFilesCompare",
                                       "acExportMicroinvest", "acExportBN",
                                       "acExportWorkFlow",    "acExportAJUR",
                                       "acStartBrandel",      "acTestPfizerReport"};
    for (TAction* Action : Main->findChildren<TAction*>(Qt::FindDirectChildrenOnly)) {
        const QString Name = Action->objectName();
        if ((Leaving + OtherPrograms).contains(Name))
            continue;
        const bool WantsToBeAlone = Name == "acSDBClear";
        if (WantsToBeAlone)
            Pharmacy.Database().Disconnect();
        Run(Name);
        if (WantsToBeAlone)
            Pharmacy.Database().ConnectLike(DM->MainDatabase);
    }
}

// Opens each report's parameters. All other actions of the menus belong to the main window.
TEST_F(Shots, Reports)
{
    const auto FindAll = [this] { // the menu is built anew from time to time
        QMap<QString, TAction*> Reports;
        for (const QMenu* Menu : Main->findChildren<QMenu*>())
            for (QAction* Item : Menu->actions())
                if (auto* Report = qobject_cast<TAction*>(Item); Report && Report->parent() != &*Main)
                    Reports[Report->objectName()] = Report;
        return Reports;
    };
    const QStringList Names = FindAll().keys();
    EXPECT_GT(Names.size(), 50);
    for (const QString& Name : Names)
        if (TAction* Report = FindAll().value(Name))
            Report->Execute();
}

// Windows that open only from a sale in a certain state.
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
    WillEnter({"CF110", "2"});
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
    {
        TN18Progress Printing("Печат на касов бон...");
        Printing.setObjectName("TN18Progress");
        Keep(Printing);
    }
    TDOSSalePrintDlgForm(Invoiced, nullptr).Execute();
    TSalePaymentTypeForm::Execute(Invoiced, false);
    TMultipleSalesByCustomerForm(Invoiced.Customer.ID(), Invoiced.SaleDate().date(),
                                 Invoiced.SaleDate().addDays(-30), Invoiced.SaleDate())
        .ShowModal();
    TCustomerSalesSelectForm(2, Invoiced.SaleDate().addDays(-150), Invoiced.SaleDate()).Execute();
    TSale Open;
    Open.EditItem().SetArticle(1);
    Open.EditItem().SetQuantityVisual("2");
    TSaleQntDistributeDlgForm(Open.EditItem()).Execute();
    AppOptions->SetDirectSaleType(dstTextMode);
    WillEnter({"1", "2"});
    TDOSSaleEditDlgForm().Execute();
    GeneralOptions->SetGIFT_PROMOTION_SALE_COUNT(1);
    GeneralOptions->Save();
    EXPECT_TRUE(CheckPromotionGift(1));
}

TEST_F(Shots, Goods)
{
    const int ProtocolID = GetQueryValue("SELECT ID FROM INV_COR WHERE DOCUMENT_TYPE_ID = 11").toInt();
    TransferIssueDocumentToSale(ProtocolID);
    EditArticleCard(GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = 'NF110'").toInt());
    TDelivery Delivery(dkNZOK);
    Delivery.LoadByDocumentNo(1);
    TArticleDeliveriesPriceCheckFrm(Delivery.Items, true).ShowModal();
    TSalePriceCorrection Changes;
    TChangeSalePricesEditDlgForm(Delivery.Items[0].ID, Changes).ShowModal();
    ShowImportResults({{itShortExpiry, {}, Delivery.Items[0]}, {itAboveNZOKPrice, {}, Delivery.Items[1]}});
    TSupplierPriceListFormatEditDlg(3, SourcePath("Database/sample/supplier-files/price-list.csv"))
        .ShowModal();
    FileToChoose = SourcePath("Tests/Shots/despatch-advice.xml");
    ShowDespatchAdvice();
    Steps["TImportCentralDataForm"] = [](TForm& Imports) { RunAction(Imports, "acViewImportData"); };
    ShowImportCentralDataForm();
    ShowLabelOf(WithEverything);
    WillEnter({"CF110"});
    GeneratePseudoSaleLot("I10", QDate::currentDate());

    int ArticleID = GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = 'CF110'").toInt();
    ExecuteNZOKToFreeSaleTransfer(ArticleID, 28);
    Steps["ArticlesFreeSaleTransferForm"] = Steps["ArticlesNZOKCodesTransferForm"] = PairArticles;
    ExecuteArticlesFreeSaleTransfer(ArticleID, "V");
    ExecuteArticlesNZOKCodesTransfer(ArticleID, "I10");
    ExecuteLinkedNZOKArticlesTransfer("GF102", false, 28, false);
    ShowInactiveArticles();
    QList<TArticleSuccession> Pairs{{.Source = {ArticleID, "Еналвиста 10 мг табл. х 28", "CF110"}}};
    TTransferArticleCodesForm(Pairs).ShowModal();

    TIzpisvane Protocol(ikProtocol, true);
    Protocol.Load(ProtocolID);
    TIzpisvanePaymentDlgForm(Protocol).ShowModal();
    TInvOldProtTypeSelectForm(nullptr).ShowModal();
    TMultipleInvDocsLookupForm({}, nullptr).ShowModal();
    AlsoConfirms = "TInventorizationImediateStartForm";
    StartQuickInventory();
    AlsoConfirms = "TInvProtocolEditForm";
    Steps["TInvProtocolEditForm"] = [](TForm& Lots) {
        EnterCell(GridRows(Lots), 0, "QUANTITY_FOUND_VIS", "3");
    };
    Steps["QuickCountForm"] = Typing("edSearch", "3809990000017");
    CountQuickInventory();
    VisitChildren();
    EndQuickInventory();
}

// Orders in a pharmacy that belongs to a chain.
TEST_F(Shots, Chain)
{
    TTestChain Chain;
    Chain.Look([](TSimulatedChain& Server) {
        for (int ID = 1; ID < 200; ++ID)
            Server.Stock[ID] = 60;
    });
    GeneralOptions->SetEnableCentralStoreQuantityInOrders(true);
    GeneralOptions->SetEnableCentralStoreOrderClient(true);
    GeneralOptions->SetCentralStorePharmID(17);
    GeneralOptions->SetOrderChainObjectImportEnabled(true);
    GeneralOptions->SetOrderChainObjectExportEnabled(true);
    ChangeDatabase({}, [] { ExecSQL("DELETE FROM DELIVERY_ORDER WHERE ORDER_TYPE_ID = 2"); });
    Steps["OrderForm"] = [](TForm& Order) {
        for (const char* Action : {"acCheckCentralStoreQuantities", "acRefreshAllChainOrderData",
                                   "acAutoDistributeAllChainOrderQuantities"})
            RunAction(Order, Action);
    };
    Run("acOrder");
}

TEST_F(Shots, People)
{
    TPatientProtocolsDetailsForm(WithProtocol, {}, nullptr).ShowModal();
    TPatientProtocol Protocol;
    Protocol.LoadByID(GetMaxValue("ID", "PATIENT_PROTOCOL"));
    TPatientProtocolEditForm(Protocol, nullptr).ShowModal();
    TPatientDiseaseForm(WithProtocol, nullptr).ShowModal();
    TCustomerGroupArticlesForm(2, "Пенсионери", nullptr).ShowModal();
    TCustomerGroupsNomForm().ShowModal();
    TCustomerFilesForm("Хотел Планинелда ЕООД", 24, nullptr).ShowModal();
    TTierPromotion Promotion{
        .StartDate = QDate::currentDate().addMonths(-3), .EndDate = QDate::currentDate(), .Tiers = {}};
    Promotion.Tiers.SetThreshold(0, 2);
    Promotion.Tiers.Discounts[0] = 3;
    TClientsPromotionsForm(Promotion, nullptr).ShowModal();
    TVeteranGenericaNomForm().ShowModal();

    GeneralOptions->SetNHIFUseEPKDiagnosesCheck(true);
    TAction* Diagnoses = NewDiagnosesCheck(this,
                                           [] {
                                               TPatientToCheck Patient;
                                               Patient.Identifier = THealthSystem::SampleEGN;
                                               return Patient;
                                           },
                                           {});
    QTest::keyPress(&*Main, Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier);
    Diagnoses->Execute();
    QTest::keyRelease(&*Main, Qt::Key_Shift, Qt::ControlModifier);
}

TEST_F(Shots, Upkeep)
{
    TLoginForm().ShowModal();
    TDBClearOptionsForm().ShowModal();
    Steps["TSQLEditorDetailForm"] = [](TForm& Editor) {
        Find<QPlainTextEdit>(Editor, "seSQLCode")->setPlainText("SELECT ID, NAME, ADDRESS\nFROM SUPPLIER");
        RunAction(Editor, "acRun");
    };
    TSQLEditorDetailForm([] { return true; }).ShowModal();
    TPaymentMappingForm(AppOptions->N18FDDeviceType()).ShowModal();
    AlsoConfirms = "TDVDialogFrm Ценоразпис";
    ReportController->DesignReport(true, "Ценоразпис", "Ценоразпис", "Ценоразпис");
    const int Unprinted = GetQueryValue("SELECT MAX(ID) FROM SALE WHERE IS_TICKET_PRINTED = 'F'").toInt();
    TReceiptNote{.DocumentID = Unprinted}.Write();
    EXPECT_THROW(ResolveOwnReceiptNotes(), EAbort);
    Steps["TBgMVOTestForm"] = [this](TForm& Window) { ListTwoPacks(Window); };
    TBgMVOTestForm().ShowModal();
    TBgMVOBulkInfoForm::Run(TwoPacksToVerify(), true);
    TNZOKUpdateProcessForm Process("Информация за процеса по прехвърляне");
    Process.AddLine("Еналвиста 10 мг табл. х 28: прехвърлени 3 партиди");
    Process.AddError("Тервадол 500 мг табл. х 20: стоката се инвентаризира");
    Process.ShowModal();
}
