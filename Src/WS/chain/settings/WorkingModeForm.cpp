#include "Src/WS/chain/settings/WorkingModeForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Src/WS/chain/service/Loyalty.h"

#include <QScopeGuard>

TWorkingModeForm::TWorkingModeForm(TSettingsPages& Pages)
    : TForm("Настройки за режим на работа на аптеката"), FPages(Pages)
{
    FMode.Load();
    cbxUseVirelan->setChecked(FMode.UseVirelan());
    edWSServerAddress->setText(FMode.WSServerAddress());
    edWSServerAddress->setPlaceholderText("с https:// отпред връзката е защитена");
    edWSServerAddress->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 38);
    edWSUserName->setText(FMode.WSUserName());
    edWSPassword->SetValue(QVariant::fromValue(FMode.WSPassword()));
    cbxEnableCentralStoreQuantityInOrders->setChecked(
        Pages.Entered("EnableCentralStoreQuantityInOrders").toBool());
    edCentralStorePharmID->setRange(0, 999999999);
    edCentralStorePharmID->setValue(Pages.Entered("CentralStorePharmID").toInt());

    QWidget* Service = Group("Настройки", {{"Адрес на уеб-услуга :", edWSServerAddress},
                                           {"Потребител за уеб-услуга :", edWSUserName},
                                           {"Парола за уеб-услуга :", edWSPassword}});
    QWidget* Store = Panel({{cbxEnableCentralStoreQuantityInOrders},
                            {"Код на обект - централен склад :", edCentralStorePharmID}});
    Lay({{cbxUseVirelan}, {Service}, {Store}, {acLoyaltyProgram, acOk, acCancel}});
    for (QWidget* Part : {Service, Store}) {
        Part->setEnabled(FMode.UseVirelan());
        connect(cbxUseVirelan, &QCheckBox::toggled, Part, &QWidget::setEnabled);
    }
}

void TWorkingModeForm::acLoyaltyProgramExecute()
{
    TLoyaltyModuleSettingsForm().ShowModal();
}

void TWorkingModeForm::acOkExecute()
{
    TGeneralOptionsPharmWorkingModeSettings Mode, Stored;
    Mode.SetUseVirelan(cbxUseVirelan->isChecked());
    Mode.SetWSServerAddress(edWSServerAddress->text().trimmed());
    Mode.SetWSUserName(edWSUserName->text());
    Mode.SetWSPassword(edWSPassword->Value().value<TSecret>());
    ChangeDatabase({lkSettings}, [&] {
        Stored.Load();
        SettleProperties(Mode, FMode, Stored, "режима на работа на аптеката");
        Mode.Save();
    });
    GeneralOptions->WorkingMode.Load();
    FPages.Enter("EnableCentralStoreQuantityInOrders", cbxEnableCentralStoreQuantityInOrders->isChecked());
    FPages.Enter("CentralStorePharmID", edCentralStorePharmID->value());
    CloseWith(mrOk);
}

TLoyaltyModuleSettingsForm::TLoyaltyModuleSettingsForm() : TForm("Програма \"Лоялност\"")
{
    cbxIsActive->setChecked(GeneralOptions->LoyaltyProgramIsActive());
    edUserName->setText(GeneralOptions->LoyaltyProgramUserName());
    edPassword->SetValue(QVariant::fromValue(GeneralOptions->LoyaltyProgramPassword()));
    edPharmacyNo->setText(GeneralOptions->PHARMACY_NO());
    edPharmacyNo->setEnabled(false);
    cbxSynchCustomers->setChecked(GeneralOptions->LoyaltyProgramSynchCustomers());
    Lay({{cbxIsActive},
         {"Потребител :", edUserName},
         {"Парола :", edPassword},
         {"НЗОК Код :", edPharmacyNo},
         {cbxSynchCustomers},
         {acTestSettings, acOk, acCancel}});
}

void TLoyaltyModuleSettingsForm::Apply() const
{
    GeneralOptions->SetLoyaltyProgramIsActive(cbxIsActive->isChecked());
    GeneralOptions->SetLoyaltyProgramUserName(edUserName->text());
    GeneralOptions->SetLoyaltyProgramPassword(edPassword->Value().value<TSecret>());
    GeneralOptions->SetLoyaltyProgramSynchCustomers(cbxSynchCustomers->isChecked());
}

void TLoyaltyModuleSettingsForm::acTestSettingsExecute()
{
    const QString User = GeneralOptions->LoyaltyProgramUserName();
    const TSecret Password = GeneralOptions->LoyaltyProgramPassword();
    const auto Restore = qScopeGuard([&] {
        GeneralOptions->SetLoyaltyProgramUserName(User);
        GeneralOptions->SetLoyaltyProgramPassword(Password);
    });
    GeneralOptions->SetLoyaltyProgramUserName(edUserName->text());
    GeneralOptions->SetLoyaltyProgramPassword(edPassword->Value().value<TSecret>());
    try {
        PingLoyaltyService();
    } catch (const EError& Error) {
        throw EError("Грешка при осъществяването на връзка с услугата: \r\n" + Error.Message());
    }
    ShowInfo("ОК!");
}

void TLoyaltyModuleSettingsForm::acOkExecute()
{
    if (cbxIsActive->isChecked() && edUserName->text().isEmpty())
        throw EError("Въведете потребителско име!");
    if (cbxIsActive->isChecked() && edPassword->Value().value<TSecret>().IsEmpty())
        throw EError("Въведете парола!");
    Apply();
    GeneralOptions->Save();
    CloseWith(mrOk);
}
