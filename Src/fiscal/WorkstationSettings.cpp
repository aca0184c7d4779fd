#include "Src/fiscal/WorkstationSettings.h"

#include "Src/fiscal/FiscalDeviceSettings.h"
#include "Src/settings/AppOptions.h"
#include "Src/settings/SettingEntry.h"

static void TakeOver()
{
    TFiscalDeviceOptions& Options = FDOptions();
    Options.N18FDDeviceType = AppOptions->N18FDDeviceType();
    Options.N18LogFPCommands = AppOptions->N18LogFPCommands();
    Options.N18LogFPCommandsExt = AppOptions->N18LogFPCommandsExt();
    Options.N18UseDaisyDateTimeFormat2 = AppOptions->N18UseDaisyDateTimeFormat2();
    Options.N18OverrideEltradeCardPaymentNumber = AppOptions->N18OverrideEltradeCardPaymentNumber();
    Options.N18OverrideZekaCardPaymentNumber = AppOptions->N18OverrideZekaCardPaymentNumber();
}

void InstallFiscalSettings()
{
    TakeOver();
    QObject::connect(AppOptions, &TAppOptions::Changed, AppOptions, TakeOver);
    SettingChoices["N18FDDeviceType"] = [] {
        TKeyItems Devices{{"Изберете устройство ...", 0}};
        for (const QString& Name : N18DeviceTypeNames())
            Devices.push_back({Name, static_cast<int>(Devices.size())});
        return Devices;
    };
}
