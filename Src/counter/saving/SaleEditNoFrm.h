#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QSpinBox>

enum class ERenumbered { DrugSales, Prescriptions };

// Shifts the numbers of stored prescriptions by one amount: those of a year, where they are counted by the
// year, else all. The user has to see to it that the new numbers meet no others.
class TSaleEditNoFrm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVEdit, edIncrement, etInteger);
    CONTROL(QSpinBox, seYear);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Затвори", "Esc");

public:
    explicit TSaleEditNoFrm(ERenumbered What, QWidget* Owner = nullptr);

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const ERenumbered FWhat;
    const bool FIsYearly;
};
