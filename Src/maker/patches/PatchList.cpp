#include "Src/maker/patches/PatchList.h"

#include "Library/exchange/FilePacks.h"
#include "Platform/files/Files.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/ProgramClock.h"
#include "Src/maker/patches/PatchVariables.h"
#include "Src/maker/patches/PatchXML.h"

#include <QTemporaryDir>

namespace {

// Raises unless the name can be that of a file and a folder, and the key of a row.
void CheckPatchName(const QString& Name)
{
    constexpr int Longest = 100;
    if (Name.isEmpty() || Name != SafeFileName(Name) || Name.startsWith('.') || Name.size() > Longest)
        throw EError("Списъкът с обновявания съдържа недопустимо име: " + Name);
}

bool IsFor(const TXMLNode& Patch, const QString& Version)
{
    const auto Lowest = AttributeOf(Patch, "min-version"), Highest = AttributeOf(Patch, "max-version");
    return (!Lowest || CompareVersions(Version, Lowest->trimmed()) >= 0) &&
           (!Highest || CompareVersions(Version, Highest->trimmed()) <= 0);
}

} // namespace

QStringList ReadPatchList(const QByteArray& Xml, const QString& Version)
{
    const TXMLDocument Document = TXMLDocument::FromBytes(Xml);
    QStringList Names, Skipped;
    for (const TXMLNode* Patch : ElementsOf(*Document.Root())) {
        if (Patch->Name().toLower() != "update")
            RefuseNode(*Patch);
        const auto Name = AttributeOf(*Patch, "name");
        if (!Name)
            throw EError("Missing name attribute in update definition!");
        CheckPatchName(Name->trimmed());
        const bool Applies = IsFor(*Patch, Version);
        if (Applies)
            Names += Name->trimmed();
        for (const TXMLNode* Child : ElementsOf(*Patch)) {
            if (Child->Name().toLower() != "skips")
                RefuseNode(*Child);
            if (Applies)
                Skipped += Child->Text().trimmed();
        }
    }
    Names.removeIf([&](const QString& Name) { return Skipped.contains(Name); });
    return Names;
}

QStringList FetchPatchList(const QString& ServerFolder, const QString& Version, const QString& NoCache)
{
    const QTemporaryDir Folder;
    const QString Pack = Folder.filePath("updates.upd.tmp");
    DownloadVouchedFile(EnsureTrailingSlash(ServerFolder) + "updates.upd" + NoCache, Pack);
    UnpackFiles(Pack, Folder.path());
    return ReadPatchList(ReadFile(Folder.filePath("updates.xml")), Version);
}

bool BringsNewVersion(const QString& Patch, const QString& From)
{
    return Patch.startsWith("database-" + (From.isEmpty() ? QString() : From + "-to-"));
}

QString NoCacheQuery()
{
    return "?nc=" + N18Now().toString("ddMMyyyyHHmmss");
}
