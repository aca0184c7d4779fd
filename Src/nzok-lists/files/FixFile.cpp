#include "Src/nzok-lists/files/FixFile.h"

#include "Platform/db/SqlText.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/ScriptCheck.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/TextRoutines.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QUrl>

namespace {

QString TagText(const QString& Text, const char* Name)
{
    return ExtractXMLTagText(Text, Name, Qt::CaseInsensitive).trimmed();
}

std::optional<TVersionNumbers> ReadVersion(const QString& Text)
{
    const QStringList Parts = Text.split('.');
    TVersionNumbers Version{};
    if (Parts.size() != static_cast<qsizetype>(Version.size()))
        return {};
    for (size_t At = 0; At < Version.size(); ++At) {
        bool Ok = false;
        Version[At] = Parts[static_cast<qsizetype>(At)].trimmed().toUShort(&Ok);
        if (!Ok)
            return {};
    }
    return Version;
}

} // namespace

bool IsVersionWithin(const TVersionNumbers& Version, const QString& Min, const QString& Max)
{
    return Version >= ReadVersion(Min).value_or(Version) && Version <= ReadVersion(Max).value_or(Version);
}

TFixFile::TFixFile(const QString& FileName)
    : FFileName(QFileInfo(FileName).fileName()), FBytes(ReadFile(FileName))
{
    FText = FromWin1251(FBytes);
    Date = QDate::fromString(TagText(FText, "nzok_update_date"), "d.M.yyyy");
    FixIndex = TagText(FText, "fix_index").toInt();
    Comment = TagText(FText, "comment");
}

void TFixFile::CheckOrigin() const
{
    QByteArray Digest;
    try {
        Digest = FetchVouchingText(GetChainHttpFolderURL() + "/nzok_updates/" +
                                   QString::fromLatin1(QUrl::toPercentEncoding(FFileName)) + ".sha256");
    } catch (const EError& Error) {
        throw EError("Добавката " + FFileName +
                     " не е приложена, защото сървърът за актуализации не потвърди произхода ѝ.\r\n" +
                     Error.Message());
    }
    constexpr int HexDigits = 64;
    if (QCryptographicHash::hash(FBytes, QCryptographicHash::Sha256).toHex() !=
        Digest.trimmed().left(HexDigits).toLower())
        throw EError("Добавката " + FFileName +
                     " не е приложена, защото се различава от тази на сървъра за актуализации. Изтеглете я "
                     "отново.");
}

// Runs a script without the commit at its end: here the unit
// of work commits. The script needed it where it was tried.
static void RunScript(const QString& Script)
{
    QStringList Statements = SplitScript(Script);
    while (!Statements.isEmpty() && BeginsWith(Statements.last(), "COMMIT"))
        Statements.removeLast();
    CheckStatements(Statements);
    for (const QString& Statement : Statements)
        ExecSQL(Statement);
}

void TFixFile::Run() const
{
    RunScript(FText);
    const QString Command = TagText(FText, "tvn_command"), Sql = TagText(Command, "sql_cmd");
    if (!Sql.isEmpty() && IsVersionWithin(VersionInfo().GetFixedVersion(), TagText(Command, "min_version"),
                                          TagText(Command, "max_version")))
        RunScript(Sql);
}
