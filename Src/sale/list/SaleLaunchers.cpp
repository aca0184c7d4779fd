#include "Src/sale/list/SaleLaunchers.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Rights.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/SaleTotalDialogForm.h"
#include "Src/counter/saving/RightToSell.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/list/SalesForm.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsNews.h"

TSalesListHooks SalesListHooks;

namespace {

// The rights that direct sales need.
constexpr std::initializer_list<int> DirectSales = {raSales, raDirectSales};

TEnteredSale EnterSale(std::unique_ptr<TSaleSource> Source = {})
{
    if (GeneralOptions->WholeSalerMode() && SalesListHooks.NewWholesale &&
        (!Source || Source->MayBeWholesale()))
        return SalesListHooks.NewWholesale(std::move(Source));
    TSaleEditDlgForm Editor;
    Editor.SetSource(std::move(Source));
    return Editor.Outcome(Editor.Execute());
}

void ShowPrescriptionNo(const TEnteredSale& Sale)
{
    if (Sale.IsConfirmed && Sale.PrescriptionNo > 0 && AppOptions->ShowPrescriptionNoOnConfirm())
        TSaleNZOKNoForm().ShowNumber(Sale.PrescriptionNo);
}

TEnteredSale EnterDirectSale()
{
    if (AppOptions->DirectSaleType() == dstTextMode)
        return {TDOSSaleEditDlgForm().Execute()};
    return EnterSale();
}

// Lets one sale follow the other. Under Ordinance N-18 the next one begins only when the cashier has called
// for it, but he can do so before the receipt is out.
void EnterSales(TKeysAhead& Keys, std::function<TEnteredSale()> EnterOne,
                const std::function<void()>& Entered)
{
    while (CheckN18DeviceBeforeSale()) {
        TakeNewSettings();
        CheckGDPRData();
        const TEnteredSale Sale = EnterOne();
        ShowPrescriptionNo(Sale);
        Entered();
        if (!Sale.IsConfirmed || (N18Mode && !Keys.CallForNextSale()))
            return;
        if (N18Mode)
            EnterOne = EnterDirectSale;
    }
}

// Asks whether to go on with an interrupted sale. Only a clear "Не" drops it; Esc leaves it for later. Under
// Ordinance N-18 it is dropped unasked, and its unique number stays unused.
bool WantsToResume(const QString& FileName, const QString& Question)
{
    const QString File = RecoveryFile(FileName);
    if (!HasInterruptedSale(File))
        return false;
    const int Answer = N18Mode ? mrNo : ConfirmYesNoCancelWithCare(Question);
    if (Answer == mrCancel)
        throw EAbort();
    if (Answer == mrNo)
        DropInterruptedSale(File);
    return Answer == mrYes;
}

} // namespace

// Asks about an interrupted sale first: the new window would write over its file.
void EnterDirectSales(const std::function<void()>& Entered, TKeyPresses FirstScan)
{
    CheckRightToSell(DirectSales);
    OfferInterruptedSale();
    TKeysAhead Keys(std::move(FirstScan));
    EnterSales(Keys, EnterDirectSale, Entered);
}

void EnterVeteranSales(const std::function<void()>& Entered)
{
    CheckRightToSell(DirectSales);
    OfferInterruptedSale();
    TKeysAhead Keys;
    EnterSales(Keys,
               AppOptions->DirectSaleType() == dstTextMode ? EnterDirectSale : SalesListHooks.NewVeteranSale,
               Entered);
}

bool OfferInterruptedSale()
{
    if (WantsToResume(
            RetailRecoveryFileName,
            "Внимание: Съществува съхранена информация за незавършена продажба!\r\nВероятно това е в "
            "резултат на срив в електрическата мрежа по време на въвеждане на последната "
            "продажба.\r\n\r\nЖелаете ли да продължите въвеждането на продажбата от момента преди "
            "срива?")) {
        TSaleEditDlgForm Editor;
        Editor.LoadAutoRecover();
        Editor.Execute();
        return true;
    }
    if (SalesListHooks.ResumeVeteranSale &&
        WantsToResume(
            VeteranRecoveryFileName,
            "Внимание: Съществува съхранена информация за незавършена рецепта за ветеран!\r\nВероятно "
            "това е в резултат на срив в електрическата мрежа по време на въвеждане на последната "
            "рецепта.\r\n\r\nЖелаете ли да продължите въвеждането на рецептата от момента преди "
            "срива?")) {
        SalesListHooks.ResumeVeteranSale();
        return true;
    }
    return false;
}

void OpenDirectSaleEditor()
{
    EnterDirectSales();
    RefreshOpenSalesLists();
}

void OpenDirectSaleEditorFor(std::unique_ptr<TSaleSource> Source)
{
    CheckRightToSell(DirectSales);
    OfferInterruptedSale();
    TKeysAhead Keys;
    if (CheckN18DeviceBeforeSale())
        ShowPrescriptionNo(EnterSale(std::move(Source)));
    RefreshOpenSalesLists();
    if (Keys.CallForNextSale())
        EnterCalledSales(Keys);
}

void OpenVeteranSaleEditor()
{
    EnterVeteranSales();
    RefreshOpenSalesLists();
}

void OpenDrugSaleEditor()
{
    CheckRightToSell({raSales, raDirectSales, raDrugSales});
    TKeysAhead Keys;
    CheckGDPRData();
    if (CheckN18DeviceBeforeSale())
        SalesListHooks.NewDrugSale();
    RefreshOpenSalesLists();
    if (Keys.CallForNextSale())
        EnterCalledSales(Keys);
}

void EnterCalledSales(TKeysAhead& Keys)
{
    CheckRightToSell(DirectSales);
    OfferInterruptedSale();
    EnterSales(Keys, EnterDirectSale, RefreshOpenSalesLists);
}

TForm* NewSalesForm()
{
    if (!CheckN18DatabaseSchema())
        throw EAbort();
    return new TSalesForm;
}

void RefreshOpenSalesLists()
{
    for (const char* Name : {"SalesForm", "SalesNZOKForm"})
        if (auto* List =
                qobject_cast<TSaleListForm*>(MainWindow ? MainWindow->FindMDIChildByName(Name) : nullptr))
            List->LoadSales(true);
}

void ShowSaleTotals()
{
    TSaleTotalDialogForm().ShowModal();
}
