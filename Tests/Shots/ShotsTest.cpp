#include "Tests/Shots/Tour.h"

#include "Src/core/users/LoginForm.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"
#include "Src/e-prescriptions/windows/SubstitutionDialog.h"
#include "Src/main-window/EnvVarForm.h"
#include "Src/nzok-calculators/PatientEGNPrescrCalcCheckForm.h"
#include "Src/nzok-calculators/PrescriptionCalcForm.h"
#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"
#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-prescriptions/blanks/BlankChoiceForm.h"
#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-prescriptions/periods/NZOKRecipesRestrictFormulaForm.h"
#include "Src/nzok-prescriptions/rules/NZOKReimbursationLimitForm.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/Sale.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"
#include "Src/sale/text-mode/DOSSalePrintDlgForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/special-sales/drugs/DrugSaleLaunchers.h"
#include "Src/special-sales/drugs/SaleDrugQntDistributeDlgForm.h"
#include "Src/special-sales/veterans/VeteranGenericaNomForm.h"
#include "Src/special-sales/wholesale/WholesaleLaunchers.h"
#include "Src/stock/Stock.h"

TEST_F(Shots, Menu)
{
    const QStringList Leaving = {"acExitApplication", "acLogin"};
    const QStringList OtherPrograms = {"acChangeStockPrices", "acDoNZOKUpdateFilesCompare",
                                       "acExportMicroinvest", "acExportBN",
                                       "acExportWorkFlow",    "acExportAJUR",
                                       "acStartBrandel"};
    GeneralOptions->SetShowCashBookInMenu(true);
    Main->Actions().RefreshShown();
    for (TAction* Action : Main->findChildren<TAction*>(Qt::FindDirectChildrenOnly))
        if (!(Leaving + OtherPrograms).contains(Action->objectName()))
            Run(*Action);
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
    TPrescriptionCalcForm().ShowModal();
    TPrescriptionPriceCalcDlgForm().ShowModal();
    TPatientEGNPrescrCalcCheckForm().ShowModal();
    const TNHISPrescription Prescribed =
        SearchNHISPrescriptions(SearchByNRN, THealthSystem::WhiteNRN, "1").front();
    std::optional<TNHISSubstitution> Substitution;
    ShowNHISPrescriptionPreview(Prescribed);
    ExecuteNHISSubstitutionDialog(Prescribed, 1, Substitution);
    ShowNHISBookletDiagnoses(1, THealthSystem::SampleEGN, Prescribed.Subject.Name);
    TNhifServicesFileStatusDialogForm("Файлът е обработен без грешки.").ShowModal();
    TSaleRestoDialog(Currency(12.4)).ShowModal();
    TSaleNZOKNoForm().ShowNumber(17);
    TDOSSaleEditDlgForm().Execute();
    TDOSSalePrintDlgForm(Invoiced, nullptr).Execute();
}

TEST_F(Shots, Others)
{
    TLoginForm().ShowModal();
    TEnvVarForm("ShowSupplierPriceLists", "T").ShowModal();
    TVeteranGenericaNomForm().ShowModal();
    ShowCustomMessage("Опаковката е изтеглена от пазара.");
    ShowDespatchAdvice();
    ShowInactiveArticles();
    GeneratePseudoSaleLot("I10", QDate::currentDate());
    int ArticleID = GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = 'CF110'").toInt();
    ExecuteNZOKToFreeSaleTransfer(ArticleID, 28);
    ExecuteArticlesFreeSaleTransfer(ArticleID, "V");
    ExecuteArticlesNZOKCodesTransfer(ArticleID, "I10");
}
