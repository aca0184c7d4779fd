#include "Src/data-import/ExportModule.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/files/Archives.h"
#include "Src/core/files/Companion.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/data-import/DataImport.h"

#include <QDir>

namespace {

const char ModuleName[] = "alko_idf_generator";

QDir ModuleFolder()
{
    return QDir(TAppOptions::ProgramFolder() + "/RodevImport");
}

// The module is run here, so the maker's server must vouch for it.
void FetchModule()
{
    QDir Folder = ModuleFolder();
    Folder.removeRecursively();
    const QString Archive = Folder.filePath(QString(ModuleName) + "_install.zip");
    if (!Folder.mkpath("."))
        throw EError("Папката " + QDir::toNativeSeparators(Folder.path()) + " не може да бъде създадена.");
    DownloadVouchedFile(GetChainHttpFolderURL() + "/x/updates/export/" + ModuleName + "_install.zip",
                        Archive);
    if (!ExtractArchive(Archive, Folder.path(), DataImportCode().Reveal()))
        throw EError("Архивът на модула е повреден.");
}

} // namespace

std::unique_ptr<QTemporaryDir> ExportFromOtherProgram()
{
    QString Alias = "Rodev_Sklad";
    if (!InputQueryDlg("Псевдоним на връзката", "Въведете псевдоним :", Alias))
        return {};
    TDVExecWaitForm Wait("Сваляне на модула за експорт...");
    Wait.Show();
    try {
        FetchModule();
    } catch (const EError& Error) {
        throw EError("Грешка при актуализирането на модулите за експорт!\r\n" + Error.Message());
    }
    Wait.SetMessage("Експортиране на данни...");
    auto Data = std::make_unique<QTemporaryDir>();
    if (!Data->isValid())
        throw EError("Няма къде да се запишат данните на другата програма: " + Data->errorString());
    const auto Native = [](const QString& Path) { return QDir::toNativeSeparators(Path); };
    const auto Code = TCompanion(QString("RodevImport/") + ModuleName)
                          .Run({"-a", Alias, "-i", Native(ModuleFolder().filePath("alko_import.idfx")), "-o",
                                Native(Data->path() + '/')},
                               TWindowShow::Hidden);
    if (Code != 0 || !QFile::exists(Data->filePath("export.desc")))
        throw EError("Грешка при експортирането на данни!\r\nПроверете псевдонима \"" + Alias +
                     "\" и дали другата програма е на този компютър.");
    return Data;
}
