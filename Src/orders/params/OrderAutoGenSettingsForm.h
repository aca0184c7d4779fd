#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QCheckBox>
#include <QListWidget>

// What counts as demand when quantities are worked out: the issue documents of the whole pharmacy, its
// transfers, and on this workstation the articles for veterans.
class TOrderAutoGenSettingsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QListWidget, clbInvProtocolTypes);
    CONTROL(QCheckBox, cbxUseVeteranArticles, "Включвай стоки с тип рецепта 5B (ветерани)");
    CONTROL(QCheckBox, cbxUseAutoTransferQuantitiesInOrders, "Включвай количества от автоматични трансфери");
    ACTION(acOk, "Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

public:
    explicit TOrderAutoGenSettingsForm(QWidget* Owner = nullptr);

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};
