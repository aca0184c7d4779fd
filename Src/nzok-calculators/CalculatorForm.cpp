#include "Src/nzok-calculators/CalculatorForm.h"

#include "Platform/forms/FormPart.h"
#include "Platform/values/ProductCode.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/SalePacks.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nzok-calculators/PatientEGNPrescrCalcCheckForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/Stock.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/codes/LastScan.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/PackScanning.h"

#include <QScopedValueRollback>

TCalculatorForm::TCalculatorForm(const QString& Caption, std::vector<TObjectColumn<TCalculatorLine>> Columns,
                                 QWidget* Owner)
    : TTVNForm(Caption, Owner), FCalc(std::move(Columns)), FCaption(Caption)
{
    cbxPaymentType->SetKeyItems(SinglePaymentTypeItems());
    cbxPaymentType->setToolTip("Промяна на типа на плащане");
    connect(cbxPaymentType, &QComboBox::activated, this, [this] {
        Guarded([this] {
            FCalc.PaymentType = AllowedPaymentType(TPaymentType(cbxPaymentType->KeyValue()));
            cbxPaymentType->SetKeyValue(int(FCalc.PaymentType));
        });
    });
    acConfirm->setToolTip("Ctrl+Enter");
    acPrintTicket->setToolTip("Печат на касова бележка");
    acCheckHealthStatus->Right = raCheckInsurance;
    acCheckHealthStatus->setToolTip("Проверка здравноосигурителен статус (Ctrl + F6)");
    acTransferNZOKCodes->setToolTip("Прехвърляне на наличности по стоки - НЗОК (Shift+F1)");
    EnableWhen({acPrintTicket}, [] { return N18Mode || AppOptions->IsCashRegisterConnected(); });
    EnableWhen({acTransferNZOKCodes}, [this] { return IsEditable(); });
    AddShortcutsAction(*this);
}

// Controls are destroyed before the lines that they show.
TCalculatorForm::~TCalculatorForm()
{
    while (auto* Control = findChild<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        delete Control;
}

bool TCalculatorForm::StoresPrescriptions()
{
    return N18Mode || AppOptions->UseUncommittedPrescriptions();
}

bool TCalculatorForm::Execute()
{
    if (!BeginSale())
        return false;
    Refresh();
    FocusCode();
    return ShowModal() == mrOk;
}

bool TCalculatorForm::BeginSale()
{
    FCalc.N18Document.Clear();
    const bool HasBegun = AssignN18DocumentUNP(FCalc.N18Document, GetCurrentUserID());
    const QString& Number = FCalc.N18Document.N18UNP();
    setWindowTitle(Number.isEmpty() ? FCaption : FCaption + Format(" ( %s )", {Number}));
    return HasBegun;
}

// The medicine:

TNamedMedicine TCalculatorForm::FindMedicine(const QString& Typed)
{
    int ID = FindArticleIDByText(Typed);
    if (ID < 0)
        ID = FindArticleIDByText(TransliterateCyrillicCode(Typed));
    if (ID < 0)
        throw EError(Format("Няма стока с НЗОК код, код, баркод или наименование \"%s\".\r\n"
                            "Въведете друг или изберете стоката с F1.",
                            {Typed}));
    if (ScannedProductCode(Typed).isEmpty())
        return {ID, IsValidBarcode(Typed)};
    return {ID, true, LastScan().IsComplete ? LastScan().PackID : -1,
            AppOptions->AllowPrescrCalcBarcodeSelection() ? Typed : QString()};
}

void TCalculatorForm::WarnIfInactive(const TArticle& Article)
{
    const QDate From = GeneralOptions->NZOKInactiveAfterPrescriptionDate();
    if (N18Date() >= From && Article.IsNZOKInactiveAfterDate())
        ShowWarning(Format("Позицията %s е неактивна за рецепти с дата на издаване след %s!",
                           {Article.NZOK_CODE(), From.toString("dd.MM.yyyy")}));
}

bool TCalculatorForm::VerifiesPacks() const
{
    return GeneralOptions->IsEMVSVerifyPrescrCalcOn();
}

void TCalculatorForm::ScanPack(TCalculatorLine& Line, const QString& PackCode)
{
    if (!VerifiesPacks() || !Line.HasArticle() || !Line.Article.EMVS_PRODUCT())
        return;
    QList<const TEMVSItemInfo*> OfOthers;
    for (const TCalculatorLine* Other : FCalc.Lines())
        if (Other != &Line)
            OfOthers += &Other->EMVSInfo;
    if (ScanEMVSPack(Line.EMVSInfo, PackCode, AppOptions->EMVSUseRealtimeCheck(),
                     AskingProductCheck(Line.Article.ID(), HasRight(raEditArticles)), psUnknown, OfOthers))
        Refresh();
}

bool TCalculatorForm::IsAnotherPack(const TCalculatorLine& Line, const TNamedMedicine& Medicine) const
{
    if (Line.ScannedPacks.contains(Medicine.PackID))
        return false;
    if (Medicine.PackCode.isEmpty() || !VerifiesPacks() || !Line.Article.EMVS_PRODUCT())
        return Medicine.IsScanned;
    return !Line.EMVSInfo.FindPack(FindEMVSPack(TGS1Barcode(Medicine.PackCode).Product())) &&
           Line.EMVSBarcodesCount() >= Line.TotalGivenDifferentPacksCount();
}

void TCalculatorForm::acTransferNZOKCodesExecute()
{
    ExecuteLinkedNZOKArticlesTransfer(CodeToTransfer(), false, 0, false);
    Refresh();
    FocusCode();
}

// The patient:

QWidget* TCalculatorForm::PatientButtons()
{
    auto* Buttons = new QWidget;
    auto* Row = new QHBoxLayout(Buttons);
    Row->setContentsMargins({});
    Row->addWidget(SideButton(acCheckHealthStatus));
    if (GeneralOptions->NhifServicesActive())
        Row->addWidget(SideButton(MakeDiagnosesCheck()));
    Row->addWidget(SideButton(acTransferNZOKCodes));
    return Buttons;
}

TAction* TCalculatorForm::MakeDiagnosesCheck()
{
    const auto Ask = [this]() -> std::optional<TPatientToCheck> {
        TPatientEGNPrescrCalcCheckForm Prompt(this);
        if (Prompt.ShowModal() != mrOk || Prompt.PatientEGN() == "0000000000")
            return {};
        FCheckedEGN = Prompt.PatientEGN();
        return TPatientToCheck{FCheckedEGN, Prompt.PrescriptionDate()};
    };
    TAction* Check = NewDiagnosesCheck(this, Ask, [this] {
        if (AppOptions->AdvancedOptions()->NRAStatusCheckAfterMKBCheckPrescrCalc())
            ShowInsuranceStatusReport(FCheckedEGN);
    });
    Check->setShortcut(QKeySequence("Ctrl+F7"));
    addAction(Check);
    return Check;
}

void TCalculatorForm::acCheckHealthStatusExecute()
{
    ShowInsuranceStatusReport({});
}

// Ending:

TClosingSteps TCalculatorForm::ClosingSteps()
{
    return {
        .Check = [this] { return FPrescription.TakeCalculation(); },
        .Saved =
            [this] {
                const bool WasAsked = std::ranges::any_of(FCalc.Lines(), [](const TCalculatorLine* Line) {
                    return Line->EMVSInfo.HasFailedPacks();
                });
                if (GeneralOptions->IsEMVSVerifyPrescrCalcOn())
                    Guarded([this] { FPrescription.SendPacks(); });
                FPrescription.TellCalculation();
                return WasAsked || !StaysForFailedPacks(FPrescription.Lines());
            },
        .WantsReceipt = [this] { return FWantsReceipt; },
        .FundShare = [this] { return FPrescription.ReimbursationTotal(); },
    };
}

void TCalculatorForm::acConfirmExecute()
{
    End(AppOptions->AlwaysPrintTicketInCalculator2() && AppOptions->IsCashRegisterConnected());
}

void TCalculatorForm::End(bool WithReceipt)
{
    if (FIsClosing || (IsEditable() && !MayEnd()))
        return;
    FWantsReceipt = WithReceipt;
    CloseWith(FCalc.Lines().isEmpty() && StoresPrescriptions() ? mrCancel : mrOk);
}

void TCalculatorForm::acCloseExecute()
{
    if (!TakesEscape())
        CloseWith(mrCancel);
}

bool TCalculatorForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsEditable())
        return FStray.RefuseInStoredSale(Key, focusWidget());
    return !ReadsCodes() && FStray.Take(Key, focusWidget(), [this](const QString& Code) {
        if (!NamesGoods(Code))
            return false;
        FStray.GiveBack();
        TakeStrayCode(Code);
        return true;
    });
}

