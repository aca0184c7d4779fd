#pragma once

#include "Src/nzok-calculators/CalculatorForm.h"

#include <QLabel>
#include <QLineEdit>

class TCalculatorRow;

// The calculator in the shape of a blank: three lines with their sums, and the sums of the prescriptions that
// were priced before them.
class TPrescriptionCalcForm : public TCalculatorForm {
    Q_OBJECT
    CONTROL(QLineEdit, edPatientTotal);
    CONTROL(QLineEdit, edReimbursationTotal);
    CONTROL(QLabel, lblUnitSalePriceTotal);
    CONTROL(QLineEdit, edPrescriptionsPatientTotal);
    CONTROL(QLineEdit, edPrescriptionsReimbursationTotal);
    ACTION(acClearTotal, "&Нулирай", "");
    ACTION(acErase, "Изтрий", "F8");

public:
    explicit TPrescriptionCalcForm(QWidget* Owner = nullptr);

    void Refresh() override;
    bool VerifiesPacks() const override { return TCalculatorForm::VerifiesPacks() && StoresPrescriptions(); }

protected:
    void FocusCode() override;
    bool TakesEscape() override { return UndoTyping(focusWidget()); }
    bool MayEnd() override { return !FCalc.Lines().isEmpty(); }
    bool KeyPreview(QKeyEvent& Key) override;
    bool ReadsCodes() const override;
    void TakeStrayCode(const QString& Code) override;

private:
    void LayOut();
    TCalculatorRow* FocusedRow() const;
    void EraseLine(TCalculatorRow& Row);
    void ErasePrescription();
    void acClearTotalExecute();
    void acEraseExecute();

    QList<TCalculatorRow*> FRows;
    Currency FPrescriptionsPatientTotal, FPrescriptionsReimbursationTotal;
};
