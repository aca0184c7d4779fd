#pragma once

#include "Library/settings/DVOptionsDialog.h"
#include "Library/settings/FormStore.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"

// The settings of this workstation.
class TAppOptionsDialogForm : public TDVDialogFrm {
    Q_OBJECT
    ACTION(acTestConnection, "Провери &връзката", "");
    ACTION(acRestoreDatabase, "Възстанови от архив ...", "");
    ACTION(acCheckFiscalDevice, "Проверка статус на ФУ", "");
    ACTION(acFiscalDeviceSettings, "Настройки на фискалното устройство", "");
    ACTION(acEMVSSettings, "Настройки верификация", "");
    ACTION(acEMVSTest, "Тест на верификацията", "");
    ACTION(acImportSorvaneData, "Импорт", "");
    CONTROL(QLabel, lblImportSorvaneData, "Импортиране на данни от други софтуери");

public:
    CONTROL(TSettingsPages, Pages, {AppOptions, AppOptions->AdvancedOptions()});

    explicit TAppOptionsDialogForm(TDVDialog& Dialog);

private:
    void acTestConnectionExecute();
    void acRestoreDatabaseExecute();
    void acCheckFiscalDeviceExecute() { SettingsWindows.CheckFiscalDevice(*Pages); }
    void acFiscalDeviceSettingsExecute() { SettingsWindows.FiscalDeviceSettings(*Pages); }
    void acEMVSSettingsExecute() { SettingsWindows.EMVSSettings(*Pages); }
    void acEMVSTestExecute() { SettingsWindows.EMVSTest(*Pages); }
    void acImportSorvaneDataExecute();

    TDVFormStore FormStore{*this};
};

class TAppOptionsDialog : public TDVOptionsDialog {
public:
    TAppOptionsDialog();

    // The user left the dialog to import data or to restore a backup; whoever ran it starts that.
    static inline bool IsImportRequested = false;
    static inline bool IsRestoreRequested = false;

protected:
    std::unique_ptr<TDVDialogFrm> CreateForm() override;
    void InitForm() override {}
    void CheckForm() override;
    void ApplyForm() override;
};
