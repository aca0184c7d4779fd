#include "Src/core/files/Companion.h"

#include "Library/messages/WaitForm.h"
#include "Library/processes/Running.h"
#include "Platform/system/RunningPrograms.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QFileInfo>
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

std::optional<int> TCompanion::Run(const QStringList& Arguments, TWindowShow Show) const
{
    TProcess Process;
    if (Path().isEmpty() || !Process.Start(Path(), Arguments, Show, TAppOptions::ProgramFolder()))
        return {};
    if (Show == TWindowShow::Hidden) {
        if (!WaitForHidden(Process, "В изчакване..."))
            throw EError(QString("Програмата %1 е прекъсната. Не е известно дали е свършила работата си.")
                             .arg(QFileInfo(FName).fileName()));
        return Process.ExitCode();
    }
    TDVExecWaitForm Wait("В изчакване...");
    Wait.Show();
    while (!Process.Wait(50))
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    return Process.ExitCode();
}

void TCompanion::StartOnce(const QString& Purpose, const QStringList& Arguments, const QString& Missing) const
{
    if (IsRunning())
        ShowInfo("Модулът за " + Purpose + " е вече стартиран!");
    else if (!Start(Arguments))
        throw EError("Модулът за " + Purpose + ' ' + Missing);
}
