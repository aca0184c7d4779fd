#include "Src/sale/editor/SaleEditorForm.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/InvoicePanel.h"
#include "Src/counter/people/KnownFirm.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/sale/editor/SalePaymentTypeForm.h"
#include "Src/sale/entry/EntryRow.h"

TClosingSteps TSaleEditorForm::ClosingSteps()
{
    return {
        .Check = [this] { return CheckSale(); },
        .WantsReceipt = [this] { return WantsReceipt(); },
        .WantsTexts = [this] { return FWantsTexts; },
        .MayInvoice = [this] { return MayPrintInvoice(); },
        .Invoice = [this] { return PrintWantedInvoice(); },
        .Finish =
            [this] {
                if (FWasChanged && AppOptions->AdvancedOptions()->AutoShowRestoDlgInDirectSale())
                    TSaleRestoDialog(FSale.GetTotalPrice(), this).ShowModal();
            },
        .WantsPaper =
            [this] {
                return panInvoice->cbInvoice->isChecked() || (cbPrintTicket->isChecked() && MayTickReceipt());
            },
    };
}

bool TSaleEditorForm::CloseQuery(int& Result)
{
    if (!FEntry->Commit()) // the window may also be closed by its corner
        return false;
    if (IsN18AuditorLoggedIn) { // an auditor only looks: not even an owed receipt is printed
        Result = mrCancel;
        return true;
    }
    bool MayClose = false;
    Guarded([&] { MayClose = FClosing.Close(Result); });
    if (MayClose)
        return true;
    Refresh();
    if (!focusWidget() || !focusWidget()->isEnabled())
        GoToPage(pcSale->currentIndex());
    return false;
}

bool TSaleEditorForm::CheckSale()
{
    FWasChanged = true;
    if (FSale.Doctor.ID() >= 0 && FSale.PrescriptionDate() > FSale.SaleDate().date()) {
        ShowError("Датата на издаване на рецептата е по-късна от датата на отпускане!");
        FocusField("PrescriptionDate");
        return false;
    }
    if (FRules.AsksPaymentType && !ConfirmPaymentType())
        return false;
    return CheckMixedPayments() && CheckArticlesNotLocked() && FRules.Check(FSale);
}

bool TSaleEditorForm::ConfirmPaymentType()
{
    if (!AppOptions->AdvancedOptions()->ShowPaymentTypeDialogAtDirectSaleConfirm() || FClosing.MustKeep() ||
        !IsPaymentOpen() || !FSale.IsModified() || FSale.GetTotalPrice() <= 0)
        return true;
    return TSalePaymentTypeForm::Execute(FSale, !(FSale.IsNew() && FMay.StoredSales), this);
}

// When only one way of a split pays anything, the sale is paid in that way.
bool TSaleEditorForm::CheckMixedPayments()
{
    if (FSale.PaymentType() != ptMixed || !IsPaymentOpen())
        return true;
    const Currency Total = FSale.GetTotalPrice();
    if (Total != FSale.MixedPaymentsInfo.SaleTotalPrice() && Total > 0 && !SplitPayment())
        return false;
    FSale.MixedPaymentsInfo.SetSaleTotalPrice(Total);
    TSaleMixedPaymentsInfo Paying = FSale.MixedPaymentsInfo;
    Paying.RemoveZeroPayments();
    if (Paying.Payments().size() < 2)
        FSale.SetPaymentType(Paying.Payments().value(0).PaymentTypeID);
    return true;
}

bool TSaleEditorForm::CheckArticlesNotLocked()
{
    QString Locked = FSale.InventorisedArticlesMessage();
    if (Locked.isEmpty())
        Locked = FSale.CentrallyLockedArticlesMessage();
    if (Locked.isEmpty())
        return true;
    ShowError(Locked);
    GoToPage(GoodsPage);
    dgrSaleItems->setFocus();
    return false;
}

