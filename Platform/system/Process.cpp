#include "Platform/system/Process.h"

#include <QDir>
#include <QProcess>
#include <QStandardPaths>

#include <utility>

#ifdef Q_OS_WIN
#include <qt_windows.h>
#else
#include <cerrno>
#endif

namespace {

#ifdef Q_OS_WIN
constexpr int NotFound = ERROR_FILE_NOT_FOUND;
constexpr int Refused = ERROR_ACCESS_DENIED;

void PrepareWindow(QProcess& Process, TWindowShow Show)
{
    const WORD Modes[] = {SW_HIDE, SW_SHOWNORMAL, SW_SHOWMINNOACTIVE, SW_SHOWMAXIMIZED};
    const WORD Mode = Modes[static_cast<int>(Show)];
    Process.setCreateProcessArgumentsModifier([Mode](QProcess::CreateProcessArguments* Arguments) {
        Arguments->flags &= ~CREATE_NO_WINDOW;
        Arguments->flags |= CREATE_NEW_CONSOLE | CREATE_DEFAULT_ERROR_MODE;
        Arguments->startupInfo->dwFlags &= ~STARTF_USESTDHANDLES;
        Arguments->startupInfo->dwFlags |= STARTF_USESHOWWINDOW;
        Arguments->startupInfo->wShowWindow = Mode;
    });
}
#else
constexpr int NotFound = ENOENT;
constexpr int Refused = EACCES;

void PrepareWindow(QProcess&, TWindowShow) {} // the window manager decides
#endif

bool IsThere(const QString& Program, const QString& Folder)
{
    return (QFileInfo::exists(Program) || !QStandardPaths::findExecutable(Program).isEmpty()) &&
           (Folder.isEmpty() || QDir(Folder).exists());
}

// Destroying a QProcess ends its program. One that still runs is kept until the program ends, or we do.
void LetRun(std::unique_ptr<QProcess> Process)
{
    static auto& Running = *new QSet<QProcess*>;
    QProcess* Kept = Process.release();
    Kept->disconnect();
    Running.insert(Kept);
    QObject::connect(Kept, &QProcess::finished, Kept, [Kept] {
        Running.remove(Kept);
        Kept->deleteLater();
    });
}

} // namespace

TProcess::TProcess() = default;

TProcess::~TProcess()
{
    if (IsRunning())
        LetRun(std::move(FProcess));
}

bool TProcess::Start(const QString& Program, const QStringList& Arguments, TWindowShow Show,
                     const QString& Folder)
{
    if (IsRunning())
        LetRun(std::move(FProcess));
    FProcess = std::make_unique<QProcess>();
    connect(FProcess.get(), &QProcess::finished, this, &TProcess::Finished);
    FProcess->setProcessChannelMode(QProcess::ForwardedChannels);
    FProcess->setWorkingDirectory(Folder);
    if (Input.isEmpty()) {
        FProcess->setStandardInputFile(QProcess::nullDevice());
        PrepareWindow(*FProcess, Show);
    }
    FProcess->start(Program, Arguments);
    const bool Started = FProcess->waitForStarted(-1);
    if (Started && !Input.isEmpty()) {
        FProcess->write(std::exchange(Input, {}));
        FProcess->closeWriteChannel();
    }
    FErrorCode = Started ? 0 : IsThere(Program, Folder) ? Refused : NotFound;
    return Started;
}

QString TProcess::ErrorText() const
{
    return FErrorCode == 0 ? QString() : qt_error_string(FErrorCode);
}
bool TProcess::IsRunning() const
{
    return FProcess && FProcess->state() != QProcess::NotRunning;
}

bool TProcess::Wait(int Milliseconds)
{
    return !IsRunning() || FProcess->waitForFinished(Milliseconds);
}

void TProcess::Kill()
{
    if (!IsRunning())
        return;
    FProcess->kill();
    FProcess->waitForFinished(-1);
}

int TProcess::ExitCode() const
{
    constexpr int Crashed = 128; // and the signal, as a shell reports it
    return FProcess->exitStatus() == QProcess::NormalExit ? FProcess->exitCode()
                                                          : Crashed + FProcess->exitCode();
}
