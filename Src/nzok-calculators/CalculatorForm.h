#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/counter/closing/SaleClosing.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/nzok-calculators/FundCalculation.h"
#include "Src/nzok-calculators/UnconfirmedPrescription.h"
#include "Src/shared-ui/forms/TVNForm.h"

// An article that the user has typed or scanned.
struct TNamedMedicine {
    int ArticleID = -1;
    bool IsScanned = false; // so he has one pack in his hand
    int PackID = -1;        // where its code names a single pack
    QString PackCode = {};  // where that is to be verified, too
};

// The base of both calculators: it finds medicines and scans their packs, checks the patient, and ends the
// window. Under Ordinance N-18, or where the workstation is set so, confirming sells the lines as an
// unconfirmed prescription. Once that is stored they can't be changed: confirming again repeats only what
// failed, and leaving gives the sale up.
class TCalculatorForm : public TTVNForm, public TSaleWindow {
    Q_OBJECT

protected:
    TFundCalculation FCalc; // declared before the controls that show it

    CONTROL(TDVObjectComboBox, cbxPaymentType);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acPrintTicket, "Касов бон F3", "F3");
    ACTION(acClose, "&Затвори", "Esc");
    ACTION(acCheckHealthStatus, "&Осигуреност", "Ctrl+F6");
    ACTION(acTransferNZOKCodes, "Пре&хвърляне", "Shift+F1");

public:
    ~TCalculatorForm() override;

    bool Execute(); // true when the user has confirmed

    TSaleDocument& Document() override { return FPrescription; }
    void FocusField(const QString&) override { FocusCode(); }

    bool IsEditable() const { return FPrescription.IsNew(); }
    virtual bool VerifiesPacks() const;
    void ScanPack(TCalculatorLine& Line, const QString& PackCode = {});
    // Whether a scanned pack comes on top of those that the line has. It may only have lacked its scan, or
    // have been scanned twice.
    bool IsAnotherPack(const TCalculatorLine& Line, const TNamedMedicine& Medicine) const;

    static TNamedMedicine FindMedicine(const QString& Typed); // raises when there is no such medicine
    static void WarnIfInactive(const TArticle& Article);

protected:
    TCalculatorForm(const QString& Caption, std::vector<TObjectColumn<TCalculatorLine>> Columns,
                    QWidget* Owner);

    static bool StoresPrescriptions();
    QWidget* PatientButtons(); // the checks and the transfer, side by side

    bool BeginSale(); // the sale gets a unique number of its own
    void VoidLines(const QList<TCalculatorLine*>& Lines); // notes lines before they are erased
    void VoidSale(); // for a sale of which nothing is stored

    virtual void FocusCode() = 0;
    virtual QString CodeToTransfer() const { return {}; }
    virtual bool TakesEscape() = 0; // true when Esc gave up something smaller than the window
    virtual bool MayEnd() = 0;      // called before confirming; when false, the user stays
    virtual bool MayGiveUp() { return true; }
    virtual void BeforeSale() {}

    bool CloseQuery(int& Result) override;
    bool KeyPreview(QKeyEvent& Key) override;

    virtual bool ReadsCodes() const = 0; // the field that has the focus reads scanned codes itself
    // Takes a medicine that is scanned while the focus is in
    // another field, such as the quantity of the one before it.
    virtual void TakeStrayCode(const QString& Code) = 0;
    TStrayScans FStray;

private:
    TClosingSteps ClosingSteps();
    TAction* MakeDiagnosesCheck();
    void End(bool WithReceipt);
    bool Complete();
    bool Sell();
    bool GiveUp();
    void acConfirmExecute();
    void acPrintTicketExecute() { End(true); }
    void acCloseExecute();
    void acCheckHealthStatusExecute();
    void acTransferNZOKCodesExecute();

    const QString FCaption;
    TUnconfirmedPrescription FPrescription{FCalc};
    TSaleAddOns FNoAddOns;
    TSaleClosing FClosing{*this, FNoAddOns, ClosingSteps()};
    TWaitingScans FWaiting{*this};
    bool FWantsReceipt = false; // only outside Ordinance N-18, which leaves no choice
    bool FIsClosing = false;
    QString FCheckedEGN; // the patient whose diagnoses were asked for last
};

inline const QColor FullyPaidColour(204, 0, 0);
