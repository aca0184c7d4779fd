#pragma once

#include "Src/sale/editor/SaleEditorForm.h"

// A sale on the prescription of a veteran, a war invalid or somebody who suffered in a war. It begins with
// the patient, who decides which medicines may be sold; once there is a doctor, too, the discount of the sale
// is the share that the fund pays for the patient.
class TVetSaleEditDlgForm : public TSaleEditorForm {
    Q_OBJECT
    ACTION(acSplitQuantities, "Прех&върли", "Ctrl+Shift+M");
    ACTION(acSetStorned, "Сторнирай", "");
    ACTION(acSetUnstorned, "Десторнирай", "");
    ACTION(acSetAllStorned, "Сторнирай всички", "");
    ACTION(acSetAllUnstorned, "Десторнирай всички", "");

public:
    explicit TVetSaleEditDlgForm(QWidget* Owner = nullptr);

    void Refresh() override;

protected:
    void TakeEarlierSale(int SaleID) override;

private:
    bool IsFundPaying() const { return FSale.Customer.IsVeteran() && FSale.Doctor.ID() >= 0; }
    void PatientChanged();
    void ApplyVeteranDiscount();
    bool Validate();
    void MarkStorned(bool Is, const TSaleLine* Only = nullptr);

    void acSplitQuantitiesExecute();
    void acSetStornedExecute() { MarkStorned(true, CurrentLine()); }
    void acSetUnstornedExecute() { MarkStorned(false, CurrentLine()); }
    void acSetAllStornedExecute() { MarkStorned(true); }
    void acSetAllUnstornedExecute() { MarkStorned(false); }

    // The sale as the window last showed it:
    int FShownPatientID = -1;
    bool FWasFundPaying = false;
};
