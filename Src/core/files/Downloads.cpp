#include "Src/core/files/Downloads.h"

#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/http/HttpClient.h"
#include "Platform/system/Process.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/settings/AppOptions.h"
#include "Src/shared-ui/ProgressMessage.h"

#include <QCryptographicHash>
#include <QStandardPaths>

namespace {

bool Fetches(const std::function<void(THTTPClient& Client)>& Request)
{
    THTTPClient Client;
    Client.ReadTimeout = 60000;
    Client.FollowRedirects = true;
    Client.WhileWaiting = TWhileWaiting::Repaint;
    try {
        Request(Client);
        return true;
    } catch (const EError&) {
        return false;
    }
}

} // namespace

bool IsURLReachable(const QString& Address, int ReadTimeoutMs)
{
    return Fetches([&](THTTPClient& Client) {
        Client.ReadTimeout = ReadTimeoutMs;
        Client.Get(Address);
    });
}

QString GetNoCacheURLSuffix()
{
    if (!AppOptions->AdvancedOptions()->UseNoCacheType2())
        return {};
    return "?nc=" + QDateTime::currentDateTime().toString("ddMMyyyyHHmmss");
}

bool DownloadURLToFile(const QString& Address, const QString& FileName, TDVExecWaitForm* Wait)
{
    return Fetches([&](THTTPClient& Client) {
        if (Wait)
            Client.OnProgress = [Wait](qint64 Done, qint64 Total) { Wait->SetProgress(Done, Total); };
        Client.GetToFile(Address, FileName);
    });
}

bool DownloadFromUpdateServer(const QString& Path, const QString& FileName, const QString& ProgressText)
{
    const QString Address = GetChainHttpFolderURL() + Path;
    std::optional<TProgressMessage> Progress;
    if (!ProgressText.isEmpty())
        Progress.emplace(ProgressText);
    return Fetches([&](THTTPClient& Client) {
        constexpr int HexDigits = 64;
        const QByteArray Digest =
            QByteArray::fromHex(Client.Get(Address + ".sha256" + GetNoCacheURLSuffix()).left(HexDigits));
        const QByteArray Content = Client.Get(Address + GetNoCacheURLSuffix());
        if (QCryptographicHash::hash(Content, QCryptographicHash::Sha256) != Digest)
            throw EError("Сваленият файл е повреден.");
        WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Content); });
    });
}

bool ExtractArchive(const QString& Archive, const QString& Folder, const QString& Password)
{
    const QString Own = QStandardPaths::findExecutable("SEVENZIP", {TAppOptions::ProgramFolder()});
    const QStringList Arguments{"x",  "-bso0",         "-bsp0", "-o" + Folder, "-aoa",
                                "-y", "-p" + Password, "--",    Archive};
    TProcess Archiver;
    return Archiver.Start(Own.isEmpty() ? "7zz" : Own, Arguments, TWindowShow::Hidden) && Archiver.Wait() &&
           Archiver.ExitCode() == 0;
}
