#include "Src/main-window/Start.h"

#include "Library/processes/DVOneInstance.h"
#include "Library/settings/DVRegIniFile.h"
#include "Platform/forms/Guard.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/CommandLine.h"
#include "Src/core/ExactClock.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/WorkstationSettings.h"
#include "Src/main-window/MainFrm.h"
#include "Src/main-window/Services.h"
#include "Src/shared-ui/forms/ToolIcons.h"

#include <QApplication>
#include <QFile>
#include <QSessionManager>

namespace {

// While a period is being closed, only the wizard that does so may start the program.
bool IsOldPeriodInstallation()
{
    TDVRegIniFile Program({}, TRegistryRoot::Machine);
    if (!Program.OpenKeyReadOnly("Software\\Dravik\\Tavorin"))
        return false;
    const QString Folder = Program.Read("InstallDirectory", "");
    return !Folder.isEmpty() && QFile::exists(Folder + "/History/Options.reg");
}

// An update of the system may have taken the settings away.
void RestoreLostSettings()
{
    if (QFile::exists(TAppOptions::ProgramFolder() + "/skip_settings_check.txt") ||
        !AppOptions->IsRestoreOffered())
        return;
    if (Confirm("Поради вмешателство от страна на операционната система вследствие на приложени "
                "актуализации или други процедури, локалните настройки на програмата са били изтрити.\r\n"
                "Желаете ли да бъде възстановено тяхно архивно копие?"))
        AppOptions->RestoreFromBackup();
    AppOptions->MarkRestoreChecked();
}

bool MayStart(TDVOneInstance& Instance)
{
    Instance.OnApplicationExists = [&](TDVOneInstance& Sender) {
        Sender.Terminate = !AppOptions->AllowMultipleInstance() && !StartValues.IsOrderMode;
        Sender.RaisePriorInstance = Sender.Terminate;
        if (Sender.Terminate)
            ShowInfo(
                QApplication::applicationDisplayName() +
                (Sender.IsOfAnotherUser()
                     ? " е отворен при друг потребител на този компютър. Влезте при него и го затворете, "
                       "преди да го стартирате тук."
                     : " вече е стартирана!"));
    };
    Instance.Terminate = false;
    Instance.Loaded();
    return !Instance.Terminate;
}

} // namespace

int RunTavorin()
{
    const QStringList CommandLine = QCoreApplication::arguments();
    const QString SettingsFile = TStartValues::Read(CommandLine).SettingsFileName;
    QApplication::setWindowIcon(ProgramIcon());
    InitN18Mode();
    InstallFailureHandler(false);
    InstallRights();
    ConnectServices();
    const auto Options = OpenAppOptions(SettingsFile);
    InstallFiscalSettings();
    if (SettingsFile.isEmpty())
        Guarded(RestoreLostSettings);
    TMainForm Main(CommandLine);
    QObject::connect(qApp, &QGuiApplication::commitDataRequest, &Main, [&Main](QSessionManager& Session) {
        if (!Main.isVisible()) // nobody works yet
            return;
        Session.cancel(); // else it ends the program at once, without a backup
        Main.LeaveWithSystem();
    });
    TDVOneInstance Instance(&Main);
    if (!MayStart(Instance))
        return 0;
    if (SettingsFile.isEmpty() && IsOldPeriodInstallation()) {
        ShowError("В момента сте в стар период.\r\n"
                  "Програмата може да се стартира само от съветника за приключване на периоди.");
        return 1;
    }
    AskForExactTime();
    TDM Module;
    StartChainOrderClient();
    bool Started = false;
    Guarded([&] { Started = Main.Start(); });
    const int ExitCode = Started ? QApplication::exec() : 1;
    Guarded([] { AppOptions->SaveWithBackup(); });
    return ExitCode;
}
