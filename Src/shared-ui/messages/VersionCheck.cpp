#include "Src/shared-ui/messages/VersionCheck.h"

#include "Library/system/FileVersion.h"
#include "Platform/db/Routines.h"
#include "Src/core/database/DataModule.h"
#include "Src/shared-ui/messages/CustomMessages.h"

#include <QCoreApplication>

namespace {

// The build doesn't count, nor does the release where the program has no version of its own.
struct TVersions {
    QList<int> Program, Database;

    explicit TVersions(TTransaction& Reading)
    {
        for (const QVariant& Number :
             FirstRow(Reading, "SELECT VER_MAJOR, VER_MINOR, VER_RELEASE FROM COMPANY_DATA"))
            Database += Number.toInt();
        TDVFileVersion Own;
        const bool IsKnown = Own.LoadFromFile(QCoreApplication::applicationFilePath());
        Program = {Own.Major, Own.Minor, IsKnown ? Own.Release : Database.value(2)};
    }
};

QString Text(const QList<int>& Version)
{
    return QString("%1.%2.%3").arg(Version.value(0)).arg(Version.value(1)).arg(Version.value(2));
}

} // namespace

bool IsOfAnotherVersion(TTransaction& Reading)
{
    const TVersions Versions(Reading);
    return Versions.Program != Versions.Database;
}

QString VersionOfDatabase(TTransaction& Reading)
{
    return Text(TVersions(Reading).Database);
}

bool CheckExeVersion(bool ShowMessage)
{
    const auto [Program, Database] = TVersions(DM->MainTransaction);
    if (Program != Database && ShowMessage)
        ShowCustomMessage(
            QString("Открита е разлика между версията на приложението (%1) и базата данни (%2).\r%3")
                .arg(Text(Program), Text(Database),
                     Program < Database
                         ? "Инсталирайте новата версия на този компютър: Помощ > Проверка за нова версия."
                         : "Пуснете новата версия на компютъра с базата данни и се съгласете да я обнови. "
                           "Ако не предлага това, обадете се на поддръжката."),
            5);
    return Program != Database;
}
