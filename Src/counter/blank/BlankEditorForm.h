#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/counter/closing/SaleClosing.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/counter/people/BlankPatientField.h"
#include "Src/counter/people/DoctorField.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QTabWidget>

// The window of a prescription that is copied from its blank: a head with doctor and patient, three lines, a
// foot with the money. It has what all blanks share: the keys, the payment, receipt and invoice, the add-ons
// and the closing. A kind of sale brings its document, its lines and the other fields:
//
//     TDrugForm::TDrugForm() : TBlankEditorForm(ESaleKind::Drug, "...", std::make_unique<TDrugSale>(), Owner)
//     {
//         LayBlank({{"лекар УИН:", FDoctor}, {"клиент ЕГН:", FPatient}},
//                  [this](int Index) { return new TDrugLine(*this, Index); },
//                  {{"плащане:", cbxPaymentType, cbPrintTicket, cbPrintInvoice}});
//     }
//
// Enter takes a field over before it moves on, so it also reaches fields that only this has opened. Whatever
// changes the sale ends in Refresh.
class TBlankEditorForm : public TTVNForm, public TSaleHost {
    Q_OBJECT
    const std::unique_ptr<TSaleDocument> FDocument; // declared before the controls that show it

protected:
    CONTROL(TDVObjectComboBox, cbxPaymentType);
    CONTROL(TEntryControl<QCheckBox>, cbPrintTicket, "фискален бон (F3)");
    CONTROL(TEntryControl<QCheckBox>, cbPrintInvoice, "отпечатай фактура");

private:
    CONTROL(QTabWidget, pcBlank);
    CONTROL(QLabel, lblKeys);
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acOKAndPrint, "С бланка F12", "F12");
    ACTION(acCancel, "&Откажи", "Esc");
    ACTION(acToggleTicket, "Фискален бон", "F3");
    ACTION(acTicketTexts, "Текстове", "F5");
    ACTION(acShowResto, "Ресто", "F10");
    ACTION(acStornAllItems, "Сторниране на рецептата", "");

public:
    ~TBlankEditorForm() override;

    void SetSource(std::unique_ptr<TSaleSource> Source) { FSource = std::move(Source); }
    bool Execute(); // true when there is a complete sale; a new one gets its numbers first

    bool IsReadOnly() const { return FIsReadOnly; }
    TSaleAddOns& AddOns() { return FAddOns; }

    ESaleKind Kind() const override { return FKind; }
    TForm& Window() override { return *this; }
    TSaleDocument& Document() override { return *FDocument; }
    TSaleSource* Source() const override { return FSource.get(); }
    bool IsEditable() const override;
    TSaleLine* WorkingLine() override;
    TSaleLine* CurrentLine() override { return WorkingLine(); }
    void Offer(EOfferPlace Place, TAction* Action) override;
    void AddLineWidget(const TLineWidgetMaker& Make) override;
    void AddPage(const QString& Title, QWidget* Page) override;
    void ShowPage(QWidget* Page, bool Visible) override;
    void SetCustomer(int ID) override;
    void SetDoctor(int ID) override { FDoctor->SetDoctorByID(ID); }
    void FocusField(const QString& Property) override;
    void Refresh() override;

protected:
    TBlankEditorForm(ESaleKind Kind, const QString& Caption, std::unique_ptr<TSaleDocument> Document,
                     QWidget* Owner);

    // Binds the head and the foot to the document. The kind's buttons are added with Offer afterwards.
    void LayBlank(const TLayoutRows& Head, const std::function<TBlankLine*(int Index)>& MakeLine,
                  const TLayoutRows& Foot);
    void SetPaperColour(const QColor& Colour); // an invalid colour is the usual one
    void MakeReadOnly() { FIsReadOnly = true; }
    bool TellIfInventoried() const; // for a sale that has just been loaded
    void OfferPapers(); // offers a receipt for a card payment and an invoice for one by bank; Check calls it

    // Gives the sale its kind's own numbers; it has the unique one and the document's already.
    virtual void NumberNewSale() = 0;
    virtual int OwnNumber() const = 0;              // the one of them that is written on the prescription
    virtual void DayChanged() { Refresh(); }        // the user or midnight has changed the sale's day
    virtual void Opened() {}                        // the window shows and works
    virtual void ShowHeadAndFoot() = 0; // shows what no bound control does, and opens what may be changed
    virtual void DoctorChanged() {}     // the user or an add-on has changed the doctor; Refresh follows
    virtual void PatientChanged(bool WasTyped) = 0; // the same for the patient
    virtual int LastSaleID() const = 0; // the sale whose doctor and patient Insert copies; -1 for none
    virtual bool Check() = 0;           // before saving; when false, the user has been told why and stays
    virtual Currency FundShare() const { return 0; } // above 0 a deferred payment gets a receipt, too
    virtual void PrintInvoice() = 0;
    virtual void PrintBlank() = 0;

    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

    TDoctorField* const FDoctor;
    TBlankPatientField* const FPatient;
    TBlankLines* FLines = nullptr;

private:
    TClosingSteps ClosingSteps();
    bool MayTickReceipt() const;
    bool WantsPaper() const;
    bool MayPrintInvoice();
    bool PrintWantedInvoice();
    void TellNewNumber() const;
    void InvoiceClicked(bool Wanted);
    void TakePatient(bool WasTyped);
    void CopyLastPeople();
    bool BringsPatient(const QString& Code) const;
    bool TakeStrayCode(const QString& Code);
    bool FollowDay(); // false when the sum has changed with the day, which the user was told
    void Finish(bool WithBlank, bool AsTexts = false);
    void acOKExecute() { Finish(false); }
    void acOKAndPrintExecute() { Finish(true); }
    void acCancelExecute();
    void acToggleTicketExecute() { cbPrintTicket->click(); }
    void acTicketTextsExecute();
    void acShowRestoExecute();
    void acStornAllItemsExecute();

    const ESaleKind FKind;
    std::unique_ptr<TSaleSource> FSource;
    TSaleAddOns FAddOns;
    TSaleClosing FClosing{*this, FAddOns, ClosingSteps()};
    TInvoiceOffer FInvoiceOffer{*cbPrintInvoice};
    TWaitingScans FWaiting{*this};
    TStrayScans FStray;
    QHBoxLayout* FOfferedButtons = nullptr;
    QDate FOpenedOn = FDocument->SaleDate().date(); // when the sale has another date, the user has chosen it
    bool FIsReadOnly = false;
    bool FIsPatientCopied = false;   // from the last prescription
    bool FWasSoldByCard = false;     // prices stay as the programme was told
    bool FPrintsBlank = false;       // prints the blank once the sale is complete
    bool FWantsTexts = false;        // in place of a fiscal receipt
    std::optional<int> FShownNumber; // the number that the window showed before the sale was stored
};
