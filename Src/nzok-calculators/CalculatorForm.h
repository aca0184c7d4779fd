#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/counter/closing/SaleClosing.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/nzok-calculators/FundCalculation.h"
#include "Src/nzok-calculators/UnconfirmedPrescription.h"
#include "Src/shared-ui/forms/TVNForm.h"

// An article as the user named it.
struct TNamedMedicine {
    int ArticleID = -1;
    bool IsScanned = false; // so he has one pack in his hand
    int PackID = -1;        // where its code names a single pack
    QString PackCode = {};  // where that is to be verified, too
};

// What the windows of both calculators share: finding a medicine, its packs, the patient's checks, and the
// ways out. Under Ordinance N-18, or where the workstation is set so, confirming sells the lines as an
// unconfirmed prescription. Once that is stored they can't be changed: confirming again repeats only what
// failed, and leaving gives the sale up.
class TCalculatorForm : public TTVNForm, public TSaleWindow {
    Q_OBJECT

protected:
    TFundCalculation FCalc; // before the controls that show it

    CONTROL(TDVObjectComboBox, cbxPaymentType);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acPrintTicket, "Касов бон F3", "F3");
    ACTION(acClose, "&Затвори", "Esc");
    ACTION(acCheckHealthStatus, "&Осигуреност", "Ctrl+F6");
    ACTION(acTransferNZOKCodes, "Пре&хвърляне", "Shift+F1");

public:
    ~TCalculatorForm() override;

    bool Execute(); // true when it was confirmed

    TSaleDocument& Document() override { return FPrescription; }
    void FocusField(const QString&) override { FocusCode(); }

    bool IsEditable() const { return FPrescription.IsNew(); }
    virtual bool VerifiesPacks() const;
    void ScanPack(TCalculatorLine& Line, const QString& PackCode = {});
    // Was a pack scanned that comes on top of those that the line has? One may only have lacked its scan, or
    // be scanned twice.
    bool IsAnotherPack(const TCalculatorLine& Line, const TNamedMedicine& Medicine) const;

    static TNamedMedicine FindMedicine(const QString& Typed); // raises when there is none
    static void WarnIfInactive(const TArticle& Article);

protected:
    TCalculatorForm(const QString& Caption, std::vector<TObjectColumn<TCalculatorLine>> Columns,
                    QWidget* Owner);

    static bool StoresPrescriptions();
    QWidget* PatientButtons(); // the checks and the transfer, side by side

    bool BeginSale();                                     // with a unique number of its own
    void VoidLines(const QList<TCalculatorLine*>& Lines); // that are about to be erased
    void VoidSale();                                      // of which nothing is stored

    virtual void FocusCode() = 0;
    virtual QString CodeToTransfer() const { return {}; }
    virtual bool TakesEscape() = 0; // true when it gave up something smaller than the window
    virtual bool MayEnd() = 0;      // before confirming; false: the user stays
    virtual bool MayGiveUp() { return true; }
    virtual void BeforeSale() {}

    bool CloseQuery(int& Result) override;
    bool KeyPreview(QKeyEvent& Key) override;

    virtual bool ReadsCodes() const = 0; // in the field that has the focus
    // A medicine that is scanned behind the one before it, which has no quantity to be typed.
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
    bool FWantsReceipt = false; // outside Ordinance N-18, where it is a matter of choice
    bool FIsClosing = false;
    QString FCheckedEGN; // whose diagnoses were asked for last
};

inline const QColor FullyPaidColour(204, 0, 0);
