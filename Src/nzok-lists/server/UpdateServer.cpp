#include "Src/nzok-lists/server/UpdateServer.h"

#include "Library/exchange/FilePacks.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Archives.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/TextRoutines.h"
#include "Src/nzok-lists/files/UpdateFile.h"

#include <QCryptographicHash>
#include <QDir>
#include <QTemporaryDir>
#include <QUrl>

namespace {

// Refuses a name with a folder in it: such a file could be written anywhere on the disk.
void CheckPlainName(const QString& Name)
{
    if (Name.isEmpty() || Name.startsWith('.') || Name != SafeFileName(Name))
        throw EError("Сървърът за актуализации предлага файл с недопустимо име: \"" + Name + "\".");
}

// The digest of a file as the server tells it. Empty when there is none, or when the connection isn't safe.
QByteArray DigestOf(const QString& Address)
{
    if (IsReachedInTheClear(Address))
        return {};
    try {
        constexpr int HexDigits = 64;
        const QByteArray Digest = FetchVouchingText(Address + ".sha256").trimmed().left(HexDigits).toLower();
        return Digest.size() == HexDigits ? Digest : QByteArray();
    } catch (const EError&) {
        return {};
    }
}

TNZOKUpdateFileInfo ReadOffer(const QString& Text)
{
    const auto Tag = [&](const char* Name) {
        return ExtractXMLTagText(Text, Name, Qt::CaseInsensitive).trimmed();
    };
    bool Ok = false;
    TNZOKUpdateFileInfo Info{Tag("file_name"), Tag("url"), Tag("fix_index").toInt(&Ok), Tag("comment"),
                             QDate::fromString(Tag("update_date"), "d.M.yyyy")};
    if (!Ok || !Info.UpdateDate.isValid())
        throw EError("Списъкът с актуализации е повреден при файла \"" + Info.FileName + "\".");
    return Info;
}

} // namespace

QString FundFileAddress(const QString& Name)
{
    return GetChainHttpFolderURL() + "/nzok_updates/" + QString::fromLatin1(QUrl::toPercentEncoding(Name));
}

static QString Fetch(const QString& Address, const QString& NoCache, const QString& Folder)
{
    const QString Name = QUrl::fromPercentEncoding(Address.section('/', -1).toLatin1());
    CheckPlainName(Name);
    const QString FileName = QDir(Folder).filePath(Name);
    if (!DownloadURLToFile(Address + NoCache, FileName))
        throw EError("Файлът " + Name + " не може да бъде изтеглен от сървъра за актуализации.");
    const QByteArray Digest = DigestOf(Address);
    if (!Digest.isEmpty() &&
        QCryptographicHash::hash(ReadFile(FileName), QCryptographicHash::Sha256).toHex() != Digest) {
        QFile::remove(FileName);
        throw EError("Файлът " + Name + " пристигна повреден и не е използван. Опитайте отново.");
    }
    return FileName;
}

QString FetchFundFile(const QString& Name, const QString& Folder)
{
    return Fetch(FundFileAddress(Name), GetNoCacheURLSuffix(), Folder);
}

QString FetchFundFileFrom(const QString& Address, const QString& Folder)
{
    return Fetch(Address, {}, Folder);
}

bool ExtractFundLists(const QString& Archive, const QString& Folder)
{
    constexpr qint64 MostUnpacked = 512 << 20; // in bytes, since a small archive can unpack to any size
    return ExtractArchive(Archive, Folder, {}, TArchiveFolders::Dropped, MostUnpacked);
}

std::vector<TNZOKUpdateFileInfo> ReadOfferedUpdates(const QString& Pack)
{
    const QTemporaryDir Folder;
    UnpackFiles(Pack, Folder.path());
    const QString List = QDir(Folder.path()).entryList({"ANZOKUPDATES*.XML"}, QDir::Files).value(0);
    const QString Text = FromWin1251(ReadFile(Folder.filePath(List)));
    const QString Opening = "<update_file>", Closing = "</update_file>";
    std::vector<TNZOKUpdateFileInfo> Offered;
    for (qsizetype At = Text.indexOf(Opening, 0, Qt::CaseInsensitive); At >= 0;
         At = Text.indexOf(Opening, At + 1, Qt::CaseInsensitive)) {
        const qsizetype End = Text.indexOf(Closing, At, Qt::CaseInsensitive);
        if (End < 0)
            throw EError("Списъкът с актуализации е непълен.");
        Offered.push_back(ReadOffer(Text.mid(At + Opening.size(), End - At - Opening.size())));
    }
    return Offered;
}

std::vector<TNZOKUpdateFileInfo> DueUpdates(const std::vector<TNZOKUpdateFileInfo>& Offered)
{
    std::vector<TNZOKUpdateFileInfo> Due;
    std::ranges::copy_if(Offered, std::back_inserter(Due), [](const TNZOKUpdateFileInfo& Info) {
        return IsNZOKUpdateDue(Info.FileName, Info.FixIndex, Info.UpdateDate);
    });
    return Due;
}
