#include "Src/fiscal/WorkstationSettings.h"

#include "Src/core/Messages.h"
#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/settings/AppOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"

#include <QScopeGuard>

namespace {

void TakeOver()
{
    TFiscalDeviceOptions& Options = FDOptions();
    Options.N18FDDeviceType = AppOptions->N18FDDeviceType();
    Options.N18LogFPCommands = AppOptions->N18LogFPCommands();
    Options.N18LogFPCommandsExt = AppOptions->N18LogFPCommandsExt();
    Options.N18UseDaisyDateTimeFormat2 = AppOptions->N18UseDaisyDateTimeFormat2();
    Options.N18OverrideEltradeCardPaymentNumber = AppOptions->N18OverrideEltradeCardPaymentNumber();
    Options.N18OverrideZekaCardPaymentNumber = AppOptions->N18OverrideZekaCardPaymentNumber();
}

// Asks the device that is entered, not the one in use, who it is.
void CheckDevice(const TSettingsPages& Pages)
{
    const int DeviceType = Pages.Entered("N18FDDeviceType").toInt();
    if (DeviceType == 0)
        throw EError("Изберете фискално устройство.");
    TFiscalDeviceComSettings& Settings = FDComSettings();
    const auto Restore = qScopeGuard([&Settings, InUse = Settings] { Settings = InUse; });
    Settings.DeviceType = N18DeviceTypeToFamily(DeviceType, Settings.IsKeyPadFiscalDevice);
    Settings.ComPort = "COM" + Pages.Entered("N18FDComPort").toString();
    Settings.BaudRate = Pages.Entered("N18FDCOMBaudRate").toInt();
    TDiagnosticInfo Device;
    const TFiscalResult Result = FiscalPrinter(Settings.DeviceType).ReadDiagnosticInfo(false, Device);
    if (!Result)
        throw EError(Result.ErrorText + "\r\nSBA: " + FormatStatusBits(Result.Status));
    ShowInfo(QString("Статус на фиск. устройство: ОК!\r\nSN / ФМ: %1 / %2")
                 .arg(Device.SerialNumber, Device.FiscalMemoryNumber));
}

} // namespace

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
    SettingsWindows.CheckFiscalDevice = CheckDevice;
}
