#include "Src/maker/versions/Release.h"

#include "Library/streams/Numbers.h"
#include "Platform/settings/IniText.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/N18Mode.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"

TVersionNumbers RunningVersion()
{
    return VersionInfo().GetFixedVersion();
}

QString VersionText(const TVersionNumbers& Version)
{
    return FormatVersionNumbers(Version, 3);
}

QString GetReleaseInfoAddress()
{
    const QDateTime Now = N18Now(); // so that no cache answers
    return GetChainHttpFolderURL.OrDefault() + (N18Mode ? "/supto/" : "/") + "ver.ini?" +
           QString::number(ToDayNumber(Now.date(), Now.time()), 'f', 10);
}

TTVN2ReleaseVersionInfo FetchRelease(const QString& Address)
{
    const TIniText Announced(FetchVouchingText(Address));
    if (!Announced.Find("Tavorin", "Major")) // a page of some other server
        throw EError("Сървърът не съобщава версия на програмата.");
    const auto Value = [&](const char* Name) { return Announced.Find("Tavorin", Name).value_or(QString()); };
    const auto Number = [&](const char* Name) { return Value(Name).trimmed().toUShort(); };
    return {{Number("Major"), Number("Minor"), Number("Release"), Number("Build")},
            RunningVersion(),
            Value("ReleaseDate"),
            Value("PatchUrl").trimmed()};
}