bool TSaleEditorForm::WantsReceipt()
{
    if (!cbPrintTicket->isChecked() && MayTickReceipt())
        cbPrintTicket->setChecked(AsksForCardReceipt(FSale));
    return cbPrintTicket->isChecked() && !AppOptions->AdvancedOptions()->DoNotAllowDirectSaleTicketPrinting();
}

// Goes to the first field that the invoice lacks: often the customer's name and address are there, and only
// his number is missing.
void TSaleEditorForm::FocusInvoiceData()
{
    const TCustomer& Customer = FSale.Customer;
    FocusField(FSale.InvoiceDate().date() < FSale.SaleDate().date() ? "InvoiceDate"
               : Customer.CompanyName().trimmed().isEmpty()         ? "CompanyName"
               : Customer.CompanyAddress().trimmed().isEmpty()      ? "CompanyAddress"
               : !Customer.HasInvoiceData()                         ? "Bulstat"
                                                                    : "CompanyName");
}

bool TSaleEditorForm::MayPrintInvoice()
{
    FInvoiceOffer.WithdrawWithoutData(FSale);
    if (!panInvoice->cbInvoice->isChecked())
        return true;
    const int TypedOver = FSale.Customer.ID();
    const bool IsChosen = TakeKnownFirm(FSale.Customer);
    if (FSale.Customer.ID() != TypedOver) {
        FSale.SetModified(true);
        Refresh();
    }
    if (IsChosen && MayBeInvoiced(FSale))
        return true;
    FocusInvoiceData();
    return false;
}

bool TSaleEditorForm::PrintWantedInvoice()
{
    QCheckBox& Wanted = *panInvoice->cbInvoice;
    FInvoiceOffer.Make(FSale);
    if (!Wanted.isChecked())
        return true;
    if (!IssueInvoice(FSale, [this] { FSale.PrintInvoice(); })) {
        FocusInvoiceData();
        return false;
    }
    Wanted.setChecked(false); // in case the window has to stay for another reason
    return true;
}

// Order and types of the values are the file's format.
void TSaleEditorForm::WriteRecovery(TDVWriter& Writer) const
{
    const TEntryRow::TState Entry = FEntry->State();
    Writer.WriteInteger(pcSale->currentIndex());
    for (const bool Flag : {Entry.QuantityTyped, FCanPrintTicket, FSale.IsNew(), Entry.IsTakenBack, false,
                            FHasCustomerPayments})
        Writer.WriteBoolean(Flag);
    for (const QString& Text : {Entry.ArticleText, FSale.Customer.Name(), FSale.Doctor.UIN()})
        Writer.WriteVariant(Text);
    Writer.WriteBoolean(panInvoice->cbInvoice->isChecked());
    Writer.WriteBoolean(cbPrintTicket->isChecked());
    FSale.WriteToStream(Writer);
}

// Values that follow from the sale itself are read and dropped.
void TSaleEditorForm::ReadRecovery(TDVReader& Reader)
{
    TEntryRow::TState Entry{};
    const int Page = Reader.ReadInteger();
    Entry.QuantityTyped = Reader.ReadBoolean();
    FCanPrintTicket = Reader.ReadBoolean();
    Reader.ReadBoolean(); // whether the sale is new
    Entry.IsTakenBack = Reader.ReadBoolean();
    Reader.ReadBoolean(); // whether a customer was being set
    Reader.ReadBoolean(); // whether the sale has payments
    for (int Text = 0; Text < 3; ++Text)
        Reader.ReadVariant(); // texts of article, customer and doctor
    panInvoice->cbInvoice->setChecked(Reader.ReadBoolean());
    cbPrintTicket->setChecked(Reader.ReadBoolean());
    FSale.ReadFromStream(Reader);
    FEntry->Restore(Entry);
    pcSale->setCurrentIndex(Page == CustomerPage ? CustomerPage : GoodsPage);
}
