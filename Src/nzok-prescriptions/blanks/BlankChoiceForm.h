#pragma once

#include "Src/nzok-prescriptions/blanks/NZOKBlanks.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QButtonGroup>
#include <QListWidget>
#include <QScrollArea>

class TPrescription;

// Asks before a blank is printed for its template, and for the line at each of its three places. Up and Down
// choose the template, outside the list of lines, and Enter prints. The workstation remembers the template.
class TPrescriptionBlankTypeParamForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QScrollArea, sbNZOKBlankTemplates);
    CONTROL(QListWidget, lbxPrescriptionItems);
    ACTION(acMoveAnItemUp, "Нагоре", "Ctrl+Up");
    ACTION(acMoveAnItemDown, "Надолу", "Ctrl+Down");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TPrescriptionBlankTypeParamForm(const TPrescription& Prescription);

    const TNZOKBlankItem& Template() const { return FTemplates.at(FChoices.checkedId()); }
    QStringList PrintOrder() const; // the index of the line at each place; -1 for none

private:
    void acMoveAnItemUpExecute() { MoveLine(-1); }
    void acMoveAnItemDownExecute() { MoveLine(1); }
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
    bool KeyPreview(QKeyEvent& Key) override;
    void DoAfterShow() override { Choose(FChoices.checkedId()); }

    void ShowTemplates();
    void ShowLines(const TPrescription& Prescription);
    void Choose(int Index);
    void MoveLine(int By);

    TNZOKBlanksList FTemplates;
    QButtonGroup FChoices;
};
