#include "Src/sale/editor/SaleEditorForm.h"

#include "Platform/forms/HeldTimers.h"
#include "Platform/values/Format.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/counter/people/DoctorField.h"
#include "Src/counter/people/InvoicePanel.h"
#include "Src/counter/people/PharmacistField.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/sale/editor/OpeningSale.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/entry/EntryRow.h"
#include "Src/settings/AppGeneralOptions.h"

TSaleEditorForm::TSaleEditorForm(TSaleEditorRules Rules, QWidget* Owner)
    : TTVNForm(Rules.Caption, Owner),
      FRules(std::move(Rules)),
      FRecovery(RecoveryFile(FRules.RecoveryFileName), FSale, [this](TDVWriter& To) { WriteRecovery(To); }),
      FNotes(new TArticleNotes),
      FEntry(new TEntryRow(FSale, FAddOns, *FNotes, FRules.Entry)),
      panCustomerDetails(
          new TCustomerPanel(FSale.Customer, FRules.Customer(FSale.Customer), FRules.CustomerPapers(FSale))),
      FDoctor(new TDoctorField(FSale.Doctor)),
      FPharmacist(new TPharmacistField),
      panInvoice(new TInvoicePanel(FSale, acSetInvoiceRemark)),
      FInvoiceOffer(*panInvoice->cbInvoice)
{
    FCanPrintTicket = AppOptions->IsCashRegisterConnected() && !GeneralOptions->PRINT_TICKET_REQUIRED();
    cbPrintTicket->setChecked(GeneralOptions->PRINT_TICKET_REQUIRED());
    Edit(FSale);
    SetUpActions();
    SetUpPeople();
    SetUpMoney();
    LayOut();
    FormStore.StoredProps = {};
    FormStore.Keep({dgrSaleItems, FEntry->dgrSaleDeliveryItems});
    AddShortcutsAction(*this);
}

// Controls are destroyed before the sale that they show.
TSaleEditorForm::~TSaleEditorForm()
{
    delete pcSale;
}

TSaleEditorForm::TRights TSaleEditorForm::ReadRights()
{
    const auto Has = [](int Right) { return UserHasRight(GetCurrentUserID(), Right); };
    return {.TotalDiscount = Has(raDiscountSale),
            .SaleDate = Has(raChangeSaleDate) && !N18Mode,
            .AnyDate = Has(raPostdateSales),
            .LineDiscounts = Has(raDiscountLots),
            .Customers = Has(raCustomers),
            .StoredSales = Has(raChangeStoredSales)};
}

void TSaleEditorForm::LoadSale(int ID)
{
    FSale.Load(ID, true);
    for (TSaleItem& Line : FSale.Items)
        Line.ExpiryWarningState = FindExpiringPart(Line) ? lmExpiring : 0;
    TakeStoredSale();
    FIsBegun = true;
}

void TSaleEditorForm::LoadAutoRecover()
{
    FRecovery.Restore([this](TDVReader& From) { ReadRecovery(From); });
    if (!FSale.IsNew())
        TakeStoredSale();
    FIsBegun = true;
}

void TSaleEditorForm::TakeStoredSale()
{
    FSale.IsCreatedNew = false;
    FMayChangeStored = MayChangeStoredSale(FSale);
    FHasCustomerPayments = SaleHasPayments(FSale.ID());
}

bool TSaleEditorForm::Execute()
{
    if (!FIsBegun && !BeginNewSale(FSale))
        return false;
    FInitialSaleDate = FSale.SaleDate().date();
    if (FSource && !FSource->MayBeResumed())
        FRecovery.Stop();
    FAddOns.Join(*this);
    if (!FIsBegun && FRules.FirstCustomer && !BeginWithCustomer())
        return false;
    ApplyN18Mode();
    Refresh();
    ShowKeys();
    GoToPage(pcSale->currentIndex());
    setWindowState(Qt::WindowMaximized);
    if (ShowModal() != mrOk)
        return false;
    FAddOns.TellCompleted();
    return true;
}

// Lets the user choose the customer first. Without one the sale is given up, and its unique number with it.
bool TSaleEditorForm::BeginWithCustomer()
{
    const int Known = FSource ? FSource->BuyerID() : -1;
    int ID = Known < 0 ? FSale.Customer.ID() : Known;
    if (Known < 0 && !FRules.FirstCustomer(ID)) {
        FClosing.Discard();
        return false;
    }
    SetCustomer(ID);
    return true;
}

