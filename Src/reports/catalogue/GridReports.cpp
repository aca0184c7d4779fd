#include "Src/reports/catalogue/GridReports.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>

// Every user of the computer can read a command line, so the password travels in the environment, where the
// database client looks for it.
static void RunGridReportTool(const QStringList& More)
{
    if (!HasRight(raGridReports))
        throw EError("Нямате право да използвате справките в табличен вид!");
    const QString Program = QCoreApplication::applicationDirPath() + "/Tvn2DynamicReports.exe";
    if (!QFileInfo::exists(Program))
        throw EError("Модулът за справки в табличен вид не е намерен!");
    const QString Host =
        AppOptions->DatabaseHostName().isEmpty() ? "127.0.0.1" : AppOptions->DatabaseHostName();
    const QString Database = QString("type:fb[;]path:%1:%2[;]user:%3[;]pass:")
                                 .arg(Host, DatabaseFile(), AppOptions->DatabaseUser());
    QProcessEnvironment Environment = QProcessEnvironment::systemEnvironment();
    Environment.insert("ISC_PASSWORD", AppOptions->DatabasePassword().Reveal());

    QProcess Tool;
    Tool.setProcessEnvironment(Environment);
    Tool.start(Program, QStringList{"-dbnfo", Database, "-dstbl", "GR_DATASOURCE", "-rpttbl", "GR_REPORT",
                                    "-u", QString::number(GetCurrentUserID())} +
                            More);
    if (!Tool.waitForStarted())
        throw EError("Модулът за справки в табличен вид не може да се стартира: " + Tool.errorString());
    TDVExecWaitForm Wait("Моля, изчакайте...");
    Wait.Show();
    while (Tool.state() != QProcess::NotRunning && !Tool.waitForFinished(50))
        QCoreApplication::processEvents();
}

void RunGridReport(int ID)
{
    RunGridReportTool(
        {"-pr", GetQueryValue("SELECT NAME FROM GR_REPORT WHERE ID = :ID", {{"ID", ID}}).toString()});
}

void EditGridReports()
{
    RunGridReportTool({"-e", "1"});
}
