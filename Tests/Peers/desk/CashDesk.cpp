#include "Tests/Peers/desk/CashDesk.h"

#include "Src/core/workstation/AppOptions.h"

namespace {

// The number of a family of devices in the local settings.
int SettingOf(const QString& Family)
{
    return static_cast<int>(
        QStringList{"", "eltrade", "datecs", "datecs-keypad", "daisy", "tremol", "datecs-x"}.indexOf(Family));
}

TFiscalDeviceType TypeOf(const QString& Family)
{
    bool HasKeyPad = false;
    return N18DeviceTypeToFamily(SettingOf(Family), HasKeyPad);
}

} // namespace

TCashDesk::TCashDesk(const QString& Family) : TWire(Family, TypeOf(Family))
{
    AppOptions->SetN18FiscalDeviceConnected(true);
    AppOptions->SetN18FDDeviceType(SettingOf(Family));
    AppOptions->SetN18WorkStationID(1);
    Device->Till.OnPaper = [this](const QString& Line) { Paper += Line; };
    Passes = [this](const QByteArray&) { return !FIsPulledOut; };
    Spoil = [this](const QByteArray& Reply) {
        if (FPullOutWhen && FPullOutWhen(Device->Till)) {
            FPullOutWhen = {};
            FIsPulledOut = true;
        }
        return FIsPulledOut ? QByteArray() : Reply;
    };
}
