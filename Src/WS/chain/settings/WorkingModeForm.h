#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/forms/Form.h"
#include "Src/settings/SecretEdit.h"
#include "Src/settings/WorkingMode.h"

#include <QSpinBox>

class TSettingsPages;

// Does the pharmacy belong to a chain, and how does it reach the chain's service? What concerns the central
// store is saved with the window of settings that this one was opened from.
class TWorkingModeForm : public TForm {
    Q_OBJECT
    CONTROL(QCheckBox, cbxUseVirelan, "Използвай централен сървър за вериги аптеки");
    CONTROL(QLineEdit, edWSServerAddress);
    CONTROL(QLineEdit, edWSUserName);
    CONTROL(TSecretEdit, edWSPassword);
    CONTROL(QCheckBox, cbxEnableCentralStoreQuantityInOrders,
            "Показвай наличност от Централен склад в заявка");
    CONTROL(QSpinBox, edCentralStorePharmID);
    ACTION(acLoyaltyProgram, "&Лоялност", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TWorkingModeForm(TSettingsPages& Pages);

private:
    void acLoyaltyProgramExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TSettingsPages& FPages;
    TGeneralOptionsPharmWorkingModeSettings FMode; // as it was stored when the window opened
};

// The pharmacy's access to the chain's loyalty programme.
class TLoyaltyModuleSettingsForm : public TForm {
    Q_OBJECT
    CONTROL(QCheckBox, cbxIsActive, "Обектът участва в програма \"Лоялност\" за веригата");
    CONTROL(QLineEdit, edUserName);
    CONTROL(TSecretEdit, edPassword);
    CONTROL(QLineEdit, edPharmacyNo);
    CONTROL(QCheckBox, cbxSynchCustomers, "Синхронизирай клиенти с клиентска карта");
    ACTION(acTestSettings, "&Тест", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TLoyaltyModuleSettingsForm();

private:
    void Apply() const;
    void acTestSettingsExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};
