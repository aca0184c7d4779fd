#include "Platform/system/SystemService.h"

#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QSettings>
#include <QThread>

#ifdef Q_OS_WIN

#include <qt_windows.h>

namespace {

class TServiceManager {
public:
    explicit TServiceManager(const QString& Name)
        : FManager(OpenSCManagerW(nullptr, nullptr, SC_MANAGER_ALL_ACCESS)),
          Service(FManager ? OpenServiceW(FManager, qUtf16Printable(Name), SERVICE_ALL_ACCESS) : nullptr)
    {}
    ~TServiceManager()
    {
        for (const SC_HANDLE Handle : {Service, FManager})
            if (Handle)
                CloseServiceHandle(Handle);
    }
    Q_DISABLE_COPY(TServiceManager)

private:
    const SC_HANDLE FManager;

public:
    const SC_HANDLE Service;
};

void RequestServiceStart(const QString& Name)
{
    StartServiceW(TServiceManager(Name).Service, 0, nullptr);
}

} // namespace

bool ServiceExists(const QString& Name)
{
    return TServiceManager(Name).Service;
}

bool IsServiceRunning(const QString& Name)
{
    const TServiceManager Manager(Name);
    SERVICE_STATUS Status;
    return Manager.Service && QueryServiceStatus(Manager.Service, &Status) &&
           Status.dwCurrentState == SERVICE_RUNNING;
}

void StopServiceAndWait(const QString& Name)
{
    const TServiceManager Manager(Name);
    if (!Manager.Service)
        return;
    SERVICE_STATUS Status;
    ControlService(Manager.Service, SERVICE_CONTROL_STOP, &Status);
    QThread::sleep(1);
}

QString GetServiceImagePath(const QString& Name)
{
    const QSettings Key(R"(HKEY_LOCAL_MACHINE\System\CurrentControlSet\Services\)" + Name,
                        QSettings::NativeFormat);
    if (!Key.contains("Start"))
        return {};
    const QString CommandLine = Key.value("ImagePath").toString();
    return QDir::fromNativeSeparators(CommandLine.startsWith('"') ? CommandLine.section('"', 1, 1)
                                                                  : CommandLine);
}

#else

namespace {

// Returns when the work is done.
QString Systemctl(const QStringList& Arguments, const QString& Name)
{
    QProcess Process;
    Process.start("systemctl", Arguments + QStringList{"--no-ask-password", "--", Name + ".service"});
    Process.waitForFinished();
    return QString::fromLocal8Bit(Process.readAllStandardOutput()).trimmed();
}

QString ServiceProperty(const QString& Name, const QString& Property)
{
    return Systemctl({"show", "--value", "--property=" + Property}, Name);
}

void RequestServiceStart(const QString& Name)
{
    Systemctl({"start"}, Name);
}

} // namespace

bool ServiceExists(const QString& Name)
{
    return ServiceProperty(Name, "LoadState") == "loaded";
}

bool IsServiceRunning(const QString& Name)
{
    return ServiceProperty(Name, "ActiveState") == "active";
}

void StopServiceAndWait(const QString& Name)
{
    Systemctl({"stop"}, Name);
}

QString GetServiceImagePath(const QString& Name)
{
    return QRegularExpression("path=(.*?) ;").match(ServiceProperty(Name, "ExecStart")).captured(1);
}

#endif

void StartServiceAndWait(const QString& Name)
{
    if (!ServiceExists(Name))
        return;
    RequestServiceStart(Name);
    for (int Polls = 0; Polls < 10 && !IsServiceRunning(Name); ++Polls)
        QThread::sleep(1);
}
