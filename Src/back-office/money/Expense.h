#pragma once

#include "Library/freeform/FreeFormObject.h"
#include "Src/core/ProgramClock.h"

// A running cost of the pharmacy: rent, salaries, services. An amount below 0 is an income.
class TExpense : public TFreeForm<TExpense> {
    Q_OBJECT
    PUBLISHED(QDate, EXPENSE_DATE, N18Date())
    PUBLISHED(int, EXPENSE_TYPE_ID, -1)
    PUBLISHED(Currency, AMOUNT) // without VAT
    PUBLISHED(double, VAT, 20)
    PUBLISHED(QString, REMARK)
    Q_PROPERTY(Currency AmountWithVAT READ AmountWithVAT)

public:
    TExpense();

    Currency AmountWithVAT() const { return Currency(AMOUNT().ToDouble() * (1 + VAT() / 100)); }

    TDialogControls GetDialogControls() const override;
    void Validate() override;
    void Load(int ID) override;
    void Save() override;
    void Delete(int ID) override;
};
