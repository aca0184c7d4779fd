// Opens every window of the program on the sample pharmacy and keeps a picture of each in build/shots: to
// look at after a change, and to notice the one that no longer opens.

#include "Platform/forms/Guard.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"
#include "Src/e-prescriptions/windows/SubstitutionDialog.h"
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
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/special-sales/drugs/DrugSaleLaunchers.h"
#include "Src/special-sales/drugs/SaleDrugQntDistributeDlgForm.h"
#include "Src/special-sales/wholesale/WholesaleLaunchers.h"
#include "Tests/Folders.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/main-window/MainWindow.h"

#include <QDir>
#include <QTabWidget>

namespace {

class Shots : public TMainWindowTest {
protected:
    Shots()
    {
        QDir(Folder).removeRecursively();
        QDir().mkpath(Folder);
    }

    void Keep(QWidget& Window)
    {
        if (Window.layout())
            Window.layout()->activate();
        const QString Name =
            Window.objectName().isEmpty() ? Window.metaObject()->className() : Window.objectName();
        EXPECT_TRUE(Window.grab().save(QString("%1/%2.png").arg(Folder, Name)));
        ++Kept;
        auto* Pages = Window.findChild<QTabWidget*>();
        for (int Page = 1; Pages && Page < Pages->count(); ++Page) {
            Pages->setCurrentIndex(Page);
            EXPECT_TRUE(Window.grab().save(QString("%1/%2-%3.png").arg(Folder, Name).arg(Page + 1)));
        }
    }

    // A list shows its editors, too, and these what they open.
    void KeepChild(TForm& Child)
    {
        Keep(Child);
        for (const char* Name : {"acAdd", "acEdit", "acMeasures", "acSupplierCodes",
                                 "acSuppliersAutoDelMeasures", "acAdditionalBarcodes", "acSespa"})
            if (auto* Action = Child.findChild<TAction*>(Name))
                Action->Execute();
    }

    const QString Folder = BuildPath("shots");
    int Kept = 0;
};

} // namespace

TEST_F(Shots, EveryWindowOpens)
{
    StartAs("Мария Петрова", "maria");
    Main->resize(1280, 800);
    QString Opening;
    ShowFailure = [&](const EError& Error) { ADD_FAILURE() << qPrintable(Opening + ": " + Error.Message()); };
    TForm::BeforeModal = [this](TForm& Form) {
        RenewActions();
        const auto* OfStored = Form.findChild<TAction*>("acAdditionalBarcodes");
        OfStored && OfStored->isEnabled() ? KeepChild(Form) : Keep(Form);
        Form.close();
        return true;
    };
    Keep(*Main);
    const QStringList Leaving = {"acExitApplication", "acLogin"};
    const QStringList OtherPrograms = {"acChangeStockPrices", "acDoNZOKUpdateFilesCompare",
                                       "acExportMicroinvest", "acExportBN",
                                       "acExportWorkFlow",    "acExportAJUR",
                                       "acStartBrandel"};
    for (TAction* Action : Main->findChildren<TAction*>(Qt::FindDirectChildrenOnly)) {
        Action->Renew();
        Opening = Action->objectName();
        if (!Action->isEnabled() || Leaving.contains(Opening) || OtherPrograms.contains(Opening))
            continue;
        if (Opening == "acSDBArhive" || Opening == "acSDBRestore")
            Answers.Choose({}); // asks for a file
        Action->Execute();
        for (TForm* Child : Main->Children())
            KeepChild(*Child);
        EXPECT_TRUE(Main->CloseChildren()) << qPrintable(Opening);
    }
    ConnectWholesale(); // no menu leads to these windows
    TSale Invoiced;
    Invoiced.Load(GetQueryValue("SELECT MAX(ID) FROM SALE WHERE INVOICE_NO > 0").toInt());
    SalesListHooks.EditWholesale(Invoiced.ID());
    SalesListHooks.FinishWholesale(Invoiced);
    LoadPrescription(GetQueryValue("SELECT MAX(ID) FROM PRESCRIPTION").toInt())->ShowBuyPriceTotals();
    ConnectNZOKDialogs();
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
    ConnectDrugSales();
    const TDrugSale Drugs(GetMaxValue("ID", "DRUG_SALE"));
    QList<TLot> Lots = LoadLots({.ArticleID = Drugs.Item(0).Article.ID()});
    SalesListHooks.EditDrugSale(Drugs.ID());
    SalesListHooks.RenumberDrugSales();
    TSaleDrugQntDistributeDlgForm::Execute(Drugs.Item(0).Article, Lots, 12);
    TPrescriptionCalcForm().ShowModal();
    TPrescriptionPriceCalcDlgForm().ShowModal();
    TPatientEGNPrescrCalcCheckForm().ShowModal();
    ConnectEPrescriptions();
    const TTestGateway Gateway;
    const TNHISPrescription Prescribed =
        SearchNHISPrescriptions(SearchByNRN, THealthSystem::WhiteNRN, "1").front();
    std::optional<TNHISSubstitution> Substitution;
    ShowNHISPrescriptionPreview(Prescribed);
    ExecuteNHISSubstitutionDialog(Prescribed, 1, Substitution);
    ShowNHISBookletDiagnoses(1, THealthSystem::SampleEGN, Prescribed.Subject.Name);
    TNhifServicesFileStatusDialogForm("Файлът е обработен без грешки.").ShowModal();

    EXPECT_GT(Kept, 10);
}
