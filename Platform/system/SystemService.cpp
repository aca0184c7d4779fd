#include "Platform/system/SystemService.h"

#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QSettings>
#include <QThread>

#ifdef Q_OS_WIN

#include <qt_windows.h>

namespace {

// A service with the rights that a call needs. Everybody may look, few may start and stop.
class TOpenService {
public:
    TOpenService(const QString& Name, DWORD Rights)
        : FManager(OpenSCManagerW(nullptr, nullptr, SC_MANAGER_CONNECT)),
          Handle(FManager ? OpenServiceW(FManager, qUtf16Printable(Name), Rights) : nullptr)
    {}
    ~TOpenService()
    {
        for (const SC_HANDLE Each : {Handle, FManager})
            if (Each)
                CloseServiceHandle(Each);
    }
    Q_DISABLE_COPY(TOpenService)

private:
    const SC_HANDLE FManager;

public:
    const SC_HANDLE Handle;
};

bool RequestServiceStart(const QString& Name)
{
    const TOpenService Service(Name, SERVICE_START);
    return Service.Handle && StartServiceW(Service.Handle, 0, nullptr);
}

} // namespace

bool ServiceExists(const QString& Name)
{
    return TOpenService(Name, SERVICE_QUERY_STATUS).Handle;
}

bool IsServiceRunning(const QString& Name)
{
    const TOpenService Service(Name, SERVICE_QUERY_STATUS);
    SERVICE_STATUS Status;
    return Service.Handle && QueryServiceStatus(Service.Handle, &Status) &&
           Status.dwCurrentState == SERVICE_RUNNING;
}

void StopServiceAndWait(const QString& Name)
{
    const TOpenService Service(Name, SERVICE_STOP);
    SERVICE_STATUS Status;
    if (Service.Handle && ControlService(Service.Handle, SERVICE_CONTROL_STOP, &Status))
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

bool RequestServiceStart(const QString& Name)
{
    Systemctl({"start"}, Name);
    return true;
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
    if (!ServiceExists(Name) || !RequestServiceStart(Name))
        return;
    for (int Polls = 0; Polls < 10 && !IsServiceRunning(Name); ++Polls)
        QThread::sleep(1);
}
