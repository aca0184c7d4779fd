#include "Src/core/files/Downloads.h"

#include "Library/messages/Patience.h"
#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/http/HttpClient.h"
#include "Platform/system/Process.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"

#include <QApplication>
#include <QCryptographicHash>
#include <QDirIterator>
#include <QFileInfo>
#include <QHostAddress>
#include <QStandardPaths>
#include <QThread>
#include <QUrl>

namespace {

THTTPClient DownloadClient()
{
    THTTPClient Client;
    Client.FollowRedirects = true;
    Client.ReadTimeout = 10000;
    Client.WhileWaiting = TWhileWaiting::Block; // keys held back by it would never reach the window
    if (QThread::currentThread() == qApp->thread())
        Client.OnProgress =
            [Patience = std::make_shared<TPatience>("Изтегляне от сървъра...")](qint64 Done, qint64 Total) {
                if (!Patience->Lasts(Done, Total))
                    throw EError("Изтеглянето е прекъснато.");
            };
    return Client;
}

bool Fetches(const std::function<void()>& Request)
{
    try {
        Request();
        return true;
    } catch (const EError&) {
        return false;
    }
}

} // namespace

QString EnsureTrailingSlash(const QString& Address)
{
    return Address.endsWith('/') ? Address : Address + '/';
}

bool IsURLReachable(const QString& Address, int ReadTimeoutMs)
{
    THTTPClient Client = DownloadClient();
    Client.ReadTimeout = ReadTimeoutMs;
    return Fetches([&] { Client.Get(Address); });
}

QString GetNoCacheURLSuffix()
{
    if (!AppOptions->AdvancedOptions()->UseNoCacheType2())
        return {};
    return "?nc=" + QDateTime::currentDateTime().toString("ddMMyyyyHHmmss");
}

bool DownloadURLToFile(const QString& Address, const QString& FileName)
{
    return Fetches([&] { DownloadClient().GetToFile(Address, FileName); });
}

bool IsReachedInTheClear(const QString& Address)
{
    const QUrl Url(Address);
    return Url.scheme() != "https" && Url.host() != "localhost" && !QHostAddress(Url.host()).isLoopback();
}

QByteArray FetchVouchingText(const QString& Address)
{
    if (IsReachedInTheClear(Address))
        throw EError("Адресът за актуализации трябва да започва с https://");
    THTTPClient Client = DownloadClient();
    Client.FollowRedirects = QUrl(Address).scheme() == "https"; // https leads to no plain http
    return Client.Get(Address);
}

static bool IsDigestOf(const QByteArray& Content, const QByteArray& HexDigest)
{
    return QCryptographicHash::hash(Content, QCryptographicHash::Sha256) == QByteArray::fromHex(HexDigest);
}

void DownloadVouchedFile(const QString& Address, const QByteArray& HexDigest, const QString& FileName)
{
    const QByteArray Content = DownloadClient().Get(Address);
    if (!IsDigestOf(Content, HexDigest))
        throw EError("Файлът " + QFileInfo(FileName).fileName() + " не отговаря на контролната си сума.");
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Content); });
}

QByteArray FetchDigest(const QString& Address)
{
    constexpr int HexDigits = 64; // the file's name may follow
    const QString Query = Address.contains('?') ? "?" + Address.section('?', 1) : QString();
    return FetchVouchingText(Address.section('?', 0, 0) + ".sha256" + Query).left(HexDigits);
}

bool HasDigest(const QString& FileName, const QByteArray& HexDigest)
{
    return QFile::exists(FileName) && IsDigestOf(ReadFile(FileName), HexDigest);
}

void DownloadVouchedFile(const QString& Address, const QString& FileName)
{
    DownloadVouchedFile(Address, FetchDigest(Address), FileName);
}

bool DownloadFromUpdateServer(const QString& Path, const QString& FileName, const QString& ProgressText)
{
    TDVExecWaitForm Wait(ProgressText);
    if (!ProgressText.isEmpty())
        Wait.Show();
    return Fetches(
        [&] { DownloadVouchedFile(GetChainHttpFolderURL() + Path + GetNoCacheURLSuffix(), FileName); });
}

static QString ArchiverProgram()
{
    const QString Own = QStandardPaths::findExecutable("SEVENZIP", {TAppOptions::ProgramFolder()});
    if (!Own.isEmpty())
        return Own;
    return QStandardPaths::findExecutable("7zz").isEmpty() ? "7z" : "7zz";
}

static bool RunArchiver(const QString& Command, const QStringList& Arguments, const QString& Password = {},
                        const std::function<bool()>& MayGoOn = {})
{
    constexpr int Forever = -1, BetweenLooks = 50; // ms
    TProcess Archiver;
    if (!Password.isEmpty())
        Archiver.Input = Password.toLocal8Bit() + '\n'; // the archiver asks for a password where it needs one
    if (!Archiver.Start(ArchiverProgram(), QStringList{Command, "-bso0", "-bsp0", "-y"} + Arguments,
                        TWindowShow::Hidden))
        return false;
    while (!Archiver.Wait(MayGoOn ? BetweenLooks : Forever))
        if (!MayGoOn())
            Archiver.Kill();
    return Archiver.ExitCode() == 0 && (!MayGoOn || MayGoOn());
}

static qint64 SizeOfFolder(const QString& Folder)
{
    qint64 Size = 0;
    for (QDirIterator File(Folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); File.hasNext();)
        Size += QFileInfo(File.next()).size();
    return Size;
}

bool ExtractArchive(const QString& Archive, const QString& Folder, const QString& Password,
                    TArchiveFolders Folders, qint64 SizeLimit)
{
    const auto IsWithinLimit = [&] { return SizeOfFolder(Folder) <= SizeLimit; };
    QStringList Arguments{"-o" + Folder, "-aoa"};
    if (Password.isEmpty())
        Arguments += "-p"; // else the archiver might ask, in a window that nobody sees
    return RunArchiver(Folders == TArchiveFolders::Kept ? "x" : "e", Arguments + QStringList{"--", Archive},
                       Password, SizeLimit ? IsWithinLimit : std::function<bool()>());
}

bool PackArchive(const QString& FileName, const QString& Archive)
{
    return RunArchiver("a", {"--", Archive, FileName});
}
