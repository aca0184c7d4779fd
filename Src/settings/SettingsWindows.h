#pragma once

#include <functional>

void ConnectSettings(); // once, before the workstation's settings are opened

class TAction;
class TSettingsPages;

// Windows of other subsystems that buttons of the settings open. Those subsystems fill them in when the
// program starts; the button of an empty one is disabled and says so. The pages tell what the user has
// entered so far.
struct TSettingsWindows {
    using TWindow = std::function<void(TSettingsPages& Pages)>;

    // of the workstation
    TWindow CheckFiscalDevice;
    TWindow FiscalDeviceSettings;
    std::function<void(TSettingsPages& Pages)> CompleteFiscalPage; // when the window is made
    TWindow EMVSSettings;
    TWindow EMVSTest;

    // of the pharmacy
    TWindow NZOKBlanksTemplates;
    TWindow NZOKSpecData;
    TWindow Promotions;
    TWindow RecipesFormula;
    TWindow TestPrescriberCheck;
    TWindow WorkingMode;
};

extern TSettingsWindows SettingsWindows;

// Disables the action for good while nobody has filled the window.
void NeedsWindow(TAction& Action, const TSettingsWindows::TWindow& Window);