bool TCalculatorForm::CloseQuery(int& Result)
{
    if (FIsClosing) // a key has come while a device was at work
        return false;
    const QScopedValueRollback Closing(FIsClosing, true);
    bool MayClose = false;
    Guarded([&] { MayClose = Result == mrOk ? Complete() : GiveUp(); });
    if (!MayClose && Result == mrOk)
        TWaitingScans::TellScansSinceF3();
    if (!MayClose)
        Refresh();
    return MayClose;
}

bool TCalculatorForm::Complete()
{
    const QList<TCalculatorLine*> Lines = FCalc.Lines();
    const QList<TSaleLine*> Sold(Lines.begin(), Lines.end());
    if (!CheckN18DeviceConnection() ||
        (IsEditable() && VerifiesPacks() &&
         (!ConfirmMissingPacks(Sold) || StaysForPacksSoldElsewhere(Sold, -1) || StaysForFailedPacks(Sold))))
        return false;
    if (StoresPrescriptions())
        return Sell();
    return !FWantsReceipt || Lines.isEmpty() ||
           PrintReceipt(FCalc.Receipt(), FCalc.N18Document) == EReceipt::Printed;
}

bool TCalculatorForm::Sell()
{
    if (IsEditable())
        BeforeSale();
    if (!FClosing.StoreAndPrint()) {
        if (IsEditable() && !N18Mode)
            OfferLinkedArticlesTransfer(FCalc);
        return false;
    }
    if (VerifiesPacks())
        WarnOfSurplusPacks(FPrescription.Lines());
    if (AppOptions->ShowPrescriptionNoOnConfirm())
        TSaleNZOKNoForm(this).ShowNumber(FPrescription.PrescriptionNo());
    return true;
}

bool TCalculatorForm::GiveUp()
{
    if (!MayGiveUp())
        return false;
    if (IsEditable()) {
        VoidSale();
        return true;
    }
    if (!FClosing.Discard())
        return false;
    if (N18Mode) // outside N-18 the packs stay sold
        WarnOfUnsoldPacks(SuppliedPacks(FPrescription.Lines()));
    return true;
}

void TCalculatorForm::VoidLines(const QList<TCalculatorLine*>& Lines)
{
    QList<TVoidLine> Voided;
    for (const TCalculatorLine* Line : Lines)
        Voided += Line->VoidLines();
    LogN18Void(FCalc.N18Document, GetCurrentUserID(), Voided);
    WarnOfUnsoldPacks(SuppliedPacks({Lines.begin(), Lines.end()}));
}

void TCalculatorForm::VoidSale()
{
    VoidLines(FCalc.Lines());
    if (!FCalc.N18Document.N18UNP().isEmpty())
        ShowN18Message("Продажбата е анулирана!");
}
