#include "Src/settings/SettingsWindows.h"

#include "Platform/forms/Action.h"

TSettingsWindows SettingsWindows;

void NeedsWindow(TAction& Action, const TSettingsWindows::TWindow& Window)
{
    if (!Window)
        Action.SetMissing("Тази част на програмата не е инсталирана.");
}
