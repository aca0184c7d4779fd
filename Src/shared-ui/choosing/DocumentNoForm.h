#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/choosing/DocumentNo.h"
#include "Src/shared-ui/forms/ScanWatch.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>
#include <QSpinBox>

class TDocumentNoForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QSpinBox, edDocumentNo);
    CONTROL(QLabel, lblState);
    ACTION(acSelect, "&Избор...", "F1");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TDocumentNoForm(const TDocumentLookup& Documents, QWidget* Owner = nullptr);

    TDocumentNo Chosen() const { return {edDocumentNo->value(), FIsNew}; }

private:
    bool KeyPreview(QKeyEvent& Key) override;
    void acSelectExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    int NextNo() const;
    bool Exists() const;
    void ShowState();

    TDocumentLookup FDocuments;
    bool FIsNew = true; // as the user reads it
    TScanWatch FScanner;
};
