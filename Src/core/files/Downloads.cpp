#include "Src/core/files/Downloads.h"

#include "Library/messages/Patience.h"
#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/http/HttpClient.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"

#include <QApplication>
#include <QCryptographicHash>
#include <QFileInfo>
#include <QHostAddress>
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
