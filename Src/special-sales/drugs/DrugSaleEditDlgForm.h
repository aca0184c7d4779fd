#pragma once

#include "Src/counter/blank/BlankEditorForm.h"
#include "Src/special-sales/drugs/DrugSale.h"

// The special form for controlled drugs, in the colour of its paper. Beside
// the fields of all blanks it has the form's kind, number and date, the
// number in the special register, and the pharmacist who hands the drugs out.
//
//     TDrugSaleEditDlgForm(SaleID).Execute(); // without an ID for a new sale
class TDrugSaleEditDlgForm : public TBlankEditorForm {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbxPrescriptionType, "DrugSaleTypeID");
    CONTROL(TDVObjectDateTimePicker, dtpPrescriptionDate, "PrescriptionDate");
    CONTROL(TDVObjectEdit, edFormNo, "FormNo");
    CONTROL(TDVObjectLabel, lblDrugSaleNo, "SaleDocNo");
    CONTROL(TDVObjectEdit, edNewDrugSaleNo, "SaleDocNo", "0", TNumberRange{1, 99999});
    CONTROL(TDVObjectEdit, edTotalTO, "Discount", "0.##");
    CONTROL(QLabel, edPatientTotal);
    CONTROL(TDVObjectDateTimePicker, dtpSaleDate);
    CONTROL(TDVObjectEdit, edDispenserUIN, "DispenserUIN");
    ACTION(acChangeNumber, "Промяна на номера", "Ctrl+Shift+F12");

public:
    explicit TDrugSaleEditDlgForm(int SaleID = -1, QWidget* Owner = nullptr);

    const TDrugSale& Sale() const { return FSale; }

    bool IsEditable() const override;
    void ImportLines(const QList<TImportedLine>& Lines) override;
    void FocusField(const QString& Property) override;

protected:
    void NumberNewSale() override { FSale.AssignNextSaleDocNo(); }
    int OwnNumber() const override { return FSale.SaleDocNo(); }
    void ShowHeadAndFoot() override;
    void PatientChanged(bool WasTyped) override;
    int LastSaleID() const override;
    bool Check() override;
    void PrintInvoice() override { FSale.PrintInvoice(); }
    void PrintBlank() override { FSale.PrintPrescriptionForm(); }

private:
    void SetUpFields();
    void LayOut();
    bool IsHeadEditable() const;
    void SetSaleDate(QDate Date);
    void acChangeNumberExecute();

    TDrugSale& FSale = static_cast<TDrugSale&>(Document());
    const QDate FInitialSaleDate = FSale.SaleDate().date();
    const bool FMayChangeDate, FMayPostdate;
    bool FIsInventoried = false;
};
