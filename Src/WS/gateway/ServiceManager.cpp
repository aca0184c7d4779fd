#include "Src/WS/gateway/ServiceManager.h"

#include "Library/texts/Splitting.h"
#include "Platform/files/Files.h"
#include "Platform/settings/IniFile.h"
#include "Platform/system/SystemService.h"
#include "Src/core/DailyLog.h"
#include "Src/core/files/Archives.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Services.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/GatewayOptions.h"

#include <QFileInfo>
#include <QMutex>

namespace {

const QString GatewayService = "TVNConnect", UpdaterService = "TVNServicesUpdater";

std::array<quint16, 4> VersionNumbers(const QString& Text)
{
    std::array<quint16, 4> Numbers{};
    const QStringList Parts = Text.trimmed().split('.');
    for (int At = 0; At < std::min<qsizetype>(4, Parts.size()); ++At) {
        bool IsNumber = false;
        Numbers[At] = Parts[At].toUShort(&IsNumber);
        if (!IsNumber)
            throw EConvertError("Невалидна версия: " + Text);
    }
    return Numbers;
}

bool IsNewerVersion(const QString& Offered, const QString& ServiceFolder)
{
    const QString Installed = ServiceFolder + "/ver.ini";
    return !QFile::exists(Installed) ||
           VersionNumbers(Offered) > VersionNumbers(QString(ReadFile(Installed)).section('\n', 0, 0));
}

struct TOfferedArchive {
    QString Name; // empty when there is nothing new
    QByteArray HexDigest;
};

// The description has lines of component; archive; version; digest.
TOfferedArchive FindOffer(const QString& Description, const QString& ServiceFolder)
{
    TOfferedArchive Offer;
    for (const QString& Line : Description.split('\n')) {
        const QStringList Fields = SplitQuotedTextToList(Line.trimmed(), ";");
        if (Fields.size() < 3 || Fields[0].trimmed().compare(GatewayService, Qt::CaseInsensitive) != 0)
            continue;
        if (!IsNewerVersion(Fields[2], ServiceFolder))
            return {};
        Offer = {Fields[1].trimmed(), Fields.value(3).toLatin1()};
    }
    if (Offer.Name != SafeFileName(Offer.Name))
        throw EError("Невалидно име на архив: " + Offer.Name);
    return Offer;
}

} // namespace

TTVNConnectServiceManager::TTVNConnectServiceManager(EAction Action)
    : FAction(Action),
      FArchivePassword(GeneralOptions->TVNConnectUpdatePassword()),
      FNoCacheSuffix(GetNoCacheURLSuffix())
{}

void TTVNConnectServiceManager::run()
{
    static QMutex OneAtATime; // a start must not come between an update's stop and its files
    const QMutexLocker Locked(&OneAtATime);
    if (!ServiceExists(GatewayService))
        return;
    if (FAction != Start && IsServiceRunning(GatewayService))
        StopServiceAndWait(GatewayService);
    if (FAction == Restart)
        msleep(5 * GatewayTimes.Second);
    try {
        if (FAction == Update && !IsServiceRunning(GatewayService)) // the service may refuse to stop
            RunUpdate();
    } catch (const EError& Error) {
        WriteDailyLog("TVNConnect не е актуализиран. " + Error.Message());
    }
    if (!IsServiceRunning(GatewayService))
        StartServiceAndWait(GatewayService);
}

// The settings file of the maker's updater, which is a service or lies beside this program.
QString TTVNConnectServiceManager::UpdaterSettingsFile() const
{
    if (ServiceExists(UpdaterService)) {
        const QFileInfo Updater(GetServiceImagePath(UpdaterService));
        return Updater.filePath().isEmpty() ? QString()
                                            : Updater.path() + "/" + Updater.completeBaseName() + ".ini";
    }
    const QString File = TAppOptions::ProgramFolder() + "/TvnServiceUpdater.ini";
    if (!QFile::exists(File)) {
        TIniFile Settings(File);
        Settings.WriteString("Main", "UpdateServerURL", "https://updates.tavorin.example/services/");
        Settings.WriteInteger("Main", "UpdateCheckInterval", 3600000);
    }
    return File;
}

void TTVNConnectServiceManager::RunUpdate() const
{
    const QString Program = GetServiceImagePath(GatewayService);
    const QString Settings = Program.isEmpty() ? QString() : UpdaterSettingsFile();
    QString Server =
        Settings.isEmpty() ? QString() : TIniFile(Settings).ReadString("Main", "UpdateServerURL", QString());
    if (Server.isEmpty())
        return;
    if (!Server.endsWith('/'))
        Server += '/';

    const QByteArray Description = FetchVouchingText(Server + "upddescr.txt" + FNoCacheSuffix);
    WriteFile(QFileInfo(Settings).path() + "/upddescr.txt",
              [&](QIODevice& File) { WriteAll(File, Description); });
    const QString Folder = QFileInfo(Program).path();
    const TOfferedArchive Offer = FindOffer(Description, Folder);
    if (Offer.Name.isEmpty())
        return;

    const QString Archive = Folder + "/" + Offer.Name;
    DownloadVouchedFile(Server + Offer.Name + FNoCacheSuffix, Offer.HexDigest, Archive);
    if (!ExtractArchive(Archive, Folder, FArchivePassword.Reveal(), TArchiveFolders::Dropped))
        throw EError("Архивът не може да бъде разопакован: " + Archive);
}

void RunTVNConnectServiceEvent(const QString& Event)
{
    using TManager = TTVNConnectServiceManager;
    auto* Manager = new TManager(Event == "TNVC_UPDATE"    ? TManager::Update
                                 : Event == "TVNC_RESTART" ? TManager::Restart
                                                           : TManager::Start);
    QObject::connect(Manager, &QThread::finished, Manager, &QObject::deleteLater);
    Manager->start();
}

void ConnectGateway()
{
    Services.RunGateway = RunTVNConnectServiceEvent;
}
