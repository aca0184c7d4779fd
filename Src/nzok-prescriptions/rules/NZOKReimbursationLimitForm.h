#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/grid/Grid.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>
#include <QPlainTextEdit>

// Lets the pharmacist lower the fund's share of some lines until their sum keeps within a limit. Every change
// reaches the prescription at once; giving up puts its prices back.
class TNZOKReimbursationLimitForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QPlainTextEdit, memExplanation);
    CONTROL(QLabel, lblLimit);
    CONTROL(QLabel, lblExcess);
    CONTROL(QLabel, lblRemaining);
    CONTROL(TGrid, dgrPrescriptionItems,
            {
                {"NZOK_CODE", "НЗОК код", 9},
                {"ARTICLE_NAME", "Наименование", 32},
                {"GIVEN_QUANTITY", "Отп. кол.", 8},
                {"UNIT_SALE_PRICE", "Ед. цена", 9, "0.00"},
                {"UNIT_REIMB_PRICE", "Ед. реимб.", 10, "0.00##"},
                {"PATIENT_PRICE", "Сума пациент", 12, "0.00"},
                {"REIMBURSATION_PRICE", "От НЗОК", 12, "0.00"},
            });
    ACTION(acOk, "Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

public:
    TNZOKReimbursationLimitForm(TPrescription& Prescription, const QList<TPrescriptionItem*>& Lines,
                                const QString& Explanation, Currency Limit, Currency AlreadyReimbursed);

    bool Execute(); // true when the pharmacist has confirmed

private:
    struct TRow {
        TPrescriptionItem* Line;
    };
    using TSetter = void (TNZOKReimbursationLimitForm::*)(TPrescriptionItem& Line, Currency Amount);

    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    std::vector<TObjectColumn<TRow>> Columns();
    void SetUnitSalePrice(TPrescriptionItem& Line, Currency Price);
    void SetUnitReimbursement(TPrescriptionItem& Line, Currency Price);
    void SetReimbursement(TPrescriptionItem& Line, Currency Amount);
    void Recalculate();
    Currency Total(Currency (TPrescriptionItem::*Amount)() const) const;
    void ShowFigures();

    TPrescription& FPrescription;
    const Currency FAvailable; // what the limit leaves for this prescription
    TObjectList<TRow> FRows{Columns()};
};
