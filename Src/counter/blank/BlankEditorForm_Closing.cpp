#include "Src/counter/blank/BlankEditorForm.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/settings/AppGeneralOptions.h"

TClosingSteps TBlankEditorForm::ClosingSteps()
{
    return {
        .Check =
            [this] {
                FShownNumber = OwnNumber();
                return Check();
            },
        .WantsReceipt =
            [this] {
                return cbPrintTicket->isChecked() &&
                       !AppOptions->AdvancedOptions()->DoNotAllowDirectSaleTicketPrinting();
            },
        .WantsTexts = [this] { return FWantsTexts; },
        .MayInvoice = [this] { return MayPrintInvoice(); },
        .Invoice = [this] { return PrintWantedInvoice(); },
        .Finish =
            [this] {
                TellNewNumber();
                if (FPrintsBlank)
                    PrintBlank();
            },
        .WantsPaper = [this] { return WantsPaper(); },
        .FundShare = [this] { return FundShare(); },
        .AddOnsCheckFirst = true,
        .ChangesQuestion = "Направени са промени по рецептата.\r\n\r\nЖелаете ли да запазите промените?",
    };
}

bool TBlankEditorForm::MayTickReceipt() const
{
    return !FIsReadOnly && !FClosing.MayHaveReceipt() && AppOptions->IsCashRegisterConnected() &&
           !GeneralOptions->PRINT_TICKET_REQUIRED() &&
           IsFiscalReceiptPaymentType(FDocument->PaymentType(), FundShare()) &&
           !AppOptions->AdvancedOptions()->DoNotAllowDirectSaleTicketPrinting();
}

bool TBlankEditorForm::WantsPaper() const
{
    return cbPrintInvoice->isChecked() || (cbPrintTicket->isChecked() && MayTickReceipt());
}

void TBlankEditorForm::OfferPapers()
{
    if (!N18Mode && !cbPrintTicket->isChecked() && MayTickReceipt())
        cbPrintTicket->setChecked(AsksForCardReceipt(*FDocument));
    if (FInvoiceOffer.Make(*FDocument) && !FDocument->Customer.HasInvoiceData())
        InvoiceClicked(true);
}

void TBlankEditorForm::InvoiceClicked(bool Wanted)
{
    if (Wanted && FDocument->Customer.ID() > DefaultCustomerID)
        FPatient->EditInvoiceData();
}

bool TBlankEditorForm::MayPrintInvoice()
{
    FInvoiceOffer.WithdrawWithoutData(*FDocument);
    if (!cbPrintInvoice->isChecked() || MayBeInvoiced(*FDocument))
        return true;
    cbPrintInvoice->setFocus();
    return false;
}

bool TBlankEditorForm::PrintWantedInvoice()
{
    if (!cbPrintInvoice->isChecked())
        return true;
    if (!IssueInvoice(*FDocument, [this] { PrintInvoice(); })) {
        cbPrintInvoice->setFocus();
        return false;
    }
    cbPrintInvoice->setChecked(false); // in case the window has to stay for another reason
    return true;
}

// Tells when the sale was stored with another number than the window has shown: somebody may have written
// that on the prescription.
void TBlankEditorForm::TellNewNumber() const
{
    if (FShownNumber && *FShownNumber != OwnNumber())
        ShowWarning(Format("Номер %d междувременно е зает от друго работно място.\r\n"
                           "Тази рецепта е записана с номер %d. Поправете го, ако вече сте го написали.",
                           {*FShownNumber, OwnNumber()}));
}

void TBlankEditorForm::Finish(bool WithBlank, bool AsTexts)
{
    if (!FollowDay())
        return;
    FPrintsBlank = WithBlank;
    FWantsTexts = AsTexts;
    CloseWith(mrOk);
}

void TBlankEditorForm::acTicketTextsExecute()
{
    if (MayTickReceipt())
        cbPrintTicket->setChecked(true);
    Finish(false, true);
}

// Gives up first what was typed and never taken over, and only then the sale.
void TBlankEditorForm::acCancelExecute()
{
    if (!UndoTyping(focusWidget()))
        CloseWith(mrCancel);
}

void TBlankEditorForm::acShowRestoExecute()
{
    if (FDocument->GetTotalPrice() > 0)
        if (TSaleRestoDialog(FDocument->GetTotalPrice(), this, true).ShowModal() == mrOk)
            Finish(false);
}

bool TBlankEditorForm::CloseQuery(int& Result)
{
    // A sale that was only looked at needs no cash register.
    const bool IsUntouched = !FDocument->IsCreatedNew && !FClosing.IsChanged() && !WantsPaper();
    if (Result == mrOk && (IsUntouched || FIsReadOnly)) {
        if (FPrintsBlank)
            PrintBlank();
        Result = mrCancel;
        return true;
    }
    bool MayClose = false;
    Guarded([&] { MayClose = FClosing.Close(Result); });
    if (!MayClose)
        Refresh();
    return MayClose;
}
