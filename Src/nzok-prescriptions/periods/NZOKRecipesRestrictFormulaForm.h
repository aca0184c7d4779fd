#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>
#include <QLineEdit>

// The fund's contract limits the prescriptions of a half-month by the pharmacy's
// staff and hours. This window shows the formula with its present result, and
// changes its figures in the general options, which the caller saves.
class TNZOKRecipesRestrictFormulaForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, lblMBORP);
    CONTROL(QLineEdit, edBMFOne);
    CONTROL(QLineEdit, edBMFOneAndHalf);
    CONTROL(QLineEdit, edBMFHalf);
    CONTROL(QLineEdit, edWorkTime);
    CONTROL(QLineEdit, edWorkDays);
    CONTROL(QLineEdit, edRecipeTime);
    CONTROL(QLineEdit, edProtocolTime);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");
    ACTION(acEnableSettings, "", "Ctrl+Shift+Alt+E"); // opens the figures that the contract fixes

public:
    explicit TNZOKRecipesRestrictFormulaForm(QWidget* Owner = nullptr);

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
    void acEnableSettingsExecute() { EnableFixedFigures(true); }

    void EnableFixedFigures(bool Enabled);
    QWidget* Formula();

    const std::vector<std::pair<QLineEdit*, const char*>> FFigures = {
        {edBMFOne, "NZOKBMFOne"},     {edBMFOneAndHalf, "NZOKBMFOneAndHalf"}, {edBMFHalf, "NZOKBMFHalf"},
        {edWorkTime, "NZOKWorkTime"}, {edWorkDays, "NZOKWorkDays"},           {edRecipeTime, "NZOKSPOROP"},
        {edProtocolTime, "NZOKSPOP"}};
};