void TSaleEditorForm::ApplyN18Mode()
{
    if (const QString& Number = FSale.N18Document.N18UNP(); !Number.isEmpty())
        setWindowTitle(windowTitle() + Format(" ( %s )", {Number}));
    if (!N18Mode)
        return;
    cbPrintTicket->hide();
    acDelete->setText("Анулирай F8");
    if (IsN18AuditorLoggedIn)
        for (int Page = CustomerPage; Page < pcSale->count(); ++Page)
            pcSale->widget(Page)->setEnabled(false);
}

// Add-ons may ask questions or close the window, so they wait until it stands on the screen.
void TSaleEditorForm::DoAfterShow()
{
    CallSoon(this, [this] {
        FAddOns.Tell(&TSaleAddOn::Shown);
        Opened();
    });
}

bool TSaleEditorForm::IsPaymentOpen() const
{
    return (FSale.IsCreatedNew || FMayChangeStored) && !FClosing.MayHaveReceipt() &&
           FSale.InvoiceNo().isNull();
}

bool TSaleEditorForm::IsEditable() const
{
    return IsPaymentOpen() && FSale.LoyaltyDiscountSum() <= 0;
}

// An invoiced sale can't be changed any more, but it may still get its receipt.
bool TSaleEditorForm::MayTickReceipt() const
{
    const bool IsOpenToIt = FSale.IsCreatedNew || IsEditable() || !FSale.InvoiceNo().isNull();
    return FCanPrintTicket && IsOpenToIt && !FSale.IsTicketPrinted() &&
           IsFiscalReceiptPaymentType(FSale.PaymentType()) &&
           !AppOptions->AdvancedOptions()->DoNotAllowDirectSaleTicketPrinting();
}

void TSaleEditorForm::Refresh()
{
    FEntry->Refresh();
    panCustomerDetails->Patient->Refresh();
    FDoctor->Refresh();
    FPharmacist->ShowPharmacist(FSale.PharmacistUIN());
    RefreshBoundControls(*this);
    ShowGoods();
}

void TSaleEditorForm::ShowGoods()
{
    dgrSaleItems->Refresh(FEntry->TakeLastArticleID());
    FNotes->ShowLine(dgrSaleItems->CurrentLine());
    ShowMoney();
    ShowState();
    FAddOns.Tell(&TSaleAddOn::Changed);
}

void TSaleEditorForm::ShowState()
{
    const bool Editable = IsEditable();
    panTop->setEnabled(IsPaymentOpen());
    dtpSaleDate->setEnabled(Editable && FMay.SaleDate);
    edTotalDiscount->setEnabled(Editable && FMay.TotalDiscount);
    cbxDiscountMethod->setEnabled(Editable && FMay.TotalDiscount && FRules.HasSellingAids);
    FEntry->setEnabled(Editable);
    cbPrintTicket->setEnabled(MayTickReceipt());
    cbAdditionalDiscount->setEnabled(Editable && FMay.LineDiscounts);

    // The customer of a closed sale may still ask for an invoice.
    const bool HasPapers = FSale.IsCreatedNew || FMay.StoredSales;
    panCustomerDetails->setEnabled(Editable || (HasPapers && !IsPaymentOpen()));
    panCustomerDetails->AllowChanges(Editable, FMay.Customers, FMay.LineDiscounts);
    panPrescriptionInfo->setEnabled(HasPapers);
    panInvoice->setEnabled(HasPapers);
    for (QAction* Action : actions())
        static_cast<TAction*>(Action)->Renew();
}

void TSaleEditorForm::GoToPage(int Index)
{
    pcSale->setCurrentIndex(Index);
    if (Index == GoodsPage && IsEditable())
        FEntry->Focus();
    else if (Index == GoodsPage)
        dgrSaleItems->setFocus();
    else if (Index == CustomerPage && IsEditable())
        panCustomerDetails->Patient->edCustomerName->Enter();
    else if (Index == CustomerPage)
        panInvoice->cbInvoice->setFocus();
}

TSaleLine* TSaleEditorForm::WorkingLine()
{
    return FEntry->HasArticle() ? &FSale.EditItem() : nullptr;
}

TSaleLine* TSaleEditorForm::CurrentLine()
{
    return FEntry->HasArticle() ? WorkingLine() : dgrSaleItems->CurrentLine();
}

void TSaleEditorForm::FocusField(const QString& Property)
{
    GoToPage(Property == "Items" ? GoodsPage : CustomerPage);
    if (Property == "Doctor")
        FDoctor->setFocus();
    else
        FocusDataProperty(*this, Property);
}
