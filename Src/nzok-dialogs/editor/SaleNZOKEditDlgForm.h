#pragma once

#include "Src/counter/blank/BlankEditorForm.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

class TPharmacistField;
class TPrescriptionLine;
class TProtocolField;
struct TPrescriber;

// The window of a prescription of the health fund, laid out as its blank is. It is made for one prescription:
//
//     TSaleNZOKEditDlgForm Editor;
//     Editor.LoadSale(ID); // or BeginNextPart; neither for a new one
//     if (Editor.Execute()) ...
//
// Once it has its receipt, goods and money are locked; head, diagnoses and days stay open, so that what a
// calculator sold can be completed.
class TSaleNZOKEditDlgForm : public TBlankEditorForm {
    Q_OBJECT
    TPrescription& FSale = static_cast<TPrescription&>(Document());

    CONTROL(TDVObjectComboBox, cbxPrescriptionType);
    CONTROL(TDVObjectComboBox, cbxPart, {}, {{"A", 1}, {"B", 2}, {"C", 3}}); // Latin letters, as on the blank
    CONTROL(TDVObjectDateTimePicker, dtpDispDatePrevPart, "DispDatePrevPart");
    CONTROL(TDVObjectEdit, edFormNo, "FormNo");
    CONTROL(TDVObjectEdit, edPrescriptionNo, "PrescriptionNo", "#", TNumberRange{1, 99999999});
    CONTROL(TDVObjectDateTimePicker, dtpPrescriptionDate, "PrescriptionDate");
    CONTROL(TDVObjectEdit, edPrescriptionPeriod, "PrescriptionPeriod", "", TNumberRange{0, 999});
    CONTROL(TDVObjectCheckBox, cbSIndex, "S-отрязък", "SIndexVis");
    CONTROL(TDVObjectEdit, edAmbSheetNo, "AmbSheetNo");
    CONTROL(TDVObjectEdit, edAmbSheetPrescrNo, "AmbSheetPrescrNo");
    CONTROL(TDVObjectCheckBox, cbSpecialPrescription, "специална", "IsSpecialPrescription");
    CONTROL(TDVObjectEdit, edPatientBookletNo, "PatientBookletNoVisual");

    CONTROL(TDVObjectEdit, edTotalTO, "Discount", "0.##");
    CONTROL(TEntryControl<QCheckBox>, cbAdditionalDiscount, "доп. ТО");
    CONTROL(QLabel, lblReimbursationTotal);
    CONTROL(QLabel, lblPatientTotal);
    CONTROL(TDVObjectDateTimePicker, dtpSaleDate);
    CONTROL(TDVObjectCheckBox, cbIsChecked, "проверена", "IsChecked");
    CONTROL(QLabel, lblRecipesLeft);
    CONTROL(TDVObjectEdit, edRemark, "Remark");

    ACTION(acChangeBooklet, "Смени", "");
    ACTION(acBuyPriceTotals, "", "");
    ACTION(acReceiver, "По&лучател", "");
    ACTION(acMore, "&Справки", "");
    ACTION(acEarlierPrescriptions, "Изпълнени рецепти на пациента", "Ctrl+Ins");
    ACTION(acPatientReport, "Отпуснати лекарства на пациента", "F2"); // a rule sends the user here
    ACTION(acDoctorReport, "Отпуснати лекарства от лекаря", "");
    ACTION(acInsuranceStatus, "Здравноосигурителен статус", "Ctrl+F6");
    ACTION(acFundDrugList, "Лекарствен списък на НЗОК", "");
    ACTION(acPrintChosenLines, "Фискален бон за избрани позиции", "");

public:
    explicit TSaleNZOKEditDlgForm(QWidget* Owner = nullptr);

    void LoadSale(int ID);
    // Begins the next part of a chronic prescription; the lines follow when the window shows.
    void BeginNextPart(int SaleID);

    TPrescription& Prescription() const { return FSale; }

    bool IsEditable() const override;
    void ImportLines(const QList<TImportedLine>& Lines) override;
    void FocusField(const QString& Property) override;

protected:
    void NumberNewSale() override { FSale.AssignNextPrescriptionNo(); }
    int OwnNumber() const override { return FSale.PrescriptionNo(); }
    void DayChanged() override;
    void Opened() override;
    void ShowHeadAndFoot() override;
    void PatientChanged(bool WasTyped) override;
    int LastSaleID() const override;
    bool Check() override;
    Currency FundShare() const override { return FSale.ReimbursationTotal(); }
    void PrintInvoice() override { FSale.PrintInvoice(); }
    void PrintBlank() override;

private:
    // SaleNZOKEditDlgForm.cpp: head and foot
    void SetUpHead();
    void SetUpFoot();
    void LayOut();
    void ShowHead();
    void ShowFoot();
    void SetType(TFundBlank Type, int PartID);
    void SetSaleDate(QDate Date);
    void Recalculate(const TRecalculation& How = {});
    TPrescriptionLine& LineAt(int Index) const;

    // SaleNZOKEditDlgForm_Checks.cpp:
    int PrescriptionsLeft() const; // how many the pharmacy may still serve in the half-month
    bool CheckPeriod();
    bool CheckFundPrices();
    bool CheckFundRules();
    TPrescriber Prescriber() const;
    void OfferFundChecks();
    bool CheckStores();

    // SaleNZOKEditDlgForm_Actions.cpp:
    void SetUpActions();
    void CopyLines(int SaleID);
    QString ImportLine(const TImportedLine& Line);
    void acChangeBookletExecute();
    void acBuyPriceTotalsExecute() { FSale.ShowBuyPriceTotals(this); }
    void acReceiverExecute();
    void acMoreExecute();
    void acEarlierPrescriptionsExecute();
    void acPatientReportExecute();
    void acDoctorReportExecute();
    void acInsuranceStatusExecute();
    void acFundDrugListExecute();
    void acPrintChosenLinesExecute();

    TProtocolField* const FProtocol;
    TPharmacistField* const FPharmacist;
    QMenu mnuMore;
    const bool FMayChangeDate;
    std::pair<int, double> FPatientsDiscount; // whose discount the sale has, and how much
    int FPreviousPartID = -1; // the sale whose lines are copied when the window shows
};
