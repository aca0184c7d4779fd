#pragma once

#include "Platform/forms/Form.h"
#include "Src/fiscal/Fiscal.h"

#include <QComboBox>

// Why a sale is refunded. It opens on the reason that fits the credit note.
class TN18StornoTypeSelectDialog : public TForm {
    Q_OBJECT
    CONTROL(QComboBox, cbStornoType);
    ACTION(acN18FDOperations, "&Фискално устройство", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TN18StornoTypeSelectDialog(const TStornoCase& Case);

    TFDStornoType StornoType() const { return static_cast<TFDStornoType>(cbStornoType->currentIndex()); }

private:
    bool KeyPreview(QKeyEvent& Key) override;
    QString Condition() const;
    void acN18FDOperationsExecute() { OpenN18FDOperations(); }
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const TStornoCase FCase;
};
