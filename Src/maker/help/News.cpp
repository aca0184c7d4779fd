#include "Src/maker/help/News.h"

#include "Library/files/Folders.h"
#include "Platform/files/Files.h"
#include "Platform/http/HttpClient.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/TextRoutines.h"

namespace {

const QString NewsTimestamp = "ddMMyyyyHHmmss";
const QString NewsDateFile = "news_info.txt";

QDateTime ParseNewsTimestamp(const QString& Text)
{
    return QDateTime::fromString(Text.trimmed(), NewsTimestamp);
}

} // namespace

TNews CheckNews(const QString& BaseURL, int ReadTimeout, const QDateTime& After)
{
    constexpr qint64 LongestReply = 1 << 20;
    THTTPClient Client;
    Client.ReadTimeout = ReadTimeout;
    Client.MostBytes = LongestReply;
    Client.FollowRedirects = true;
    try {
        const QString Reply = TXMLDocument::Decode(Client.Get(
            EnsureTrailingSlash(BaseURL) + "news?checkCount&afterDate=" + After.toString(NewsTimestamp)));
        bool IsNumber = false;
        const int Count = ExtractXMLTagText(Reply, "news_count").trimmed().toInt(&IsNumber);
        if (IsNumber)
            return {Count, ExtractXMLTagText(Reply, "important") == "1",
                    ParseNewsTimestamp(ExtractXMLTagText(Reply, "latest_timestamp"))};
    } catch (const EError&) {
    }
    return {};
}

QString UserFile(const QString& Name)
{
    const QString Folder = GetShellFolderPath("AppData") + "QuarnelPharma/";
    QDir().mkpath(Folder);
    return Folder + Name;
}

QDateTime GetLastNewsDate()
{
    QFile File(UserFile(NewsDateFile));
    const QDateTime Seen =
        File.open(QFile::ReadOnly) ? ParseNewsTimestamp(QString::fromLatin1(File.readLine())) : QDateTime();
    return Seen.isValid() ? Seen : QDate(1900, 1, 1).startOfDay();
}

void SaveLastNewsDate(const QDateTime& Newest)
{
    WriteFile(UserFile(NewsDateFile),
              [&](QIODevice& File) { WriteAll(File, Newest.toString(NewsTimestamp).toLatin1() + "\r\n"); });
}
