#include "Src/nomenclatures/distributor/CatalogueRefresh.h"

#include "Library/files/Deleting.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/distributor/Catalogue.h"

#include <QDir>
#include <QFileInfo>
#include <QScopeGuard>

std::atomic<bool> DistributorChannelBusy = false;
std::function<void()> DownloadDistributorCatalogue;

namespace {

// While this object lives, all workstations show that the refresh runs.
struct TAnnounced {
    TAnnounced() { PostDatabaseEvent("VERMAK_START"); }
    ~TAnnounced()
    {
        try {
            PostDatabaseEvent("VERMAK_END");
        } catch (const EError&) { // without a connection nobody can hear it
        }
    }
};

// Runs a step of the refresh. A failure is told with the step's own sentence before it.
void Step(const QString& Failure, const std::function<void()>& Work)
{
    try {
        Work();
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EError(Failure + "\r\n" + Error.Message());
    }
}

} // namespace

void RefreshDistributorCatalogue(const QString& PickedGoodsFile)
{
    if (DistributorChannelBusy)
        throw EError(
            "В момента каналът за връзка се използва!\r\nНоменклатурата не може да бъде актуализирана.");
    if (!LockHolder(lkChainGoods).isEmpty())
        throw EError("В момента се извършва актуализация на стоки КВАРНЕЛ Фарма от друг компютър!\r"
                     "Моля, опитайте по-късно!");
    const TLastingLock Lock(lkChainGoods);
    const TAnnounced Announced;
    // The other files are in the program's folder, or else beside the picked one.
    const QString Folder =
        PickedGoodsFile.isEmpty() ||
                QFile::exists(QDir(TAppOptions::ProgramFolder()).filePath("VERMAKASale.XML"))
            ? TAppOptions::ProgramFolder()
            : QFileInfo(PickedGoodsFile).path();
    const auto DeleteDownloaded = qScopeGuard([&] {
        if (PickedGoodsFile.isEmpty())
            for (const QString& Name : CatalogueFileNames())
                DeleteFileForced(QDir(Folder).filePath(Name));
    });
    if (PickedGoodsFile.isEmpty())
        Step("Грешка при сваляне на номенклатурата!", DownloadDistributorCatalogue);
    Step("Грешка при актуализиране на номенклатурата",
         [&] { ReplaceDistributorCatalogue(ReadCatalogueFiles(Folder, PickedGoodsFile)); });
}
