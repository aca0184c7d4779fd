#pragma once

#include "Platform/values/Currency.h"
#include "Src/counter/closing/SaleAddOn.h"
#include "Src/fiscal/receipts/PendingReceipt.h"

#include <QCheckBox>

// What a kind of sale does itself while it is closed. A step that answers false has told the user why.
struct TClosingSteps {
    std::function<bool()> Check = [] { return true; }; // for a sale that is about to be stored
    std::function<bool()> Saved = [] { return true; }; // false: the user stays and may give it up
    // Whether the customer gets a receipt, where Ordinance
    // N-18 leaves the choice. Asked once the sale is stored.
    std::function<bool()> WantsReceipt = [] { return false; };
    std::function<bool()> WantsTexts = [] { return false; }; // in place of a fiscal receipt
    // MayInvoice tells before the receipt is printed whether a
    // wanted invoice can be issued. Invoice issues it afterwards.
    std::function<bool()> MayInvoice = [] { return true; };
    std::function<bool()> Invoice = [] { return true; };
    std::function<void()> Finish = [] {}; // shows the change or prints a blank: the sale is complete by then
    // Whether the user has asked for paper. Then leaving an unchanged sale prints it.
    std::function<bool()> WantsPaper = [] { return false; };
    std::function<Currency()> FundShare = [] { return Currency(); }; // gives deferred payments a receipt
    // Set where Check asks many questions, which would all come again after an add-on's refusal.
    bool AddOnsCheckFirst = false;
    QString ChangesQuestion = "Направени са промени по продажбата.\r\n\r\nЖелаете ли да запазите промените?";
};

// The way of every sale from its window to the customer's hand: checks, one commit, the receipt, the invoice,
// and the add-ons in between. It may stop at any step and be begun again; it remembers how far the sale has
// come, so that nothing is stored, sent or printed twice.
//
//     bool CloseQuery(int& Result) override { return FClosing.Close(Result); }
class TSaleClosing {
public:
    TSaleClosing(TSaleWindow& Host, TSaleAddOns& AddOns, TClosingSteps Steps);

    // With mrOk the sale is confirmed; with mrCancel the user is asked what shall become of changes. When
    // false, the window stays open. Result is mrOk afterwards when there is a complete sale.
    bool Close(int& Result);

    bool Confirm();
    bool StoreAndPrint(); // stores the sale if it has changed, and prints the receipt if one is due
    bool Discard();

    // The receipt has come out, or nobody knows yet whether it has: lines and money must stay as they are.
    bool MayHaveReceipt() const;
    bool MustKeep() const { return FMustKeep; } // others have been told of the sale: it can't be given up
    bool IsChanged() const;

private:
    bool Run(int& Result);
    int AskAboutChanges() const;
    bool CloseEmpty();
    bool IsAsShown();
    bool CheckAndSave();
    bool ConfirmGoodsForNothing();
    bool CheckCustomer();
    bool ConfirmExpired();
    bool OwesReceiptByLaw() const;
    bool PrintDueReceipt();
    void NoteReceipt(EReceipt Outcome);
    void Annul();

    TSaleWindow& FHost;
    TSaleAddOns& FAddOns;
    const TClosingSteps FSteps;
    std::optional<EReceipt> FReceipt; // how the last attempt to print one ended
    bool FIsUnderWay = false;         // stored here, and not yet through all steps
    bool FMustKeep = false;
    bool FIsClosing = false;
    QString FConfirmedExpired; // the expired goods that the user has agreed to sell
};

// Asks by the line's name: the user may believe that he stands on another one.
bool ConfirmDeletion(const TSaleLine& Line);

// Numbers and prints the invoice of a stored sale, or prints
// it again. False when something must be put right first.
bool IssueInvoice(TSaleDocument& Sale, const std::function<void()>& Print);

// Offers the receipt that a card payment calls for. False, without a question, for other payments.
bool AsksForCardReceipt(const TSaleDocument& Sale);

// Offers the invoice that a payment by bank calls for. The tick says whether it is wanted. If the customer
// turns out to have no data for an invoice, a tick that was only offered doesn't hold the user in the sale.
class TInvoiceOffer {
public:
    explicit TInvoiceOffer(QCheckBox& Wanted) : FWanted(Wanted) {}

    bool Make(const TSaleDocument& Sale); // true when the user has just accepted
    void WithdrawWithoutData(const TSaleDocument& Sale);

private:
    QCheckBox& FWanted;
    bool FIsOurs = false;
};

// Gives up what was typed into the field and never taken over, as Esc does. False when there was nothing.
bool UndoTyping(QWidget* Field);
