#include "Src/back-office/Companions.h"

#include "Library/messages/WaitForm.h"
#include "Platform/system/Process.h"
#include "Platform/system/RunningPrograms.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/users/Session.h"
#include "Src/settings/AppOptions.h"

#include <QStandardPaths>

QString TCompanion::Path() const
{
    const QString WithEnding = QStandardPaths::findExecutable(FName + ".exe", {TAppOptions::ProgramFolder()});
    return WithEnding.isEmpty() ? QStandardPaths::findExecutable(FName, {TAppOptions::ProgramFolder()})
                                : WithEnding;
}

bool TCompanion::IsRunning() const
{
    return !Path().isEmpty() && IsProcessRunning(QFileInfo(Path()).fileName());
}

void TCompanion::Stop() const
{
    if (IsRunning() && !TerminateProcessByName(QFileInfo(Path()).fileName()))
        throw EError(QString("Програмата %1 не може да бъде затворена.").arg(FName));
}

bool TCompanion::Start(const QStringList& Arguments) const
{
    return !Path().isEmpty() &&
           TProcess().Start(Path(), Arguments, TWindowShow::Normal, TAppOptions::ProgramFolder());
}

std::optional<int> TCompanion::Run(const QStringList& Arguments) const
{
    TProcess Process;
    if (Path().isEmpty() ||
        !Process.Start(Path(), Arguments, TWindowShow::Normal, TAppOptions::ProgramFolder()))
        return {};
    TDVExecWaitForm Wait("В изчакване...");
    Wait.Show();
    while (!Process.Wait(50))
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    return Process.ExitCode();
}

namespace {

const TCompanion AdministrationServer("Brandel");

// Module: "Модулът за ..."
void StartOnce(const QString& Name, const QString& Module, const QStringList& Arguments = {},
               const QString& Missing = "не е намерен!")
{
    const TCompanion Program(Name);
    if (Program.IsRunning())
        ShowInfo("Модулът за " + Module + " е вече стартиран!");
    else if (!Program.Start(Arguments))
        throw EError("Модулът за " + Module + ' ' + Missing);
}

} // namespace

void StartChainOrderClient()
{
    const TCompanion Client("OrvelOrder");
    if (!QFile::exists(TAppOptions::ProgramFolder() + "/Ov.0") && !Client.IsRunning())
        Client.Start({"-s"});
}

void StartAdministrationServer()
{
    if (!AdministrationServer.Start({"-s"}))
        throw EError("Файлът Brandel.exe не може да бъде намерен!");
    ShowInfo("Административният модул е стартиран!");
}

void StopAdministrationServer()
{
    AdministrationServer.Stop();
    ShowInfo("Административният модул е затворен!");
}

void StartStockPriceChanger()
{
    StartOnce("Mardex", "промяна на цени на наличности");
}

void StartUpdateFilesComparer()
{
    const QDate Newest =
        GetQueryValue("SELECT MAX(UPDATE_DATE) FROM NZOK_UPDATE_FIX WHERE FIX_INDEX = 0").toDate();
    StartOnce(
        "Velmar", "сравняване на НЗОК актуализационни файлове",
        {"-E", QString::number(GetCurrentUserID()), GetChainHttpFolderURL(), Newest.toString("dd.MM.yyyy")},
        "не може да бъде намерен!");
}

void StartMicroinvestExport()
{
    StartOnce("ExportMicroinvest", "експорт към Микроинвест");
}

void StartBusinessNavigatorExport()
{
    StartOnce("ExportBusinessNavigator", "експорт към Бизнес навигатор");
}

void StartWorkFlowExport()
{
    StartOnce("ExportToWorkFlow", "експорт към Work Flow");
}

void StartAJURExport()
{
    StartOnce("ExportAJUR", "експорт към AJUR");
}
