#include "Bench/LargePharmacy.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Folders.h"

#include <QProcess>
#include <QTemporaryDir>

namespace {

constexpr char LargeScript[] = "Bench/large-pharmacy.sql";

void Copy(const QString& From, const QString& To)
{
    QFile::remove(To);
    Check(QFile::copy(From, To), From + " can't be copied");
}

void MakeLarge(const QString& Sample, const QString& Large)
{
    qInfo("Making the large pharmacy; this takes a minute or two.");
    const QString Begun = Large + ".part";
    Copy(Sample, Begun);
    const auto Run = [&](const char* Program, const QStringList& Words) {
        Check(QProcess::execute(Program, QStringList{"-user", "SYSDBA"} + Words + QStringList(Begun)) == 0,
              "The large pharmacy can't be made");
    };
    Run("gfix", {"-write", "async"}); // waiting for the disk would take most of the time
    for (const char* Script : {LargeScript, "Database/finish.sql"})
        Run("isql-fb", {"-q", "-bail", "-cache", "20000", "-ch", "UTF8", "-i", SourcePath(Script)});
    Run("gfix", {"-write", "sync"});
    QFile::remove(Large);
    QFile::rename(Begun, Large);
}

struct TOpenedPharmacy {
    explicit TOpenedPharmacy(EPharmacy Which) : Which(Which)
    {
        Copy(PharmacyFile(Which), Folder.filePath("TAVORIN.GDB"));
        QProcess::execute("sync", {Folder.filePath("TAVORIN.GDB")}); // or the first commit waits for the copy
        Module.Connect(Folder.filePath("TAVORIN.GDB"), "SYSDBA", {});
        InstallMessages();
        General.emplace();
        SetCurrentUser(GetQueryValue("SELECT ID FROM APP_USER WHERE NAME = 'Мария Петрова'").toInt());
    }

    const EPharmacy Which;
    QTemporaryDir Folder;
    const TAppOptionsOwner Options = OpenAppOptions(Folder.filePath("Tavorin.ini"));
    TDM Module;
    std::optional<TAppGeneralOptions> General;
};

std::optional<TOpenedPharmacy> Opened;

} // namespace

QString PharmacyFile(EPharmacy Which)
{
    const QString Sample = BuildPath("sample.fdb"), Large = BuildPath("large.fdb");
    if (Which == EPharmacy::Sample)
        return Sample;
    const auto IsOlderThan = [&](const QString& Source) {
        return QFileInfo(Large).lastModified() < QFileInfo(Source).lastModified();
    };
    if (!QFile::exists(Large) || IsOlderThan(Sample) || IsOlderThan(SourcePath(LargeScript)))
        MakeLarge(Sample, Large);
    return Large;
}

void OpenPharmacy(EPharmacy Which)
{
    if (Opened && Opened->Which == Which)
        return;
    if (!Opened)
        qAddPostRoutine([] { Opened.reset(); });
    Opened.emplace(Which);
}

void ClearOldVersions(const QStringList& Tables)
{
    ChangeDatabase({}, [&] { // old versions are cleared by a transaction that began after their change
        for (const QString& Table : Tables)
            GetQueryValue("SELECT COUNT(*) FROM " + Table);
    });
}
